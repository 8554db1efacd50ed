/*
 * Shows the row of tools and, on a second press of the chosen one, a popover with its stroke
 * widths. The chosen tool, its size and the colours belong to the parent and change through
 * callbacks; kept here are whether the popover is open and the measurements that place it. The
 * touch tracker's state, together with `hidePens` and `duckPens`, decides how low the row stands
 * and whether it can be touched.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { ButtonSelect, ButtonSelectOption } from "../../design/inputs/button_select";
import { useLayer } from "../../design/overlays/layers";
import { OutsideClick } from "../../design/overlays/outside_click";
import { TouchTracker } from "../../design/kit/touch_tracker";
import { MeasuredView } from "../../design/layout/measured_view";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import type { MeasuredDimensions } from "../../design/layout/use_measure";
import { View } from "../../design/layout/view";
import { PEN_DEFINITIONS, PEN_IDS, type PenId } from "./pen_definitions";
import { PenIcon } from "./pen_icon";
import styles from "./pen_picker.module.css";
import { PenSizeSelect } from "./pen_size_select";
import { placePopover } from "./place_popover";

export interface PenPickerProps {
  pen: PenId;
  size: number | null;
  /**
   * The colour fills the tool's icon and the dots of the size popover.
   */
  pens: Record<PenId, { color: string }>;
  onPenChange: (pen: PenId) => void;
  onPenSizeChange: (size: number) => void;
  onEraseAll: () => void;
  /** Of the drawing area. */
  dimensions: { width: number; height: number };
  shouldShowHandTool: boolean;
  /**
   * When this is false on mounting or turns false later, a chosen pointer is exchanged for the
   * pen.
   */
  shouldShowPointerTool: boolean;
  onPenPickerSizeChange?: (width: number, height: number) => void;
  /** One can draw between the tools. */
  allowInteractionBehindPens?: boolean;
  /** Only the tips stand out. */
  duckPens?: boolean;
  /** They step aside as for a stroke, and nothing stands out. */
  hidePens?: boolean;
  /**
   * The tools turn grey and the chosen one is not raised, yet presses take effect as usual.
   */
  looksDisabledButPressable?: boolean;
  hasFullScreenTabletAspectRatio: boolean;
  style?: StyleProp;
}

/**
 * The transition of the state being entered applies, so the row sinks in half a second and takes a
 * whole one to come back.
 */
const rowStyles = StyleSheet.create({
  row: { small: { height: 75 }, medium: { height: 85 }, large: { height: 95 } },
  up: { transition: "transform 1s" },
  ducked: {
    transition: "transform 0.5s",
    small: { transform: "translateY(25px)" },
    medium: { transform: "translateY(50px)" },
  },
  outOfSight: {
    transition: "transform 0.5s",
    small: { transform: "translateY(60px)" },
    medium: { transform: "translateY(100px)" },
  },
  // Also on small screens, where a stroke leaves the tips of ducked pens in sight.
  hidden: { transform: "translateY(100px)" },
});

/**
 * Shifts of single tools, which add to that of the row. Usually the tools stand 20 pixels low and
 * the chosen one is raised to its full height.
 */
const toolStyles = StyleSheet.create({
  low: { transform: "translateY(20px)" },
  up: { transform: "none" },
  aboveOthers: { transform: "translateY(-10px)" },
});

/** The drawing tools at the bottom of the page. They step aside for strokes that pass over them. */
export function PenPicker({
  pen,
  size,
  pens,
  onPenChange,
  onPenSizeChange,
  onEraseAll,
  dimensions,
  shouldShowHandTool,
  shouldShowPointerTool,
  onPenPickerSizeChange,
  allowInteractionBehindPens = false,
  duckPens = false,
  hidePens = false,
  looksDisabledButPressable = false,
  hasFullScreenTabletAspectRatio,
  style,
}: PenPickerProps) {
  const [isChoosingSize, setChoosingSize] = useState(false);
  // Unknown until the first measurement; the popover is placed with zeros until then.
  const [box, setBox] = useState<MeasuredDimensions>();
  // Known only once the popover has been rendered, so its place is computed again after it is
  // measured. For the first tool of a row from 200 to 600 in an area of 800 pixels, the offset
  // goes from 10 - 400 = -390px to -240px when a width of 300 arrives.
  const [popoverWidth, setPopoverWidth] = useState(0);

  // The popover counts positions in this filtered list, not in PEN_IDS, because it has to stand
  // over the tools that are really shown.
  const tools = PEN_IDS.filter(
    (id) => (id !== "hand" || shouldShowHandTool) && (id !== "pointer" || shouldShowPointerTool),
  );

  useLayer(() => setChoosingSize(false), { isOpen: isChoosingSize });

  // An effect event sees the latest `pen` and `onPenChange` without making the effect depend on
  // them. As dependencies, they would run it again at each change of tool.
  const leavePointer = useEffectEvent(() => {
    if (pen === "pointer") onPenChange("pen");
  });
  useEffect(() => {
    if (!shouldShowPointerTool) leavePointer();
  }, [shouldShowPointerTool]);

  // A press on another tool chooses it and closes the popover, whose widths belonged to the former
  // one. A press on the chosen tool opens or closes the popover, but does nothing for the hand and
  // the pointer, which have no sizes.
  const press = (pressed: PenId) => {
    if (pressed !== pen) {
      setChoosingSize(false);
      onPenChange(pressed);
    } else if (PEN_DEFINITIONS[pen].sizes.length > 0) {
      setChoosingSize(!isChoosingSize);
    }
  };

  // Returns a handler and does not run the action itself. The erase button takes the handler as it
  // is; a chosen size is known only at the press, so there the handler is made and called at once.
  const closeAnd = (action: () => void) => () => {
    setChoosingSize(false);
    action();
  };

  return (
    <TouchTracker
      hitSlopLeft={20}
      hitSlopRight={20}
      hitSlopBottom={1000}
      dimensions={dimensions}
      style={style}
    >
      {(isTouched, isTouchTarget) => {
        // A touch that is under way but is not the row's own counts as a stroke. Touching the
        // tools themselves leaves them where they are.
        const isInTheWay = hidePens || (isTouched && !isTouchTarget);
        // While the row is in the way, this wins over `allowInteractionBehindPens`: the tools must
        // not catch a stroke that passes over them.
        const input = isInTheWay
          ? styles.untouchable
          : allowInteractionBehindPens && styles.onlyToolsTouchable;
        // The order matters: a stroke moves even ducked pens further down, on medium screens from
        // 50 to 100 pixels.
        const place = isInTheWay ? rowStyles.outOfSight : duckPens ? rowStyles.ducked : rowStyles.up;
        return (
          <OutsideClick
            disabled={!isChoosingSize}
            onOutsideClick={() => setChoosingSize(false)}
            className={joinClasses(styles.all, input)}
          >
            <MeasuredView
              onMeasure={(measured) => {
                // One measurement serves two ends: it places the popover here, and tells the
                // parent how much room the picker takes.
                setBox(measured);
                onPenPickerSizeChange?.(measured.width, measured.height);
              }}
            >
              {isChoosingSize && (
                <MeasuredView
                  className={styles.popover}
                  style={{
                    left: `calc(50% + ${placePopover({
                      areaWidth: dimensions.width,
                      pickerLeft: box?.pageX ?? 0,
                      pickerWidth: box?.width ?? 0,
                      popoverWidth,
                      position: tools.indexOf(pen),
                      toolCount: tools.length,
                    })})`,
                  }}
                  onMeasure={({ width }) => setPopoverWidth(width)}
                >
                  <PenSizeSelect
                    sizes={PEN_DEFINITIONS[pen].sizes}
                    size={size}
                    color={pens[pen].color}
                    onSizeChange={(chosen) => closeAnd(() => onPenSizeChange(chosen))()}
                    extraAction={pen === "eraser" ? "Erase Drawing" : undefined}
                    extraActionTestID=":erase-all"
                    onExtraAction={closeAnd(onEraseAll)}
                  />
                </MeasuredView>
              )}
              <View accessibilityRole="region" accessibilityLabel="Pen chooser" className={styles.edge}>
                <ButtonSelect
                  testID=":pen-select"
                  accessibilityLabel="Pen chooser"
                  className={styles.row}
                  style={[rowStyles.row, place, hidePens && rowStyles.hidden]}
                  value={pen}
                  onChange={press}
                >
                  {tools.map((id) => {
                    const { label, testID, instrument } = PEN_DEFINITIONS[id];
                    const isChosen = id === pen;
                    // Applies to the chosen tool while the pens are not ducked. Ducked pens all
                    // stand at the same height, and there a hovered tool that is not chosen rises
                    // by 10 pixels instead.
                    const raised = looksDisabledButPressable ? toolStyles.low : toolStyles.up;
                    return (
                      <ButtonSelectOption
                        key={id}
                        value={id}
                        testID={testID}
                        accessibilityLabel={label}
                        instrument={instrument}
                        className={styles.tool}
                        style={duckPens ? toolStyles.up : toolStyles.low}
                        activeStyle={duckPens ? toolStyles.up : raised}
                        hoverStyle={duckPens && !isChosen ? toolStyles.aboveOthers : toolStyles.up}
                      >
                        <PenIcon
                          type={id}
                          fill={pens[id].color}
                          selected={isChosen}
                          isDisabled={looksDisabledButPressable}
                          hasFullScreenTabletAspectRatio={hasFullScreenTabletAspectRatio}
                        />
                      </ButtonSelectOption>
                    );
                  })}
                </ButtonSelect>
              </View>
            </MeasuredView>
          </OutsideClick>
        );
      }}
    </TouchTracker>
  );
}
