/*
 * Picks what fills the screen while a post is made or changed. An editor host outranks everything
 * else: as long as there is one, the creative tools window shows, whatever the step. Without a
 * host, a post still being created gets `CreateItem`, and any other gets the finishing steps,
 * which load on demand.
 */
import { observer } from "mobx-react-lite";
import { Suspense, useLayoutEffect } from "react";
import { CreativeToolsWindow } from "../../creative_tools";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { ErrorBoundary } from "../../design/core/error_boundary";
import { LatePart } from "../../design/dialogs/late_part";
import { dropSecondPress } from "../../design/gestures/second_press";
import { CreateItem } from "./create_item";
import { PostBar } from "./post_bar";
import type { PostMaker } from "./post_maker";
import { Waiting } from "./waiting";
import styles from "./making.module.css";

const FinishItem = lazyComponent(() => import("./finish_item"));

/** All steps of a post that is being made or changed. */
export const PostScreen = observer(function PostScreen({ maker }: { maker: PostMaker }) {
  const { host, openings } = maker.editor;
  const { step, isCreating } = maker.post;
  // The check button of each step lies where that of the next one comes, and then the journal's plus button.
  useLayoutEffect(() => (step ? dropSecondPress : undefined), [step]);
  if (!host && isCreating) return <CreateItem maker={maker} />;
  if (!host) {
    // Doubles as the fallback of the late part below; only on "loading_item" is its bar given
    // `isExit`.
    const loading = (
      <div className={styles.screen}>
        <PostBar maker={maker} isExit={step === "loading_item"} />
        <Waiting />
      </div>
    );
    return (
      <LatePart name="postSteps" isNeeded={step !== "loading_item"} fallback={loading}>
        <FinishItem maker={maker} />
      </LatePart>
    );
  }
  // A changed `openings` mounts the boundary anew, so an error caught in one opening doesn't leave
  // the next one stuck on the fallback.
  return (
    <ErrorBoundary
      key={openings}
      name="CreativeToolsWindow"
      fallback={<Waiting />}
      onError={() => void maker.editorFailed()}
    >
      <Suspense fallback={<Waiting />}>
        <CreativeToolsWindow
          {...host}
          {...maker.editorEvents}
          onKeepForLater={maker.canKeepForLater ? maker.keepForLater : undefined}
        />
      </Suspense>
    </ErrorBoundary>
  );
});
