import { observer } from "mobx-react-lite";
import { runInAction } from "mobx";
import { ActivityIndicator } from "../../design/kit/activity_indicator";
import { MeasuredView } from "../../design/layout/measured_view";
import { Colors } from "../../design/theme/colors";
import { DrawingCanvas } from "../drawing/drawing_canvas";
import { useEditor } from "../editor_context";
import styles from "./drawing_tool_screen.module.css";

/** The pages of a post, one of them on screen. */
export const DrawingToolScreen = observer(function DrawingToolScreen() {
  const editor = useEditor();
  const { canvas, pages } = editor;
  const isReady = pages.drawingState && canvas.contentDimensions && editor.areFontsReady;
  return (
    <div className={styles.screen}>
      <div className={styles.row}>
        <MeasuredView
          className={styles.content}
          onMeasure={(dimensions) => runInAction(() => (canvas.contentDimensions = dimensions))}
        >
          {isReady && <DrawingCanvas />}
        </MeasuredView>
      </div>
      {!isReady && (
        <div className={styles.busy}>
          <ActivityIndicator size="large" color={Colors.primary} />
        </div>
      )}
    </div>
  );
});
