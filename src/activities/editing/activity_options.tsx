/*
 * Shows what is chosen for an activity as a list of rows, and opens a dialog at one page to change
 * the students, folders or skills. Rows and dialog share one object, the form's `choice`: the rows
 * read it and the dialog's model hands the same instance to its pages, so nothing has to be copied
 * back on closing. The start is set in its own row, without a dialog. Saving stays with the form,
 * which compares that object with what it began with.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { useState } from "react";
import { classDataManager } from "../../console/data/class_data_manager";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { meaningOf } from "../../core/records/activity_states";
import { ButtonBase } from "../../design/core/button_base";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { FolderChoice } from "../../journal";
import { useText } from "../../strings";
import {
  FoldersPage,
  leaveFolders,
  SkillsPage,
  StudentsPage,
  type Choosing,
} from "../assigning/chooser_pages";
import { StartDate } from "../assigning/date_choosers";
import { inWords, namesOfAssignees } from "../card/card_texts";
import type { ActivityForm } from "./activity_form";
import styles from "./editing.module.css";

/** Who gets the activity, when, and where it is filed. In a library only the skills count. */
export const ActivityOptions = observer(function ActivityOptions({ form }: { form: ActivityForm }) {
  const t = useText("promptFeed");
  const { choice, activity } = form;
  const { isInClass } = form.inputs;
  const { students, folders, skills } = choice;
  const isFromLms = activity.is_from_lms_session;
  // Empty outside a class and while the class has no student list at hand. The row then falls back
  // to a count, so three chosen students read as a number instead of names.
  const named = isInClass ? (classDataManager.get(activity.class_id ?? "").students?.objects ?? []) : [];
  // The class's own folder comes first, then the tag that came with the activity. An id found in
  // neither adds nothing, which leaves `names` shorter than `folders`: with two names for three
  // folders the row shows the count 3, not an incomplete list.
  const names = folders.flatMap((id) => {
    const isHere = ({ tag_id }: { tag_id: string }) => tag_id === id;
    const folder = classDataManager.getFolder(choice.classId, id) ?? activity.tags?.objects.find(isHere);
    return folder?.tag_name ?? [];
  });
  const edit = (page: ChoicePage) => () => void openChoice(form, page).result;
  return (
    <div className={styles.options}>
      {isInClass && (
        <>
          <Option label="Assign to" onEdit={isFromLms ? undefined : edit("students")}>
            {isFromLms
              ? t("promptFeed:viewLtiActivitiesAssignTo.canvas")
              : students === true
                ? t("promptFeed:allStudentsInClass", { className: activity.class?.name ?? "" })
                : named.length && students.length
                  ? namesOfAssignees([...students], named)
                  : t("assignActivity:studentCount", { count: students.length })}
          </Option>
          {isFromLms ? (
            <Option label="Assign On">{t("promptFeed:viewLtiActivitiesAssignOn.canvas")}</Option>
          ) : (
            <div className={styles.option}>
              <span>Assign On:</span>
              <div className={styles.date}>
                <StartDate
                  start={choice.start}
                  now={t(activity.is_draft ? "assignActivity:none" : "assignActivity:immediately")}
                  onChange={(day) => choice.startAt(day)}
                />
              </div>
              {choice.start && (
                <ButtonBase className={styles.edit} onClick={() => choice.startAt(undefined)}>
                  {t("assignActivity:clear")}
                </ButtonBase>
              )}
            </div>
          )}
          {activity.due_date && (
            <Option label="Due On">
              {inWords(activity.due_date)}
              {meaningOf(activity.state).list === "scheduled" && " (moves along if the start is put off)"}
            </Option>
          )}
          <Option label="Folders" onEdit={edit("folders")}>
            {names.length === folders.length
              ? names.join(", ") || "None"
              : t("assignActivity:folderCount", { count: folders.length })}
          </Option>
        </>
      )}
      <Option label="Skills" onEdit={edit("skills")}>
        {skills.length ? `${skills.length} ${skills.length === 1 ? "Skill" : "Skills"}` : "None"}
      </Option>
    </div>
  );
});

/**
 * Without `onEdit` the row is a disabled button with no "Edit" beside it.
 */
function Option({ label, onEdit, children }: { label: string; onEdit?: () => void; children: ReactNode }) {
  return (
    <ButtonBase className={styles.option} disabled={!onEdit} onClick={onEdit}>
      <span>
        {label}: <strong dir="auto">{children}</strong>
      </span>
      {onEdit && <span className={styles.edit}>Edit</span>}
    </ButtonBase>
  );
}

type ChoicePage = "students" | "folders" | "skills";

class ActivityChoice extends PagedModel<ChoicePage, void> implements Choosing {
  readonly folders: FolderChoice;

  constructor(
    dialog: OpenDialog,
    page: ChoicePage,
    private readonly form: ActivityForm,
  ) {
    super(dialog, page);
    this.folders = new FolderChoice(form.choice.classId, true);
  }

  /**
   * The form's own object, not a draft: what is changed on it counts for `isChanged` at once, and
   * closing the dialog doesn't undo it.
   */
  get edited() {
    return this.form.choice;
  }

  /** Unless the form below asks already. */
  override get holdsWork() {
    // Inside the console, the form's leave guard lets people go without a question only if nothing
    // is changed and the editor has an address. Just then unfinished folder work must be held
    // here; with a changed form this answers false, so nobody is asked twice.
    const isAsked = this.form.isChanged || !this.form.inputs.hasAddress;
    return this.page === "folders" && this.folders.holdsWork && !isAsked;
  }

  get orgId() {
    return this.form.inputs.orgId;
  }

  goHome = () => this.dialog.close();
}

const PAGES: Record<ChoicePage, DialogPage<ActivityChoice>> = {
  students: { title: "Select Students", Body: StudentsPage },
  folders: {
    title: "Select Folders",
    Body: FoldersPage,
    back: leaveFolders,
    // Once `inputData` is set, the folders page no longer counts as the first one.
    isFirst: ({ folders }) => !folders.inputData,
  },
  skills: { title: "Tag Skill", Body: SkillsPage },
};

const openChoice = (form: ActivityForm, page: ChoicePage) =>
  openDialog((dialog) => <Choice dialog={dialog} form={form} page={page} />, {
    name: "activityChoice",
    fullWidth: true,
    maxWidth: "sm",
  });

function Choice({ dialog, form, page }: { dialog: OpenDialog; form: ActivityForm; page: ChoicePage }) {
  // Made once for each opened dialog: a new model on every render would lose the state of
  // `folders`.
  const [model] = useState(() => new ActivityChoice(dialog, page, form));
  return <PagedDialog model={model} pages={PAGES} />;
}
