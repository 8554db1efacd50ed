/*
 * Builds the work area in steps that depend on measuring. The first measurement sets
 * canvas.pageArea, which lets the page and its tools mount; the mounted canvas then hands its
 * scene to the store, and the keyboard handling follows. From there the store drives the scene
 * directly when pages change, while this component passes on sizes, pens and modes as props.
 */
import { untracked } from "mobx";
import { observer } from "mobx-react-lite";
import { useCallback, useState } from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { MeasuredView } from "../../design/layout/measured_view";
import { KivoraSceneCanvas, type SceneCanvas } from "../../canvas";
import { acceptFiles, dropFiles } from "../assets/drop_files";
import { useEditor } from "../editor_context";
import { CanvasKeys } from "../keyboard/canvas_keys";
import { ToolbarRoom } from "../toolbar/creative_toolbar";
import { CanvasNotices } from "./canvas_notices";
import { CanvasTools } from "./canvas_tools";
import styles from "./drawing_canvas.module.css";
import { PageRecordingPlayer } from "./page_recording_player";
import { PageVideoPlayer } from "./page_video_player";
import { penInputs } from "./pen_inputs";
import { fixedInputs } from "./scene_inputs";

/** The page that one works on, with its tools around it. It lives on while pages change. */
export const DrawingCanvas = observer(function DrawingCanvas() {
  const editor = useEditor();
  const { canvas } = editor;
  return (
    <div className={styles.area}>
      <div className={styles.desk} onDragOver={acceptFiles} onDrop={(event) => dropFiles(canvas, event)}>
        {editor.areToolsBesidePage && <ToolbarRoom />}
        <MeasuredView className={styles.page} onMeasure={(area) => (canvas.pageArea = area)}>
          {canvas.pageArea && <Page />}
          {canvas.video.playbackVideo && <PageVideoPlayer />}
        </MeasuredView>
      </div>
      {canvas.scene && <CanvasKeys />}
      <CanvasNotices />
      {canvas.pageArea && <CanvasTools />}
      {editor.hasPageRecording && <PageRecordingPlayer />}
    </div>
  );
});

const Page = observer(function Page() {
  const editor = useEditor();
  const { canvas, pages } = editor;
  const { trackEvent } = useEventTracking();
  // Made once for each mount, so later renders hand the canvas the same inputs.
  const [inputs] = useState(() => fixedInputs(editor));
  // Must keep its identity between renders. React calls a changed ref callback's predecessor with
  // null, and setScene(null) would close the map, end isDeserializing and clear
  // fabricDataOnCanvas.
  const keepScene = useCallback((scene: SceneCanvas | null) => canvas.setScene(scene), [canvas]);
  const page = canvas.pageDimensions!;
  // toolsWidth is what the page's area leaves of the content: 1200 wide with a page area of 1120
  // gives 80, and 0 if the page has the full width. penInputs() is read during render, so a change
  // of pen observed there renders this again.
  return (
    <div className={styles.middle}>
      <KivoraSceneCanvas
        {...inputs}
        trackEvent={trackEvent}
        {...penInputs(canvas)}
        ref={keepScene}
        // The store shows the canvas each other page itself.
        fabricData={untracked(() => pages.currentPage)}
        dimensions={page}
        toolsWidth={canvas.contentDimensions!.width - canvas.pageArea!.width}
        freeCanvasDimensions={canvas.freeCanvasArea}
        isMapShown={canvas.isMapShown}
        isCanvasDisabled={canvas.isDisabled}
        labelStylePreset={canvas.labelStylePreset}
        shapeStylePreset={canvas.shapeStylePreset}
        screenRecordingState={editor.screenRecording.state}
        hasReachedVideoMax={canvas.hasReachedVideoMax}
        flashingLinkFabricObject={canvas.flashingLinkObject}
        showCaptionButtonInMoreMenu={editor.isCaptionInToolbar}
        style={{ width: page.width, height: page.height, boxShadow: page.inset && CARD_SHADOW }}
      />
    </div>
  );
});

/**
 * Applied if the page has an inset; without one the style gets undefined and no shadow.
 */
const CARD_SHADOW = "0 0 6px rgb(0 0 0 / 20%)";
