/*
 * Shows the current step of a post and turns presses into calls on its maker. The step for folders
 * and skills replaces the whole screen; the others get the bar with its buttons, and below it the
 * students to tick or the preview, with the recorder added in edit_audio. Both components are
 * observers, so they follow the maker's state without keeping any of their own.
 */
import { observer } from "mobx-react-lite";
import { SaveAsDraftButton } from "../../console/elements/save_as_draft_button";
import { CheckButton } from "../../console/elements/square_buttons";
import { AudioClipRecorder } from "../../media";
import { PostBar } from "./post_bar";
import type { PostMaker } from "./post_maker";
import { PostPreview } from "./post_preview";
import { FolderSkillsSelector } from "../tagging/folder_skills_selector";
import { StudentTicks } from "../../console/elements/student_ticks";
import styles from "./making.module.css";

/** The steps after the drawing, and those of stored posts without pages. */
export default observer(function EditItem({ maker }: { maker: PostMaker }) {
  const { modalState, finishing, classInfo, taggedStudents, studentGroups } = maker;
  if (modalState === "tag_folders") {
    // The ticks belong to the finishing steps and not to this screen, so they are still there when
    // somebody goes back a step and returns.
    return (
      <FolderSkillsSelector
        classInfo={classInfo}
        isDraftItem={maker.itemData.isDraft}
        isBusy={maker.sender.isBusy}
        ticks={finishing.ticks}
        goBackFn={() => void maker.back()}
        prepareAndUploadFn={(folderTags, skills) => void finishing.prepareAndUpload(folderTags, skills)}
      />
    );
  }
  // The upload counts as preview, so the way out in the bar keeps its meaning while a post is
  // sent. For a stored post that way leaves the screen, hence isExit.
  const isPreview = modalState === "edit_item" || modalState === "uploading_item";
  return (
    <div className={styles.screen}>
      <PostBar maker={maker} isExit={isPreview && !maker.isNew}>
        <NextButtons maker={maker} />
      </PostBar>
      <div className={styles.content}>
        {modalState === "tag_students" ? (
          <StudentTicks classInfo={classInfo} taggedStudents={taggedStudents} studentGroups={studentGroups} />
        ) : (
          <PostPreview maker={maker} />
        )}
        {modalState === "edit_audio" && <AudioClipRecorder audioVars={finishing.voice.audioVars} />}
      </div>
    </div>
  );
});

/** Once somebody has decided for a draft, the steps that follow save it as one. */
const NextButtons = observer(function NextButtons({ maker }: { maker: PostMaker }) {
  const { modalState, itemData, hiddenNavBarButtons, finishing, sender } = maker;
  // In edit_item the decision is still open, so both buttons can stand there. Afterwards one is
  // left, and it calls the same next as the check button, since isDraft is already in the post.
  if (itemData.isDraft && modalState !== "edit_item")
    return <SaveAsDraftButton disabled={sender.isBusy} onClick={() => void maker.next()} />;
  return (
    <>
      {modalState === "edit_item" && !hiddenNavBarButtons.includes("saveDraft") && (
        <SaveAsDraftButton disabled={sender.isBusy} onClick={() => void finishing.saveDraft()} />
      )}
      {!hiddenNavBarButtons.includes("done") && (
        <CheckButton
          aria-label="Save and go to next page"
          disabled={sender.isBusy || finishing.voice.audioVars.loadingAudio}
          onClick={() => void maker.next()}
        />
      )}
    </>
  );
});
