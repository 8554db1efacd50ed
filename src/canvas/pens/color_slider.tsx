import { useState, type KeyboardEvent, type PointerEvent } from "react";
import { TouchView, type Gesture } from "../../design/kit/touch_view";
import type { StyleProp } from "../../design/layout/style_sheet";
import type { MeasuredDimensions } from "../../design/layout/use_measure";
import { Colors } from "../../design/theme/colors";
import { COLOR_GRADIENT, choiceAt, choiceOf, type ColorChoice } from "./color_scale";
import styles from "./color_slider.module.css";

interface ColorSliderProps {
  /** In hex, rgb or rgba form. */
  color?: string;
  /** A colour is being tried. */
  onPreviewColor: (color: string) => void;
  onSelectColor: (event: PointerEvent | KeyboardEvent, color: string, name: string) => void;
  /** The gesture was broken off, or a step by key has been tried. */
  onCancel: () => void;
  style?: StyleProp;
}

/** Free above and below the bar, so that the indicator has room at its ends. */
const MARGIN = 20;
const KEY_STEPS = 40;
const STEPS: Record<string, number> = { ArrowUp: -1, ArrowRight: -1, ArrowDown: 1, ArrowLeft: 1 };

/** A bar of all colours beside the page: drag along it to try them, let go to choose one. */
export function ColorSlider({
  color = Colors.black,
  onPreviewColor,
  onSelectColor,
  onCancel,
  style,
}: ColorSliderProps) {
  const [box, setBox] = useState<MeasuredDimensions>();
  const [choice, setChoice] = useState<ColorChoice>();
  const barHeight = Math.round(box?.height ?? 0) - 2 * MARGIN;

  // A colour that was chosen here is already where it was chosen: others may look just like it.
  const [shown, setShown] = useState({ color: "", barHeight: 0 });
  if (barHeight > 0 && (shown.color !== color || shown.barHeight !== barHeight)) {
    setShown({ color, barHeight });
    if (choice?.color !== color || shown.barHeight !== barHeight) setChoice(choiceOf(color, barHeight));
  }

  const preview = (y: number): ColorChoice => {
    const next = choiceAt(y, barHeight);
    setChoice(next);
    onPreviewColor(next.color);
    return next;
  };

  const previewUnder = ({ moveY }: Gesture) => preview(moveY - box!.pageY - MARGIN);

  const handleKey = (event: KeyboardEvent) => {
    if (!(event.key in STEPS) || !choice) return;
    // The same keys move objects of the page.
    event.preventDefault();
    event.stopPropagation();
    event.nativeEvent.stopImmediatePropagation();
    if (event.type === "keyup") {
      onSelectColor(event, choice.color, choice.name);
      return;
    }
    preview(choice.y + (STEPS[event.key] * barHeight) / KEY_STEPS);
    onCancel();
  };

  return (
    <TouchView
      style={style}
      accessibilityRole="group"
      accessibilityLabel="Color Selector"
      data-label-keep-focused
      onMeasure={setBox}
      onTouchStart={(_, gesture) => previewUnder(gesture)}
      onTouchMove={(_, gesture) => previewUnder(gesture)}
      onTouchEnd={(event, gesture) => {
        const chosen = previewUnder(gesture);
        onSelectColor(event, chosen.color, chosen.name);
      }}
      onTouchCancel={onCancel}
    >
      <div className={styles.bar} style={{ background: COLOR_GRADIENT }} />
      {choice && (
        <div
          className={styles.indicator}
          style={{ top: choice.y, backgroundColor: choice.color }}
          // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a range input can't stand upright everywhere
          role="slider"
          tabIndex={0}
          aria-label="Color Selector"
          aria-orientation="vertical"
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={100 - Math.floor((choice.y / barHeight) * 100)}
          aria-valuetext={choice.name}
          aria-live="assertive"
          onKeyDown={handleKey}
          onKeyUp={handleKey}
        />
      )}
    </TouchView>
  );
}
