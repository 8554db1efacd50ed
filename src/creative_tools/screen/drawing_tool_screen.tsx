/*
 * Lays out the editor: the navigation bar, the current page, the page navigator, and whatever
 * opens above them. It starts with a measurement: the view around the page reports its size to the
 * canvas, and only with that size, a current page and a ready canvas do the page, the overlays and
 * the comments appear. Until then a progress circle is shown. The measured view therefore has to
 * stay outside of the isReady condition, or the size that it waits for would never arrive.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { use, useLayoutEffect } from "react";
import { ScreenRecordingContainer } from "../../core/store/screen_recording_state";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { LatePart } from "../../design/dialogs/late_part";
import { CircularProgress } from "../../design/core/circular_progress";
import { OutsideClick } from "../../design/overlays/outside_click";
import { MeasuredView } from "../../design/layout/measured_view";
import { SizeClassContext } from "../../design/layout/size_class";
import { FadingStatusMessage } from "../../design/kit/fading_status_message";
import { DrawingCanvas } from "../drawing/drawing_canvas";
import { CommentsDrawer } from "../comments/comments_drawer";
import { useEditor } from "../editor_context";
import { PageKeys } from "../keyboard/page_keys";
import { EditorNavBar } from "../nav_bar/editor_nav_bar";
import { MultipageNav } from "../page_navigator/multipage_nav";
import styles from "./drawing_tool_screen.module.css";

/**
 * The dynamic import lets a bundler keep the pickers and dialogs apart from the code that the
 * screen needs at once.
 */
const Overlays = lazyComponent(() => import("./overlays"));

/** Presses on these leave what is selected on the page as it is. */
const BELONGS_TO_OBJECT = ["ZoomButton", "AudioEditor", "Modal", "AccessibilitySettings"];

/** The pages of a post, one of them on screen. */
export const DrawingToolScreen = observer(function DrawingToolScreen() {
  const editor = useEditor();
  const { canvas, pages, screenRecording, overlay, framesHint } = editor;
  const { size } = use(SizeClassContext);
  // Hands the size class from React's context to the store, where code outside of components can
  // read it. It happens in an effect because changing observables while drawing could disturb
  // other observers, and in a layout effect so that it is done before the browser paints. The void
  // matters: React would take a returned value for a cleanup function.
  useLayoutEffect(() => runInAction(() => void (editor.size = size)), [editor, size]);

  const hasPages = pages.currentPageId !== undefined;
  const isReady = hasPages && canvas.contentDimensions && editor.isCanvasReady;
  return (
    <ScreenRecordingContainer screenRecordingState={screenRecording.state._status}>
      <div className={styles.screen}>
        <PageKeys />
        <nav aria-label="Main" className={styles.bar}>
          <EditorNavBar />
        </nav>
        <div className={styles.row}>
          <MeasuredView
            className={styles.content}
            onMeasure={(dimensions) => (canvas.contentDimensions = dimensions)}
          >
            {isReady && (
              <OutsideClick
                className={styles.content}
                onOutsideClick={(_, target) => {
                  // A press on the ZoomButton, for instance, keeps the selection, while one on a
                  // target with another name drops it.
                  if (!BELONGS_TO_OBJECT.includes(target ?? ""))
                    canvas.scene?.selection.deselectActiveObjects();
                }}
              >
                <DrawingCanvas />
                <StatusMessages />
              </OutsideClick>
            )}
          </MeasuredView>
          {hasPages && <MultipageNav />}
        </div>
        {isReady ? (
          <>
            <LatePart name="overlays" isNeeded={Boolean(overlay) || framesHint.isShown}>
              <Overlays />
            </LatePart>
            <CommentsDrawer />
          </>
        ) : (
          <div className={styles.busy}>
            <CircularProgress size={36} />
          </div>
        )}
      </div>
    </ScreenRecordingContainer>
  );
});

/** In the middle of the page. The caption has its own place when its button is there. */
const StatusMessages = observer(function StatusMessages() {
  const editor = useEditor();
  // Each message is cleared in the store once it has faded, which also removes it here. While the
  // caption button is shown, the caption message is neither drawn nor cleared by this component.
  const { pasteInstructionsMessage, captionStatusMessage, isCaptionButtonShown } = editor;
  return (
    <div className={styles.messages}>
      {pasteInstructionsMessage && (
        <FadingStatusMessage
          statusMessage={pasteInstructionsMessage}
          onFadeOutStatusMessage={() => (editor.pasteInstructionsMessage = undefined)}
        />
      )}
      {captionStatusMessage && !isCaptionButtonShown && (
        <FadingStatusMessage
          statusMessage={captionStatusMessage}
          onFadeOutStatusMessage={() => (editor.captionStatusMessage = undefined)}
        />
      )}
    </div>
  );
});
