/*
 * Creates one editor store for as long as the window is mounted, shares it through context and
 * shows either the page or the camera, depending on the store's tool. The host's props reach the
 * store twice: when it is created, and after each render of the window through setHost. Opening
 * starts the listeners around the editor, and unmounting closes them.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useState, type MouseEvent } from "react";
import { accountStore } from "../core/account/account_store";
import { deviceInfo } from "../core/environment/device_info";
import { flagStore } from "../core/flags/flag_store";
import { LatePart } from "../design/dialogs/late_part";
import { LayoutSizeProvider } from "../design/layout/layout_size_provider";
import { CameraScreen } from "../media";
import { followScreenshots } from "./assets/follow_screenshots";
import { followCaptions } from "./caption/save_caption";
import { followClipboard } from "./clipboard/follow_clipboard";
import styles from "./creative_tools_window.module.css";
import { EditorContext, useEditor } from "./editor_context";
import { EditorStore } from "./editor_store";
import { CancellableProgressDialog } from "./finish/cancellable_progress_dialog";
import type { CreativeToolsHost } from "./host";
import { ViewInstructionsButton } from "./nav_bar/view_instructions_button";
import { drawLostPictures, serveHost } from "./pages/upload_data";
import { DrawingToolScreen } from "./screen/drawing_tool_screen";
import { keepBrowserZoomAway } from "./screen/keep_browser_zoom_away";

/** The whole editor. It fills the window, and gives the finished post to the screen that shows it. */
export default observer(function CreativeToolsWindow(host: CreativeToolsHost) {
  // The function form makes React build the store on the first render alone. A plain call would
  // build a new one each time and throw it away.
  const [editor] = useState(() => createEditor(host));
  // Has no dependency list on purpose of the props: they may differ on each render, and the store
  // would otherwise keep callbacks of an old one. Layout effects run before ordinary ones, so the
  // host is set before open is called.
  useLayoutEffect(() => editor.setHost(host));
  // What open answers serves as the effect's cleanup.
  useEffect(() => open(editor), [editor]);
  useEffect(keepBrowserZoomAway, []);

  return (
    <EditorContext value={editor}>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- a long press is no question here */}
      <div className={styles.window} onContextMenu={keepBrowserMenuAway}>
        <LayoutSizeProvider>
          <Screen />
        </LayoutSizeProvider>
      </div>
    </EditorContext>
  );
});

const Screen = observer(function Screen() {
  const { tool, camera, host, flags, keepRecording } = useEditor();
  // These two tools work on a page. With any other value the camera is meant, and tool is then
  // passed on as its cameraType.
  const hasPage = tool === "drawing" || tool === "link";
  if (hasPage) return <DrawingToolScreen />;
  // The phone app shows its camera over the page.
  if (camera.isOnHost)
    return tool === "photo_camera" && <CancellableProgressDialog title="Loading photo..." />;
  // If the camera part can't be loaded, the failure leaves through the same onExit that the camera
  // uses, with nothing as the first argument and true as the second.
  return (
    <LatePart name="camera" isNeeded onFailure={() => camera.onExit(undefined, true)}>
      <CameraScreen
        cameraType={tool}
        videoResolution={host.videoResolution}
        flags={flags}
        instructions={
          host.promptObj && (
            <ViewInstructionsButton
              prompt={host.promptObj}
              onViewInstructions={() => host.onViewInstructions?.()}
            />
          )
        }
        onPictureTaken={camera.onPictureTaken}
        onVideoTaken={camera.onVideoTaken}
        onExit={camera.onExit}
        onRecording={camera.onRecording}
        onFilming={keepRecording}
      />
    </LatePart>
  );
});

/**
 * Flags, role and person are read once, at this moment. A later change in the flag or account
 * store doesn't reach the editor through these values.
 */
function createEditor(host: CreativeToolsHost): EditorStore {
  return new EditorStore(host, flagStore.snapshot(), {
    currentRole: accountStore.currentRole,
    personId: accountStore.personId,
  });
}

function open(editor: EditorStore): () => void {
  // The entries run from top to bottom, so the editor is open before the others attach to it.
  // Closing goes in the same order, not in reverse, and a closer that throws would keep those
  // after it from running.
  const closers = [
    editor.open(),
    serveHost(editor),
    followCaptions(editor),
    followClipboard(editor),
    followScreenshots(editor.canvas),
  ];
  // Not awaited, so the closers are handed back at once and unmounting doesn't wait for the
  // pictures.
  void drawLostPictures(editor);
  return () => closers.forEach((close) => close());
}

function keepBrowserMenuAway(event: MouseEvent): void {
  // Tests the element that was pressed itself, so text fields keep the browser's menu for pasting
  // and the like.
  const isTyping = (event.target as Element).matches("input, textarea");
  // On a development host the menu stays everywhere.
  if (!isTyping && !deviceInfo.isDevelopmentHost()) event.preventDefault();
}
