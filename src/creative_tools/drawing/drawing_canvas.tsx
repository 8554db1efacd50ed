import { observer } from "mobx-react-lite";
import { useCallback, useState } from "react";
import { KivoraSceneCanvas, type SceneCanvas } from "../../canvas";
import { useEditor } from "../editor_context";
import styles from "./drawing_canvas.module.css";
import { fixedInputs, penInputs } from "./scene_inputs";

/** The page that one works on, with its tools around it. */
export const DrawingCanvas = observer(function DrawingCanvas() {
  const editor = useEditor();
  const { canvas, pages } = editor;
  const [inputs] = useState(() => fixedInputs(editor));
  const keepScene = useCallback((scene: SceneCanvas | null) => canvas.setScene(scene), [canvas]);
  const page = canvas.pageDimensions!;
  return (
    <div className={styles.area}>
      <KivoraSceneCanvas
        {...inputs}
        {...penInputs(canvas)}
        ref={keepScene}
        fabricData={pages.drawingState!.currentFabricData()}
        dimensions={page}
        isCanvasDisabled={canvas.isDisabled}
        labelStylePreset={canvas.labelStylePreset}
        shapeStylePreset={canvas.shapeStylePreset}
        style={{ width: page.width, height: page.height }}
      />
    </div>
  );
});
