/*
 * Draws the pages on which a teacher ticks classes, picks students and tags for one of them, and
 * chooses a start. All state is in AssignToClasses and the picker it makes, and the observers here
 * read it and pass presses on. The picker page does double duty: while a new folder is being
 * described, its body, title, check button and way back all switch to that folder, so these four
 * must agree on the same test. Once the connection is found lost, a message takes the place of the
 * class list and the footer disappears.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { SelectDate } from "../../console/elements/select_date";
import { Show } from "../../console/elements/show";
import { TextButtonSwitch } from "../../console/elements/button_switches";
import { CheckButton } from "../../console/elements/square_buttons";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { flagStore } from "../../core/flags/flag_store";
import type { ClassSummary } from "../../core/records/account";
import type { Activity } from "../../core/records/activity";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Checkbox } from "../../design/core/checkbox";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { TaggedFoldersList, TaggedSkillsList } from "../../journal";
import { StudentTicks } from "../../console/elements/student_ticks";
import { FolderEditor } from "../../classes";
import { t } from "../../strings";
import { isLesson } from "../card/card_texts";
import { AssignToClasses, type AssignToClassesPage } from "./assign_to_classes";
import styles from "./assigning.module.css";
import { Arriving } from "./chooser_pages";
import type { Assigned } from "./tell_assigned";

type Props = { model: AssignToClasses };

/**
 * Asked anew at each drawing, so the flag isn't fixed at the moment this module loads.
 */
const hasSkills = () => flagStore.isOn("skills-activity-share-flow-and-approval-flow-improvements");

/**
 * Keyed by how far the activity got, since after saving the teacher has to look for the copy in
 * the library and not start over here.
 */
const LOST = {
  nothing:
    "You’re offline. This activity was not assigned to students. Please check your connection and then refresh your browser and try to assign the activity again.",
  saving:
    "You’re offline. This activity was saved to “My Library” but not assigned to students. Please check your connection and then refresh your browser, go to My Library, and try to assign the activity again.",
};

const Classes = observer(function Classes({ model }: Props) {
  const { activity, classes, lostAfter } = model;
  // Comes before the list, so nothing can be ticked any more. Footer makes the same check, which
  // takes away the button for another try.
  if (lostAfter) return <p role="alert">{LOST[lostAfter]}</p>;
  const name = activity.name ?? "";
  // Activities without contained ones count as 0 and get the single title, while a lesson with 3
  // gets the title that names the number and the lesson.
  const activityCount = activity.contained_prompt_ids?.length ?? 0;
  return (
    <>
      {activityCount === 0 && <p>{t("assignActivity:assignTitleSingleActivity", { activityName: name })}</p>}
      {activityCount > 1 && (
        <p>{t("assignActivity:assignTitleMultipleActivities", { activityCount, lessonName: name })}</p>
      )}
      <ul className={styles.classes} data-testid=":prompt-share-menu-class">
        {classes.map((summary) => (
          <ClassRow key={summary.class_id} model={model} summary={summary} />
        ))}
      </ul>
    </>
  );
});

const ClassRow = observer(function ClassRow({ model, summary }: Props & { summary: ClassSummary }) {
  const isNarrow = useMediaQuery("(width < 600px)");
  const { class_id, name, num_students = 0 } = summary;
  // The model makes a choice for each of its classes, and the rows are drawn from those same
  // classes, so there is one to find.
  const { students, folders, skills } = model.choices.get(class_id)!;
  // True stands for the whole class, so its size is shown: 24 for a class of 24, but 2 when two
  // students were picked. A class without a known size counts as 0 and gets no edit button.
  const count = students === true ? num_students : students.length;
  const counts = [
    t("assignActivity:studentCount", { count }),
    t("assignActivity:folderCount", { count: folders.length }),
    ...(hasSkills() ? [t("assignActivity:skillCount", { count: skills.length })] : []),
  ];
  // On a narrow screen the button shows a short word, but its label keeps this longer text and the
  // class name, so that the rows can be told apart without seeing them.
  const edit = hasSkills() ? "editSharingWithSkills" : "editSharingNoSkills";
  return (
    <li className={styles.row}>
      <Checkbox
        checked={model.ticked.has(class_id)}
        onChange={() => model.toggle(class_id)}
        label={
          <span>
            <strong dir="auto">{name}</strong>
            <br />
            <small data-testid=":prompt-assign-class-text">{counts.join(", ")}</small>
          </span>
        }
      />
      {num_students > 0 && (
        <ButtonBase
          className={styles.link}
          testId=":prompt-edit-students"
          aria-label={`${t(`assignActivity:${edit}`)}: ${name}`}
          onClick={() => model.pick(class_id)}
        >
          {t(`assignActivity:${isNarrow ? "editShort" : edit}`)}
        </ButtonBase>
      )}
    </li>
  );
});

const Footer = observer(function Footer({ model }: Props) {
  const isNarrow = useMediaQuery("(width < 600px)");
  const { publishDate, isScheduled, ticked, classes, isBusy } = model;
  if (model.lostAfter) return null;
  // In milliseconds, unlike the seconds that the date chooser and the request work with.
  const date = publishDate?.valueOf();
  // A date wins over everything. Without one, a teacher who has been through the start page reads
  // that it starts immediately, and one who hasn't reads the plain words, on a wide screen with
  // the number of ticked classes, such as 2.
  const words = date
    ? t(isNarrow ? "assignActivity:assignOnShortDate" : "assignActivity:assignOnDate", { date })
    : isScheduled
      ? t("assignActivity:immediately")
      : isNarrow
        ? t("assignActivity:assign")
        : t("assignActivity:assignToClasses", { count: ticked.size });
  return (
    <>
      <Button variant="outlined" disabled={!classes.length} onClick={() => model.open("start")}>
        Schedule
      </Button>
      <Button
        variant="contained"
        color="success"
        disabled={!ticked.size || isBusy}
        onClick={() => void model.assign()}
      >
        {words}
      </Button>
    </>
  );
});

/**
 * Writes only the pending time. Going back leaves the start as it was, and the check button is
 * what takes it over.
 */
const Start = observer(function Start({ model }: Props) {
  return (
    <SelectDate
      startingUnixTimeStamp={model.publishDate?.unix()}
      onUpdateTimestamp={(time) => (model.pendingStart = time)}
    />
  );
});

const TakeStart = observer(function TakeStart({ model }: Props) {
  // Only undefined locks the button. An empty string passes, and takeStart turns it into a start
  // without a date.
  return <CheckButton disabled={model.pendingStart === undefined} onClick={model.takeStart} />;
});

const Picker = observer(function Picker({ model }: Props) {
  // The page is opened by pick alone, which sets the picker first.
  const picker = model.picker!;
  const { tab, folders, skills } = picker;
  // Takes the whole page, tabs included, until the new folder is made or left.
  if (folders.inputData) {
    return <FolderEditor inputData={folders.inputData} onSubmit={() => void folders.createNewFolder()} />;
  }
  return (
    <>
      <TextButtonSwitch
        textLabelLeft={t("studentFolderSkillPicker:studentsAndGroups")}
        leftLabelActiveCondition={tab === "students"}
        onLeftClick={() => picker.open("students")}
        {...(hasSkills()
          ? {
              textLabelCenter: t("studentFolderSkillPicker:folders"),
              centerLabelActiveCondition: tab === "folders",
              // With skills there are three tabs, and folders stand in the middle.
              onCenterClick: () => picker.open("folders"),
              textLabelRight: t("studentFolderSkillPicker:skills"),
              onRightClick: () => picker.open("skills"),
            }
          : {
              textLabelRight: t("studentFolderSkillPicker:folders"),
              // Without skills there are two tabs, so folders move to the right and no button
              // leads to the skills.
              onRightClick: () => picker.open("folders"),
            })}
      />
      {tab === "students" && (
        <Show loaded={picker.roster}>
          {(groups) => (
            <StudentTicks
              classInfo={picker.classInfo}
              taggedStudents={picker.students}
              studentGroups={groups}
            />
          )}
        </Show>
      )}
      {tab === "folders" &&
        (folders.folderSections ? (
          <>
            <TaggedFoldersList
              folderSections={folders.folderSections}
              checkedFolderIds={folders.checkedFolderIds}
              className={picker.classInfo.name}
            />
            <Button color="primary" onClick={folders.describeNewFolder}>
              {t("studentFolderSkillPicker:createFolder")}
            </Button>
          </>
        ) : (
          <Arriving choice={folders} />
        ))}
      {tab === "skills" &&
        (skills.skillSections ? (
          <>
            <TaggedSkillsList
              choice={skills}
              ignoreScore
              modalSize="small"
              addTitle={t("studentFolderSkillPicker:createSkill")}
            />
            <Button color="primary" onClick={() => void skills.addSkill()}>
              {t("studentFolderSkillPicker:createSkill")}
            </Button>
          </>
        ) : (
          <Arriving choice={skills} />
        ))}
    </>
  );
});

const TakePicked = observer(function TakePicked({ model }: Props) {
  const { folders, roster } = model.picker!;
  // While a folder is being described, the check makes that folder and stays in the picker.
  // Otherwise it takes the picks, ticks the class and returns to the list.
  const take = () => (folders.inputData ? void folders.createNewFolder() : model.takePicked());
  // Waits for the roster, so that picks aren't taken before the students have arrived, and rests
  // while a folder is being made, so that a second press doesn't make another.
  return <CheckButton disabled={!roster.value || folders.creating.isBusy} onClick={take} />;
});

function pickerTitle({ picker }: AssignToClasses): string {
  // Asked before the tab, because the folder form covers whichever tab is open.
  if (picker!.folders.inputData) return t("studentFolderSkillPicker:modalTitle.createFolders");
  // The constant type keeps the exact words, so the translation key below is checked as one of
  // three and not as just some string.
  const titles = {
    students: "selectStudentsAndGroups",
    folders: "selectFolders",
    skills: "selectSkills",
  } as const;
  return t(`studentFolderSkillPicker:modalTitle.${titles[picker!.tab]}`);
}

const PAGES: Record<AssignToClassesPage, DialogPage<AssignToClasses>> = {
  classes: {
    title: ({ activity }) =>
      isLesson(activity)
        ? t("assignActivity:assignLessonModalTitle")
        : t("assignActivity:assignActivityModalTitle"),
    Body: Classes,
    Footer,
  },
  picker: {
    title: pickerTitle,
    Body: Picker,
    EndButton: TakePicked,
    // Goes back one step at a time: from the new folder to the picker, and from there to the
    // classes. The picks aren't taken on this way, as only the check button calls takePicked.
    back: ({ picker, goBack }) =>
      picker!.folders.inputData ? void picker!.folders.leaveNewFolder() : goBack(),
  },
  start: {
    title: "Schedule Activity",
    Body: Start,
    EndButton: TakeStart,
    // goBack is an arrow function on the model, so it still works when pulled out of it like this.
    back: ({ goBack }) => goBack(),
  },
};

interface AssignToClassesDialogProps {
  dialog: OpenDialog<Assigned>;
  activity: Activity;
  classes: readonly ClassSummary[];
}

export default function AssignToClassesDialog({ dialog, activity, classes }: AssignToClassesDialogProps) {
  // Made once per opened dialog. Ticks and choices live in it, so they outlast each new drawing.
  const [model] = useState(() => new AssignToClasses(dialog, activity, classes));
  return <PagedDialog model={model} pages={PAGES} />;
}
