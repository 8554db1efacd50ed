/*
 * Draws the pages on which the students, folders and skills of one class are picked. A page copies
 * what the ClassAssignment holds into a working set of ticks, loads what can be ticked, and lets
 * the ticks change freely. Its save button writes them to model.edited and then calls goHome;
 * until then the assignment stays as it was. The folder ticks live in a FolderChoice that the
 * model brings along, while the pages for students and skills make their own working set when they
 * mount.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { classDataManager } from "../../console/data/class_data_manager";
import { AddButton } from "../../console/elements/add_button";
import { Show } from "../../console/elements/show";
import { StudentChoice } from "../../console/elements/student_choice";
import { TryAgain } from "../../console/elements/try_again";
import { Waiting } from "../../console/paged_dialog/paged_dialog";
import { useLoaded } from "../../core/store/use_loaded";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { SkillChoice, TaggedFoldersList, TaggedSkillsList, type FolderChoice } from "../../journal";
import { FolderEditor } from "../../classes";
import { t } from "../../strings";
import styles from "./assigning.module.css";
import { chosenAmong, type ClassAssignment } from "./class_assignment";

/** Whoever opens these pages: what they change, and where they lead back to. */
export interface Choosing {
  readonly edited: ClassAssignment;
  /** While they are being chosen. */
  readonly folders?: FolderChoice;
  /** Tells which skills are asked for already. */
  readonly activity?: { prompt_id: string };
  /** Whose skills are offered where there is no class. */
  readonly orgId?: string;
  readonly goHome: () => void;
}

type Props = { model: Choosing };

/** Folders or skills that haven't come yet. */
export const Arriving = observer(function Arriving({ choice }: { choice: FolderChoice | SkillChoice }) {
  // The pages come here while there are no sections to draw. That leaves two cases: a load that
  // failed, which the button starts again, and one to wait for.
  return choice.hasFailed ? <TryAgain onClick={() => choice.load()} /> : <Waiting />;
});

interface SaveProps {
  label: string;
  testId: string;
  disabled?: boolean;
  onClick: () => void;
  children?: ReactNode;
}

/**
 * The label becomes the accessible name, since the visible word is the same wherever the bar is
 * used. What remains in button (testId, disabled, onClick) is handed to the Button as it is, so a
 * prop added to SaveProps would reach it too.
 */
function SaveBar({ label, children, ...button }: SaveProps) {
  return (
    <div className={styles.saveBar}>
      {children}
      <Button variant="contained" color="primary" aria-label={label} {...button}>
        {t("assignActivity:save")}
      </Button>
    </div>
  );
}

/** Groups stand beside the students; a tick there stands for all of a group's members. */
export const StudentsPage = observer(function StudentsPage({ model }: Props) {
  const { classId, students: saved } = model.edited;
  // The loader may use ticked although it is declared further down: it touches the set after the
  // await, and by then this render has run to its end.
  const roster = useLoaded(async () => {
    const [{ students }, groups] = await Promise.all([
      classDataManager.load(classId),
      classDataManager.getStudentGroups(classId),
    ]);
    // One action around the loop lets observers redraw once instead of after each student.
    runInAction(() => {
      // Going through the roster and not through the saved ids drops whoever is no longer in the
      // class. With person.1 and person.2 saved and a roster of person.2 and person.3, person.2
      // alone gets a tick; with true saved, both on the roster do.
      for (const { person_id } of students.objects) {
        if (saved === true || saved.includes(person_id)) ticked.add(person_id);
      }
    });
    return { students: students.objects, groups };
  });
  const [ticked] = useState(() => observable.set<string>());
  // It is given the very set that the student checkboxes and the save button read, so a press on a
  // group shows in its members and is saved with them.
  const [choice] = useState(() => new StudentChoice(ticked));
  return (
    <Show loaded={roster}>
      {({ students, groups }) => (
        <>
          <div className={styles.people}>
            {groups.length > 0 && (
              <section>
                <h3>{t("assignActivity:studentGroups")}</h3>
                {groups.map(({ person_group_id, name, icon_url, person_ids: { objects } }) => (
                  <label key={person_group_id} className={styles.person}>
                    <Checkbox
                      testId=":group-checkbox"
                      checked={objects.length > 0 && choice.isChecked(objects)}
                      onChange={() => choice.toggle(objects, "Group")}
                    />
                    <Avatar size={32} isGroup imageOnly src={icon_url} />
                    <span dir="auto">{name}</span>
                  </label>
                ))}
              </section>
            )}
            {students.length > 0 && (
              <section>
                <h3>{t("assignActivity:students")}</h3>
                {students.map(({ person_id, display_name, profile_photo_url }) => (
                  <label key={person_id} className={styles.person}>
                    <Checkbox
                      testId=":student-checkbox"
                      checked={ticked.has(person_id)}
                      onChange={() => choice.toggle([person_id], "IndividualStudent")}
                    />
                    {/* Two may have the same name. */}
                    <Avatar size={32} imageOnly src={profile_photo_url} />
                    <span dir="auto">{display_name}</span>
                  </label>
                ))}
              </section>
            )}
          </div>
          <SaveBar
            label="Save Students and Groups"
            testId=":save-students-and-groups-btn"
            onClick={() => {
              // The full roster is needed to tell a complete choice from a partial one. Of three
              // students, two ticks save those two ids; three ticks, or none, save true for the
              // whole class.
              const everybody = students.map(({ person_id }) => person_id);
              model.edited.students = chosenAmong(everybody, ticked);
              model.goHome();
            }}
          />
        </>
      )}
    </Show>
  );
});

/** What the arrow above the folders does: from the form for a new one it leads to them. */
export function leaveFolders({ folders, goHome }: Choosing): void {
  if (folders?.inputData) void folders.leaveNewFolder();
  else goHome();
}

export const FoldersPage = observer(function FoldersPage({ model }: Props) {
  // Whoever opens this page must supply folders, although Choosing leaves them optional for the
  // sake of the other pages.
  const choice = model.folders!;
  // Starts from the saved folders when the page opens. The choice is not made here and may have
  // been used before, so replace also clears ticks that were never saved.
  useEffect(() => {
    choice.checkedFolderIds.replace(model.edited.folders);
    void choice.load();
  }, [choice, model]);
  // The form takes the place of the list while a new folder is being described, and its save
  // button creates that folder; the assignment is written from the list alone. The effect above
  // has to stay above these early returns, because React needs the same hooks in the same order on
  // each render.
  if (choice.inputData) {
    return (
      <>
        <FolderEditor inputData={choice.inputData} onSubmit={() => void choice.createNewFolder()} />
        <SaveBar
          label="Save Folders"
          testId=":save-folders-btn"
          disabled={choice.creating.isBusy}
          onClick={() => void choice.createNewFolder()}
        >
          <Button variant="outlined" onClick={() => void choice.leaveNewFolder()}>
            {t("common:cancelButtonTitle")}
          </Button>
        </SaveBar>
      </>
    );
  }
  if (!choice.folderSections) return <Arriving choice={choice} />;
  return (
    <>
      <TaggedFoldersList folderSections={choice.folderSections} checkedFolderIds={choice.checkedFolderIds} />
      <SaveBar
        label="Save Folders"
        testId=":save-folders-btn"
        onClick={() => {
          // A copy, so that later ticks in the observable set do not reach into the assignment.
          model.edited.folders = [...choice.checkedFolderIds];
          model.goHome();
        }}
      >
        <AddButton aria-label="Add Folder" testId=":add-new-folder-btn" onClick={choice.describeNewFolder}>
          Add Folder
        </AddButton>
      </SaveBar>
    </>
  );
});

export const SkillsPage = observer(function SkillsPage({ model }: Props) {
  const { classId, skills } = model.edited;
  // Made once for as long as the page is mounted. A new one on each render would lose the ticks
  // and the loaded sections.
  const [choice] = useState(
    () =>
      new SkillChoice(
        {
          classId: classId || undefined,
          orgId: model.orgId,
          promptId: model.activity?.prompt_id,
          useClassGradeLevel: false,
        },
        Infinity,
      ),
  );
  useEffect(() => {
    runInAction(() => {
      // The score is a filler: the list is drawn with ignoreScore, and saving takes the keys
      // alone.
      for (const skill_id of skills) choice.checkedSkills.set(skill_id, { skill_id, score: 0 });
    });
    void choice.load();
  }, [choice, skills]);
  if (!choice.skillSections) return <Arriving choice={choice} />;
  return (
    <>
      <TaggedSkillsList choice={choice} ignoreScore addTitle={t("assignActivity:addSkill")} />
      <SaveBar
        label="Save Skills"
        testId=":save-skills-btn"
        onClick={() => {
          // This goes through the setter of ClassAssignment, which makes the list the class's own.
          // From then on it no longer follows the skills of the activity, even if nothing was
          // changed here. An empty list stays empty, since the getter falls back for undefined and
          // not for an empty array.
          model.edited.skills = [...choice.checkedSkills.keys()];
          model.goHome();
        }}
      >
        <AddButton aria-label="Add Skill" testId=":add-new-skill-btn" onClick={() => void choice.addSkill()}>
          {t("assignActivity:addSkill")}
        </AddButton>
      </SaveBar>
    </>
  );
});
