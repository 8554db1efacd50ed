/*
 * Draws the step that a post is in once its drawing or note is done. What is shown comes from the
 * post, and presses go to the maker, its sender or the finishing steps; the components keep
 * nothing themselves. Folders and skills take the whole screen. The other steps share a bar, with
 * the students to tick or the preview below it, and the recorder under the preview in edit_audio.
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
export default observer(function FinishItem({ maker }: { maker: PostMaker }) {
  const { post, finishing } = maker;
  const { step, classInfo, taggedStudents } = post;
  if (step === "tag_folders") {
    // The selector has no PostBar around it, so it gets its own way back. Its ticks go straight to
    // the sender and not through maker.next, and they come from the post, which keeps them while
    // another step is shown.
    return (
      <FolderSkillsSelector
        classInfo={classInfo}
        isDraftItem={post.itemData.isDraft}
        isBusy={post.sending.isBusy}
        ticks={post.ticks}
        goBackFn={() => void maker.back()}
        postFn={(ticks) => void maker.sender.send(ticks)}
      />
    );
  }
  // uploading_item is treated like edit_item, so the bar of a stored post remains an exit while it
  // is sent. For a new post it is never one.
  const isPreview = step === "edit_item" || step === "uploading_item";
  return (
    <div className={styles.screen}>
      <PostBar maker={maker} isExit={isPreview && !post.isNew}>
        <NextButtons maker={maker} />
      </PostBar>
      <div className={styles.content}>
        {step === "tag_students" ? (
          <StudentTicks
            classInfo={classInfo}
            taggedStudents={taggedStudents}
            studentGroups={finishing.studentGroups}
            isForDraft={post.itemData.isDraft}
          />
        ) : (
          <PostPreview post={post} finishing={finishing} />
        )}
        {step === "edit_audio" && <AudioClipRecorder audioVars={post.voice.audioVars} />}
      </div>
    </div>
  );
});

/** Once somebody has decided for a draft, the steps that follow save it as one. */
const NextButtons = observer(function NextButtons({ maker }: { maker: PostMaker }) {
  const { post, finishing } = maker;
  const { step, itemData, hiddenNavBarButtons, voice } = post;
  const { isBusy } = post.sending;
  // This comes before hiddenNavBarButtons is looked at: a draft in tag_students has this one
  // button even where "done" or "saveDraft" is hidden, or there would be no way on.
  if (itemData.isDraft && step !== "edit_item")
    return <SaveAsDraftButton disabled={isBusy} onClick={() => void maker.next()} />;
  return (
    <>
      {step === "edit_item" && !hiddenNavBarButtons.includes("saveDraft") && (
        <SaveAsDraftButton disabled={isBusy} onClick={() => void finishing.saveDraft()} />
      )}
      {!hiddenNavBarButtons.includes("done") && (
        <CheckButton
          aria-label="Save and go to next page"
          disabled={isBusy || voice.audioVars.loadingAudio}
          onClick={() => void maker.next()}
        />
      )}
    </>
  );
});
