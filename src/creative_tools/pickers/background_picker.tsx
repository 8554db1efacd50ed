/*
 * Draws the sheet from which the user picks the background of the current page. It makes one
 * button per entry of BACKGROUND_OPTIONS: plain colors are painted by the button's own style,
 * while gradients and patterns show an icon. Both sorts share their size and press handling, and a
 * press hands the option's value and kind to the canvas scene.
 */
import { observer } from "mobx-react-lite";
import { use } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { Pressable } from "../../design/kit/pressable";
import { SizeClassContext } from "../../design/layout/size_class";
import type { TestID } from "../../design/layout/test_id";
import { useEditor } from "../editor_context";
import { showFailure } from "../assets/show_failure";
import { BACKGROUND_OPTIONS, type BackgroundOption } from "./backgrounds";
import { cellSize } from "./cell_size";
import { PickerSheet, sheetHeight } from "./picker_sheet";
import styles from "./pickers.module.css";

/** Each choice shows at once, behind the sheet. */
export const BackgroundPicker = observer(function BackgroundPicker() {
  const { canvas } = useEditor();
  const { size } = use(SizeClassContext);
  // The cell follows from the sheet's height, which in turn needs the content dimensions: they
  // must be known before this renders.
  const cell = cellSize(sheetHeight(canvas.contentDimensions!), size);

  const buttonProps = (option: BackgroundOption) => {
    const { label, kind, value } = option;
    // A color is named by its value, such as #3BB5FF. The value of a gradient is a list of stops,
    // which would make no readable test ID, so the label serves there.
    const name = kind === "color" ? value : label;
    return {
      testID: `:object-background-button-${kind}-${name}` as TestID,
      accessibilityLabel: label,
      className: styles.background,
      instrument: "CreativeTools:pickedBackground",
      eventProperties: kind === "color" ? { color: value, label } : { label },
      // Without a scene the optional chain skips the catch as well, and the press does nothing.
      onPress: () =>
        void canvas.scene?.editing
          .changeBackground(value, kind)
          .catch((error) => showFailure("Background", error)),
    };
  };
  // The margins on both sides fill up the cell: 0.18 + 0.64 + 0.18 = 1, so a cell of 100 holds a
  // button of 64 with 18 around it.
  const place = { width: 0.64 * cell, height: 0.64 * cell, margin: 0.18 * cell };
  return (
    <PickerSheet label="Background">
      <div className={styles.cells}>
        {BACKGROUND_OPTIONS.map((option) =>
          option.kind === "color" ? (
            <Pressable
              key={option.label}
              {...buttonProps(option)}
              style={{ ...place, backgroundColor: option.value }}
            />
          ) : (
            <ToolImageButton
              key={option.label}
              {...buttonProps(option)}
              style={place}
              imageSrc={option.icon}
              imageProps={{ resizeMode: "cover", className: styles.picture }}
            />
          ),
        )}
      </div>
    </PickerSheet>
  );
});
