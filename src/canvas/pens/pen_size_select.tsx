/*
 * Offers the stroke widths of a tool as dots in its colour, with a further button beside them if a
 * text for it is given. It keeps no state: the size comes from the parent, and a choice goes
 * straight back through `onSizeChange`.
 */
import { joinClasses } from "../../design/core/join_classes";
import { ButtonSelect, ButtonSelectOption } from "../../design/inputs/button_select";
import { Pressable } from "../../design/kit/pressable";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import type { TestID } from "../../design/layout/test_id";
import { View, type ViewProps } from "../../design/layout/view";
import { ColorUtils } from "../../design/theme/color_utils";
import styles from "./pen_picker.module.css";

/**
 * Matched with `sizes` by position, not by pixels: "tiny" is 1 for the pencil and 6 for the pen.
 * The names also form the test ids, so a tool can have five sizes at most.
 */
const SIZE_NAMES = ["tiny", "small", "medium", "large", "huge"] as const;

const buttonStyles = StyleSheet.create({
  button: {
    small: { width: 48, height: 48 },
    medium: { width: 60, height: 60 },
    large: { width: 70, height: 70 },
  },
});

interface PenSizeSelectProps {
  sizes: number[];
  /**
   * Null marks no option, since it is turned into 0, which no tool has among its sizes.
   */
  size: number | null;
  onSizeChange: (size: number) => void;
  color: string;
  /** The text of a further button. */
  extraAction?: string;
  onExtraAction?: () => void;
  extraActionTestID?: TestID;
  style?: StyleProp;
  pointerEvents?: ViewProps["pointerEvents"];
}

export function PenSizeSelect({
  sizes,
  size,
  onSizeChange,
  color,
  extraAction,
  onExtraAction,
  extraActionTestID = ":extra-pen-action",
  style,
  pointerEvents,
}: PenSizeSelectProps) {
  // Relies on `sizes` being in ascending order.
  const largest = sizes[sizes.length - 1];
  const isPale = ColorUtils.getLightness(color) > 0.9;
  const dotClass = joinClasses(styles.dot, isPale && styles.paleDot);
  return (
    <View className={styles.sizes} style={style} pointerEvents={pointerEvents}>
      <ButtonSelect
        testID=":pen-size-select"
        accessibilityLabel="Pen size"
        value={size ?? 0}
        onChange={(chosen) => onSizeChange(chosen)}
      >
        {sizes.map((value, index) => (
          <ButtonSelectOption
            key={value}
            value={value}
            testID={`:${SIZE_NAMES[index]}-pen`}
            accessibilityLabel={`${SIZE_NAMES[index]} pen`}
            className={styles.size}
            style={buttonStyles.button}
          >
            <span className={dotClass} style={{ width: dotWidth(value, largest), backgroundColor: color }} />
          </ButtonSelectOption>
        ))}
      </ButtonSelect>
      {extraAction && (
        <Pressable
          testID={extraActionTestID}
          className={styles.extraAction}
          onPress={() => onExtraAction?.()}
        >
          {extraAction}
        </Pressable>
      )}
    </View>
  );
}

/** Thin strokes are shown as they are, others in proportion to the largest. */
function dotWidth(size: number, largest: number): string {
  // The pencil's widths from 1 to 5 become dots of 2 to 6 pixels. This comes first so that its
  // largest, 5, does not fill the button.
  if (size < 6) return `${size + 1}px`;
  // Of a largest size of 65, 6 gives 9.2%, 20 gives 30.8% and 40 gives 61.5%; 65 itself takes the
  // full width less 10 pixels.
  return size < largest ? `${(100 * size) / largest}%` : "calc(100% - 10px)";
}
