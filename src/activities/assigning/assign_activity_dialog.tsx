/*
 * Draws the dialog in which a teacher sets up one card per class and assigns the activity to all
 * of them at once. The components keep no choices of their own: cards read a ClassAssignment and
 * call the model or that choice, and being observers they are drawn again when what they read
 * changes. The links on a card open the pages for students, skills or folders through the model,
 * which remembers the class. Those pages lead back home, where the footer sends everything.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Select } from "../../design/core/select";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Add } from "../../design/icons/add";
import { Group } from "../../design/icons/group";
import { ClickableTooltip } from "../../design/inputs/clickable_tooltip";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { AssignActivity, type AssignInputs, type AssignPage } from "./assign_activity";
import styles from "./assigning.module.css";
import { FoldersPage, leaveFolders, SkillsPage, StudentsPage } from "./chooser_pages";
import type { ClassAssignment } from "./class_assignment";
import { DueDate, StartDate } from "./date_choosers";
import type { Assigned } from "./tell_assigned";

type Props = { model: AssignActivity };

const Home = observer(function Home({ model }: Props) {
  const { activity, classes, listed } = model;
  // The template's picture goes first, then that of the preview. With neither, no image is drawn.
  const picture = activity.template_item?.main_image_url ?? activity.preview_item?.main_image_url;
  return (
    <div className={styles.home}>
      <section className={styles.activity}>
        {picture && <img src={picture} alt="Activity Template" />}
        <strong dir="auto">{activity.name}</strong>
        {/* Of a lesson the classes get its activities, and nothing that stands here. */}
        {!activity.contained_prompt_ids?.length && (
          <ButtonBase className={styles.link} onClick={() => void model.edit()}>
            {t("assignActivity:editActivity")}
          </ButtonBase>
        )}
      </section>
      {listed.map((choice) => (
        <ClassCard key={choice.classId} model={model} choice={choice} />
      ))}
      {listed.length < classes.length && (
        <ButtonBase className={styles.link} onClick={model.addClass}>
          <Add size={20} />
          {t("assignActivity:addActivitytoAnotherClass")}
        </ButtonBase>
      )}
    </div>
  );
});

/**
 * Home keys the cards by class id, so a card that is switched to another class is mounted anew
 * instead of keeping its old state.
 */
const ClassCard = observer(function ClassCard({ model, choice }: Props & { choice: ClassAssignment }) {
  const { classId, students, skills, folders, start, due } = choice;
  // Leaves out classes that have a card elsewhere, so the same class can't be picked twice. It is
  // worked out at each drawing, and so follows cards that are added or removed.
  const offered = model.offeredFor(choice);
  // Undefined if the class isn't among those offered. Then the card just lacks an icon.
  const shown = offered.find(({ class_id }) => class_id === classId);
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    // Runs when the card mounts, as it does when the teacher comes back from a chooser page. MobX
    // doesn't track reads inside an effect, so noting the class in openFor doesn't scroll by
    // itself.
    if (model.editedClassId === classId) card.current?.scrollIntoView({ block: "start" });
  }, [model, classId]);
  return (
    <section ref={card} id={classId} className={styles.card}>
      <div className={styles.row}>
        <Select
          fullWidth
          aria-label="Class"
          startAdornment={shown?.icon_url && <img src={shown.icon_url} alt="" className={styles.icon} />}
          value={classId}
          options={offered.map(({ class_id, name }) => ({ value: class_id, label: name ?? "" }))}
          onChange={(next) => model.replaceClass(choice, next)}
        />
        {model.listed.length > 1 && (
          <ButtonBase className={styles.link} onClick={() => model.removeClass(choice)}>
            {t("assignActivity:remove")}
          </ButtonBase>
        )}
      </div>
      <div className={styles.row}>
        <Group size={20} color="var(--textSecondary)" />
        <span>
          {students === true
            ? t("assignActivity:allStudents")
            : t("assignActivity:studentCount", { count: students.length })}
        </span>
        <ButtonBase className={styles.link} onClick={() => model.openFor(choice, "students")}>
          {t("assignActivity:editStudentsAndGroups")}
        </ButtonBase>
      </div>
      <div className={styles.twoDates}>
        <div>
          <DateHeading
            kind="startDate"
            testId=":clear-schedule-date"
            onClear={start && (() => choice.startAt(undefined))}
          />
          <StartDate start={start} onChange={(day) => choice.startAt(day)} />
        </div>
        <div>
          <DateHeading
            kind="dueDate"
            testId=":clear-due-date"
            onClear={due && (() => choice.dueAt(undefined))}
          />
          <DueDate
            due={due}
            start={start}
            archivesWhenDue={choice.archivesWhenDue}
            onChange={(day, archives) => choice.dueAt(day, archives)}
          />
        </div>
      </div>
      <h3 className={styles.heading}>{t("assignActivity:organize")}</h3>
      <Tags
        picture={IMAGE_PATHS.skills_fill_gray}
        text={skills.length ? t("assignActivity:skillCount", { count: skills.length }) : "Skills"}
        hasSome={skills.length > 0}
        onClick={() => model.openFor(choice, "skills")}
      />
      <Tags
        picture={IMAGE_PATHS.folder_fill_gray}
        text={folders.length ? t("assignActivity:folderCount", { count: folders.length }) : "Folders"}
        hasSome={folders.length > 0}
        onClick={() => model.openFor(choice, "folders")}
      />
    </section>
  );
});

interface DateHeadingProps {
  /**
   * Part of the translation keys: "dueDate" gives the heading assignActivity:dueDate and the help
   * text assignActivity:dueDateTooltip. Another kind needs both texts.
   */
  kind: "startDate" | "dueDate";
  testId: string;
  /**
   * Left out while there is no date. The cards pass the date and the handler joined by &&, so an
   * unset date gives undefined and the clear button goes away.
   */
  onClear?: () => void;
}

function DateHeading({ kind, testId, onClear }: DateHeadingProps) {
  // Opens in a new tab, so that reading the help doesn't cost the teacher the choices made in this
  // dialog.
  const help = (
    <>
      {t(`assignActivity:${kind}Tooltip`)}
      <br />
      <a href={HELP_CENTER_URLS.scheduleActivities} target="_blank" rel="noreferrer">
        {t("assignActivity:tooltipLink")}
      </a>
    </>
  );
  return (
    <h3 className={styles.heading}>
      {t(`assignActivity:${kind}`)}
      <ClickableTooltip tooltipTitle={help} />
      {onClear && (
        <ButtonBase className={styles.clear} testId={testId} onClick={onClear}>
          {t("assignActivity:clear")}
        </ButtonBase>
      )}
    </h3>
  );
}

interface TagsProps {
  picture: string;
  /**
   * Either a count, such as that of 3 chosen skills, or the bare name of the tag when none is
   * chosen.
   */
  text: string;
  hasSome: boolean;
  onClick: () => void;
}

function Tags({ picture, text, hasSome, onClick }: TagsProps) {
  // The visible word is the same for skills and folders, so the button's label adds the text
  // beside it to tell the two apart for a screen reader.
  const deed = t(hasSome ? "assignActivity:editShort" : "assignActivity:choose");
  return (
    <div className={styles.row}>
      <img src={picture} alt="" className={styles.tagIcon} />
      <span>{text}</span>
      <ButtonBase aria-label={`${deed}: ${text}`} className={styles.link} onClick={onClick}>
        {deed}
      </ButtonBase>
    </div>
  );
}

/**
 * Locked while the model is busy, so that a second press doesn't send the activity again, and
 * while no class is listed, as there would be nobody to give it to.
 */
const AssignNow = observer(function AssignNow({ model }: Props) {
  return (
    <Button
      fullWidth
      size="large"
      variant="contained"
      color="success"
      testId=":assign-now-btn"
      disabled={model.isBusy || !model.listed.length}
      onClick={() => void model.assign()}
    >
      {t("assignActivity:assignNow")}
    </Button>
  );
});

/**
 * A function, so that the words are looked up when the title is needed and not when this module
 * loads.
 */
const title = () => t("assignActivity:assignActivity");
const back = (model: AssignActivity) => model.goHome();

/**
 * The record type demands an entry for each AssignPage, so a new page name won't compile until it
 * is described here. Home has no way back, being the first page. Folders have their own, as a
 * folder may be half made when the teacher leaves.
 */
const PAGES: Record<AssignPage, DialogPage<AssignActivity>> = {
  home: { title, Body: Home, Footer: AssignNow },
  students: { title, Body: StudentsPage, back },
  skills: { title, Body: SkillsPage, back },
  folders: { title, Body: FoldersPage, back: leaveFolders },
};

interface AssignActivityDialogProps extends AssignInputs {
  dialog: OpenDialog<Assigned>;
}

export default function AssignActivityDialog({ dialog, ...inputs }: AssignActivityDialogProps) {
  // The initializer runs on the first render only. Building the model directly in the body would
  // lose the choices at every drawing, and for the same reason inputs that change later don't
  // reach it.
  const [model] = useState(() => new AssignActivity(dialog, inputs));
  return <PagedDialog model={model} pages={PAGES} leaveTestId=":close-assign-activity-modal-btn" />;
}
