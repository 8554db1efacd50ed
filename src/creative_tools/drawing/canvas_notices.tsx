/*
 * Lays the canvas's passing states over the page, each drawn from the editor's stores. Work on
 * media goes before the loading of a page: with both under way, the spinner with words is shown.
 * The offline pill also needs the recording to be off, so it stays away during one. The error pill
 * lasts until a press outside it calls showNotice(undefined).
 */
import { observer } from "mobx-react-lite";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delay } from "../../design/kit/delay";
import { FloatingError } from "../../design/kit/error_message";
import { OutsideClick } from "../../design/overlays/outside_click";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import styles from "./canvas_notices.module.css";

/** What the page says by itself: it loads, it records, it is offline, something can't be done. */
export const CanvasNotices = observer(function CanvasNotices() {
  const t = useText();
  const { canvas, screenRecording, isOnline } = useEditor();
  const { state } = screenRecording;
  return (
    <>
      {canvas.isLoadingMedia ? (
        <div className={styles.loading}>
          <CircularProgress size={36} />
          {t("common:processingEllipses")}
        </div>
      ) : (
        canvas.isDeserializing && (
          <div className={styles.loading}>
            <Delay delay={350}>
              <CircularProgress size={36} />
            </Delay>
          </div>
        )
      )}
      <div className={styles.frame} data-recording={state.isActive()}>
        <div
          className={styles.color}
          data-shown={canvas.showCenterPreview}
          style={{ backgroundColor: canvas.pens[canvas.selectedPen].color }}
        />
      </div>
      {!isOnline && state.isOff() && (
        <FloatingError error="You're offline. Trying to reconnect." containerStyle={PILL} />
      )}
      {canvas.errorPill && (
        <OutsideClick style={PILL_ROW} onOutsideClick={() => canvas.showNotice(undefined)}>
          <FloatingError error={canvas.errorPill} containerStyle={PILL} />
        </OutsideClick>
      )}
    </>
  );
});

/**
 * Read when the component renders, by which time the module has run, so it may stand below it.
 * Without pointerEvents "none" the pill would catch strokes meant for the page.
 */
const PILL = { top: 18, zIndex: 2, pointerEvents: "none" } as const;
/**
 * Stretches from edge to edge, so it too must let presses through.
 */
const PILL_ROW = { position: "absolute", insetInline: 0, top: 0, zIndex: 2, pointerEvents: "none" } as const;
