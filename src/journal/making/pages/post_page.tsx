/*
 * Shows a loading bar until the controller has a maker, and the post's own screen from then on.
 * The learning platform's dialog is independent of that choice and appears once ltiResult is set.
 */
import { observer } from "mobx-react-lite";
import { LtiRedirectModal } from "../../../console/learning_platform/lti_redirect_modal";
import { ExitButton } from "../../../console/elements/exit_button";
import { PostScreen } from "../post_screen";
import { StepBar } from "../step_bar";
import { Waiting } from "../waiting";
import styles from "../making.module.css";
import type { PostPageController } from "./post_page_controller";

/** A page on which a post is made, changed or copied. */
export const PostPage = observer(function PostPage({ controller }: { controller: PostPageController }) {
  // Reading both during the render is what lets observer follow them. While maker is null, the
  // exit button passes true to close, so nobody is asked about changes.
  const { maker, ltiResult } = controller;
  return (
    <>
      {maker ? (
        <PostScreen maker={maker} />
      ) : (
        <div className={styles.screen}>
          <StepBar
            title={controller.loadingTitle}
            start={<ExitButton onClick={() => void controller.close(true)} />}
          />
          <Waiting>Loading...</Waiting>
        </div>
      )}
      {ltiResult && (
        <LtiRedirectModal
          type={ltiResult}
          title={ltiResult === "draft" ? "Draft Saved!" : "Response Submitted!"}
          onOkPressed={controller.closeWindow}
        />
      )}
    </>
  );
});
