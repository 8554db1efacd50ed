/*
 * Places the map, toolbar, colours, pens and caption button over the page, and connects them to
 * the canvas store. Choices go into the store through selectPen, setPen and the colour functions,
 * and come back as props when the observers render again. Sizes travel the same way: the pens
 * report theirs, which sets the margin of the uncovered area, and that area in turn limits where
 * the menus of objects may go. The toolbar and the colours sit in touch trackers, which mark them
 * as aside for a touch that began elsewhere.
 */
import { observer } from "mobx-react-lite";
import { use } from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { joinClasses } from "../../design/core/join_classes";
import { TouchTracker } from "../../design/kit/touch_tracker";
import { MeasuredView } from "../../design/layout/measured_view";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import { ColorSlider, PenPicker, ViewportNavigator } from "../../canvas";
import { CaptionButton } from "../caption/caption_button";
import { useEditor } from "../editor_context";
import { CreativeToolbar } from "../toolbar/creative_toolbar";
import styles from "./canvas_tools.module.css";
import { endColorChoice, previewColor, selectColor } from "./object_colors";

/**
 * Stands in for the scene's view until there is a scene: zoom 1 with no offset.
 */
const WHOLE_PAGE = { zoom: 1, x: 0, y: 0 };

/** Everything that floats over the page. All of it steps aside for a stroke that comes near. */
export const CanvasTools = observer(function CanvasTools() {
  const editor = useEditor();
  const { canvas } = editor;
  // Set whenever this renders, because DrawingCanvas waits for pageArea, from which pageDimensions
  // is computed.
  const page = canvas.pageDimensions!;
  const areToolsShown = editor.showAllTools && !editor.overlay;
  // The empty MeasuredView exists to be measured: its area becomes uncoveredArea, from which the
  // store computes freeCanvasArea. If the pens report a height of 90, its bottom margin is 90;
  // with the tools hidden it is 0.
  return (
    <div className={styles.tools}>
      <div className={joinClasses(styles.leftColumn, editor.isCaptionButtonShown && styles.aboveCaption)}>
        <div className={styles.map}>
          <ViewportNavigator
            canvasDimensions={page}
            view={canvas.scene?.view.shownPart ?? WHOLE_PAGE}
            visible={!editor.hasPageRecording && !editor.overlay}
            onPanStart={() => canvas.scene?.view.beginPan()}
            onPan={(dx, dy, event) => canvas.scene?.view.panBy(dx, dy, event)}
            onPanEnd={() => canvas.scene?.view.endPan()}
            onZoomIn={() => canvas.scene?.view.zoomIn()}
            onZoomOut={() => canvas.scene?.view.zoomOut()}
            isOpen={canvas.isMapShown}
          />
        </div>
        {areToolsShown && <Toolbar />}
      </div>
      <MeasuredView
        className={styles.free}
        // A menu's button among the pens could be hidden by one.
        style={{ marginBottom: areToolsShown ? canvas.pensSize?.height : 0 }}
        onMeasure={(area) => (canvas.uncoveredArea = area)}
      />
      {areToolsShown && canvas.isColorPickerShown && <Colors />}
      {areToolsShown && <Pens />}
      {editor.isCaptionButtonShown && <CaptionButton />}
    </div>
  );
});

/**
 * The slop of 1000 on the left takes in whatever lies between the toolbar and that edge, while the
 * other sides reach 20 further. The toolbar goes aside if isTouched is true and isTouchTarget
 * false, so a press on the toolbar itself leaves it in place.
 */
const Toolbar = observer(function Toolbar() {
  const { contentDimensions } = useEditor().canvas;
  return (
    <TouchTracker
      hitSlopLeft={1000}
      hitSlopRight={20}
      hitSlopTop={20}
      hitSlopBottom={20}
      dimensions={contentDimensions}
    >
      {(isTouched, isTouchTarget) => (
        <div className={styles.toolbar} data-aside={isTouched && !isTouchTarget}>
          <CreativeToolbar />
        </div>
      )}
    </TouchTracker>
  );
});

const SLIDER_WIDTHS = { small: 35, medium: 40, large: 50 };

const Colors = observer(function Colors() {
  const { canvas, isWorksheet } = useEditor();
  const { size, fullScreenTabletAspectRatio: isTablet } = use(SizeClassContext);
  const { trackEvent } = useEventTracking();
  // Read here: what the tracker draws doesn't follow changes.
  const { color } = canvas.pens[canvas.selectedPen];
  // A full-screen tablet ratio fixes the width at 40, whatever the size class; otherwise
  // SLIDER_WIDTHS decides, with 35 for small and 50 for large.
  return (
    <div
      className={joinClasses(styles.colors, isWorksheet && styles.besideSheet)}
      style={{ width: isTablet ? 40 : getBestVariantForSize(SLIDER_WIDTHS, size) }}
    >
      <TouchTracker
        hitSlopLeft={20}
        hitSlopTop={20}
        hitSlopBottom={20}
        dimensions={canvas.contentDimensions}
        style={{ height: "100%" }}
      >
        {(isTouched, isTouchTarget) => (
          <div className={styles.slider} data-aside={isTouched && !isTouchTarget}>
            <ColorSlider
              style={{ height: "100%" }}
              color={color}
              onPreviewColor={(tried) => previewColor(canvas, tried)}
              onSelectColor={(event, chosen, colorName) => {
                event.preventDefault();
                // False means that dropRestingHand() took the touch for a resting hand and gave
                // the pen its old colour back. Going on would colour the selection after all.
                if (!endColorChoice(canvas)) return;
                // selectColor() does the colouring while this argument is evaluated, so the call
                // has to stay even if the tracking goes.
                trackEvent("CreativeTools:ColorPicker", {
                  type: selectColor(canvas, chosen),
                  color: chosen,
                  colorName,
                });
              }}
              onCancel={() => endColorChoice(canvas)}
            />
          </div>
        )}
      </TouchTracker>
    </div>
  );
});

const Pens = observer(function Pens() {
  const { canvas, flags, screenRecording, isOthersPost } = useEditor();
  const isTablet = Boolean(use(SizeClassContext).fullScreenTabletAspectRatio);
  // Erasing asks first on somebody else's post and happens at once otherwise. Ducked pens must
  // also let touches through, whatever the flag says, since the hand is then working on objects
  // beneath them.
  return (
    <div className={styles.pens}>
      <PenPicker
        pen={canvas.selectedPen}
        size={canvas.pens[canvas.selectedPen].size}
        pens={canvas.pens}
        onPenChange={canvas.selectPen}
        onPenSizeChange={(size) => canvas.setPen(canvas.selectedPen, { size })}
        onPenPickerSizeChange={canvas.measurePens}
        onEraseAll={isOthersPost ? () => void canvas.confirmEraseAll() : canvas.eraseAll}
        dimensions={canvas.pageDimensions!}
        shouldShowHandTool={canvas.canSelect}
        shouldShowPointerTool={screenRecording.state.isActive()}
        allowInteractionBehindPens={
          flags.isOn("allow-canvas-interaction-behind-pens") || canvas.arePensDucked
        }
        duckPens={canvas.arePensDucked}
        hidePens={canvas.arePensInTheWay}
        hasFullScreenTabletAspectRatio={isTablet}
        style={{ width: "100%", maxWidth: isTablet ? 549 : 600 }}
      />
    </div>
  );
});
