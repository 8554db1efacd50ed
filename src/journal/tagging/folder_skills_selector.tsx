/*
 * Lets the writer of a new post tick folders and skills, make a new folder on the way, and then
 * hands the ticks to postFn. FolderChoice and SkillChoice hold the lists and the ticks; the
 * component decides which of them is on show. Ticks travel both ways: those of an earlier visit
 * are put into the two choices on mounting, and later changes are written back into the same ticks
 * object, so leaving by the back button keeps them.
 */
import { reaction, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { AddButton } from "../../console/elements/add_button";
import { TextButtonSwitch } from "../../console/elements/button_switches";
import { SaveAsDraftButton } from "../../console/elements/save_as_draft_button";
import { BackButton, CheckButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import type { ClassInfo } from "../../core/records/class_info";
import type { PostTicks } from "../upload/upload_fields";
import { StepBar } from "../making/step_bar";
import { Waiting } from "../making/waiting";
import { FolderChoice } from "./folder_choice";
import { FolderEditor } from "../../classes";
import styles from "./folder_skills_selector.module.css";
import { SkillChoice } from "./skill_choice";
import { TaggedFoldersList } from "./tagged_folders_list";
import { TaggedSkillsList } from "./tagged_skills_list";

interface FolderSkillsSelectorProps {
  classInfo: Partial<ClassInfo>;
  isDraftItem?: boolean;
  /** The post is on its way. */
  isBusy?: boolean;
  /** Of an earlier visit to this step. They follow those of this one. */
  ticks: PostTicks;
  goBackFn: () => void;
  postFn: (ticks: PostTicks) => void;
}

/** The last step before a new post goes up: where it belongs, and what it shows. */
export const FolderSkillsSelector = observer(function FolderSkillsSelector({
  classInfo,
  isDraftItem,
  isBusy = false,
  ticks,
  goBackFn,
  postFn,
}: FolderSkillsSelectorProps) {
  // The initialisers run once per mount, so both choices outlive changes of tab and the visit to
  // the folder form. Another classInfo would not replace them, and class_id has to be there from
  // the start although the type leaves it optional.
  const [folders] = useState(() => new FolderChoice(classInfo.class_id!));
  const [skills] = useState(() => new SkillChoice({ classId: classInfo.class_id, useClassGradeLevel: true }));
  const [tab, setTab] = useState<"folders" | "skills">("folders");
  const { inputData, creating, folderSections } = folders;
  const isStudent = accountStore.currentRole === "student";
  const isFolders = tab === "folders";

  // The old ticks go in before the reaction starts, and a reaction doesn't run for the state it
  // begins with, so nothing is written back until somebody changes a tick. Object.assign keeps the
  // identity of ticks; a new object here would run the effect again. The returned disposer ends
  // the writing on unmount. Skills are keyed by skill_id, so a skill listed twice becomes one
  // tick.
  useEffect(() => {
    runInAction(() => {
      folders.checkedFolderIds.replace(ticks.folders);
      skills.checkedSkills.replace(ticks.skills.map((skill) => [skill.skill_id, skill]));
    });
    return reaction(
      () => read(folders, skills),
      (current) => void Object.assign(ticks, current),
    );
  }, [folders, skills, ticks]);
  // begin fills the list at once from the class's record and renews it later, so folders are
  // waited for no longer than the first render.
  useEffect(() => folders.begin(), [folders]);

  // The tab changes first, so that the waiting sign shows while the skills load. They are asked
  // for on the first visit, not again once they are there or on their way. If load ends with null
  // or undefined, the folders come back; any other value, even false, stays here.
  const showSkills = () => {
    setTab("skills");
    if (skills.skillSections || skills.isLoadingItems) return;
    void skills.load().then((tagged) => tagged ?? setTab("folders"));
  };
  const post = () => postFn(read(folders, skills));

  // The form takes the place of the whole step, but this return has to stay below the hooks, which
  // React needs in the same order on every render. While the folder is being saved, the waiting
  // sign replaces the fields. After a failure inputData is still set, so the form returns with
  // what was typed.
  if (inputData) {
    return (
      <div className={styles.screen}>
        <StepBar title="New Folder" start={<BackButton onClick={folders.leaveNewFolder} />}>
          <CheckButton disabled={creating.isBusy} onClick={() => void folders.createNewFolder()} />
        </StepBar>
        <div className={styles.content}>
          {creating.isBusy ? (
            <Waiting>Saving...</Waiting>
          ) : (
            <FolderEditor inputData={inputData} onSubmit={() => void folders.createNewFolder()} />
          )}
        </div>
      </div>
    );
  }
  // Null means not loaded yet, while an empty list is ready and shows as such. The button that
  // posts doesn't wait for this, since the ticks are held apart from the lists.
  const isReady = isFolders ? folderSections !== null : skills.skillSections !== null;
  return (
    <div className={styles.screen}>
      <StepBar
        title={isFolders ? "Select Folders" : "Select Skills"}
        start={<BackButton onClick={goBackFn} />}
      >
        {isDraftItem ? (
          <SaveAsDraftButton disabled={isBusy} onClick={post} />
        ) : (
          <CheckButton aria-label="Save and go to next page" disabled={isBusy} onClick={post} />
        )}
      </StepBar>
      <div className={styles.content}>
        {!isStudent && (
          <TextButtonSwitch
            textLabelLeft="Folders"
            textLabelRight="Skills"
            leftLabelActiveCondition={isFolders}
            onLeftClick={() => setTab("folders")}
            onRightClick={showSkills}
          />
        )}
        {!isReady && <Waiting />}
        {isReady && isFolders && (
          <TaggedFoldersList folderSections={folderSections!} checkedFolderIds={folders.checkedFolderIds} />
        )}
        {isReady && !isFolders && <TaggedSkillsList choice={skills} />}
      </div>
      {!isStudent && isReady && (
        <footer className={styles.footer}>
          {isFolders ? (
            <AddButton onClick={folders.describeNewFolder}>+ Create a Folder!</AddButton>
          ) : (
            <AddButton onClick={() => void skills.addSkill()}>New Skill</AddButton>
          )}
        </footer>
      )}
    </div>
  );
});

/**
 * Copies the ticks into plain arrays, so a later click doesn't alter what was handed over.
 * Spreading both collections also makes the reaction above depend on all their entries.
 */
const read = ({ checkedFolderIds }: FolderChoice, { checkedSkills }: SkillChoice): PostTicks => ({
  folders: [...checkedFolderIds],
  skills: [...checkedSkills.values()],
});
