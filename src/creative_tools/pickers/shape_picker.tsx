/*
 * Offers the shapes as a grid of picture buttons in a sheet. A press turns the descriptor into a
 * shape, waits for it, adds it to the scene and switches the canvas to the hand; a failure on the
 * way is reported instead. The sheet stays open meanwhile, so several shapes can follow one
 * another.
 */
import { observer } from "mobx-react-lite";
import { use, useRef } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { SizeClassContext } from "../../design/layout/size_class";
import { SHAPES, shapeUtils, type ShapeDescriptor } from "../../canvas";
import { showFailure } from "../assets/show_failure";
import { useEditor } from "../editor_context";
import { cellSize } from "./cell_size";
import { PickerSheet, sheetHeight } from "./picker_sheet";
import styles from "./pickers.module.css";

/** Adds shapes. The last one is selected when the sheet closes. */
export const ShapePicker = observer(function ShapePicker() {
  const { canvas } = useEditor();
  const { size } = use(SizeClassContext);
  // A ref is enough, as only the closing reads it and nothing is drawn from it.
  const hasPicked = useRef(false);
  // Must start from the same height as the sheet, or the half row would not come out. Each button
  // takes 0.56 of the cell plus 0.22 of margin on both sides, together exactly one cell.
  const cell = cellSize(sheetHeight(canvas.contentDimensions!), size);

  const pick = async (row: ShapeDescriptor) => {
    hasPicked.current = true;
    const { shape } = await shapeUtils.getShapeFromShapeDescriptor(row, canvas.shapeStylePreset);
    // The scene is looked up after the wait, and without one nothing is added.
    canvas.scene?.adding.addShape(shape);
    canvas.takePen("hand");
  };
  return (
    <PickerSheet
      label="Shapes"
      onClose={() => hasPicked.current && canvas.scene?.selection.selectLastShape()}
    >
      <div className={styles.cells}>
        {SHAPES.map((row) => (
          <ToolImageButton
            key={row.id}
            testID={`:shape-${row.id}`}
            accessibilityLabel={row.label}
            imageSrc={row.src}
            imageProps={{ className: styles.picture }}
            className={styles.shape}
            style={{ width: 0.56 * cell, height: 0.56 * cell, margin: 0.22 * cell }}
            instrument="CreativeTools:PickedShape"
            eventProperties={{ shapeId: row.id }}
            onPress={() => void pick(row).catch((error) => showFailure("Shapes", error))}
          />
        ))}
      </div>
    </PickerSheet>
  );
});
