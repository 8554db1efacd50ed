import { observer } from "mobx-react-lite";
import { Suspense, useLayoutEffect } from "react";
import { CreativeToolsWindow } from "../../creative_tools";
import { ErrorBoundary } from "../../design/core/error_boundary";
import { dropSecondPress } from "../../design/gestures/drop_second_press";
import { CreateItem } from "./create_item";
import { EditItem } from "./edit_item";
import type { PostMaker } from "./post_maker";
import { Waiting } from "./waiting";

/** All steps of a post that is being made or changed. */
export const PostScreen = observer(function PostScreen({ maker }: { maker: PostMaker }) {
  const { host, openings } = maker.editor;
  const { modalState } = maker;
  // The check button of each step lies where that of the next one comes, and then the journal's plus button.
  useLayoutEffect(() => (modalState ? dropSecondPress : undefined), [modalState]);
  if (!host) return maker.isCreating ? <CreateItem maker={maker} /> : <EditItem maker={maker} />;
  return (
    <>
      <Waiting />
      <ErrorBoundary key={openings} name="CreativeToolsWindow" onError={() => void maker.editorFailed()}>
        <Suspense>
          <CreativeToolsWindow {...host} />
        </Suspense>
      </ErrorBoundary>
    </>
  );
});
