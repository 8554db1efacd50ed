/*
 * Draws a list of actions as a menu and reports the chosen or hovered one to its parent by its
 * action string. The rows hold no state: which one is current is simply which one has the focus.
 * The keyboard handler sits on the menu and finds the rows in the DOM at each key press, so it
 * needs their role and aria-disabled attributes to be right.
 */
import { useContext, useEffect, useRef, type KeyboardEvent } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { Pressable, type PressEvent } from "../../design/kit/pressable";
import { Image } from "../../design/layout/image";
import { SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { toolButtonStateStyles } from "../styles/tool_button_styles";
import { getRowHeight, isSmallSize, type DropModes } from "./menu_drop";
import type { ContextMenuItem } from "./menu_items";
import styles from "./object_context_menu.module.css";

type Handler = (action: string, event: PressEvent) => void;

interface ContextMenuOptionsProps {
  options: readonly ContextMenuItem[];
  onSelectAction: Handler;
  /** The pointer has moved over a row that can be chosen. */
  onMouseEnterFn?: Handler;
  /** Shows a few rows of many. */
  isScrollable?: boolean;
  /** A scrollable one opens below its container, or above it. */
  dropMode?: DropModes["vertical"];
  /** For those who opened it with the keyboard. */
  autoFocus?: boolean;
  accessibilityLabel?: string;
  style?: StyleProp;
}

const sizes = StyleSheet.create({
  icon: { small: { width: 13, height: 13 }, medium: { width: 20, height: 20 } },
  text: { small: { fontSize: 13 }, medium: { fontSize: 14 }, large: { fontSize: 15 } },
  arrow: { width: 14, height: 14 },
});

/** A menu on the canvas. */
export function ContextMenuOptions({
  options,
  onSelectAction,
  onMouseEnterFn,
  isScrollable,
  dropMode,
  autoFocus,
  accessibilityLabel,
  style,
}: ContextMenuOptionsProps) {
  const { size } = useContext(SizeClassContext);
  const menu = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Focuses the first row that isn't disabled, without scrolling the page to it. With no such
    // row nothing happens. New options alone don't move the focus again.
    if (autoFocus) rowsOf(menu.current!)[0]?.focus({ preventScroll: true });
  }, [autoFocus]);

  // The offset of 100% puts the menu just outside its container: set as bottom it lies above, set
  // as top below. Without a dropMode it opens below. The passed style comes later in the list and
  // can override this.
  const scrolling = isScrollable && {
    maxHeight: getScrollHeight(isSmallSize(size)),
    [dropMode === "drop_up" ? "bottom" : "top"]: "100%",
  };
  return (
    <View
      ref={menu}
      accessibilityRole="menu"
      accessibilityLabel={accessibilityLabel}
      className={joinClasses(styles.menu, isScrollable && styles.scrolling)}
      style={[scrolling, style]}
      onKeyDown={walkThroughRows}
    >
      {options.map((item) => (
        <Row
          key={`${item.action} ${item.testId}`}
          item={item}
          height={getRowHeight(size)}
          onSelectAction={onSelectAction}
          onMouseEnterFn={onMouseEnterFn}
        />
      ))}
    </View>
  );
}

interface RowProps extends Pick<ContextMenuOptionsProps, "onSelectAction" | "onMouseEnterFn"> {
  item: ContextMenuItem;
  height: number;
}

/**
 * The row shows its text, and speaks it too unless the item has a label of its own. The arrow and
 * aria-haspopup appear together for an item with a submenu.
 */
function Row({ item, height, onSelectAction, onMouseEnterFn }: RowProps) {
  return (
    <Pressable
      accessibilityRole="menuitem"
      aria-haspopup={item.hasSubMenu && "menu"}
      testID={item.testId}
      accessibilityLabel={item.accessibilityLabel ?? item.text}
      isDisabled={item.isDisabled}
      instrument={item.instrument}
      eventProperties={item.eventProperties}
      className={styles.row}
      style={{ height }}
      hoverStyle={toolButtonStateStyles.hover}
      activeStyle={toolButtonStateStyles.active}
      onPress={(event) => onSelectAction(item.action, event)}
      onHoverOver={(event) => onMouseEnterFn?.(item.action, event)}
      data-label-keep-focused=""
    >
      <Image source={item.iconSrc} resizeMode="contain" style={sizes.icon} />
      <View className={joinClasses(styles.text, item.isDanger && styles.danger)} style={sizes.text}>
        {item.text}
      </View>
      {item.hasSubMenu && (
        <Image source={ImageAssets.Icons.arrow_right_black} resizeMode="contain" style={sizes.arrow} />
      )}
    </Pressable>
  );
}

/**
 * The greatest height of a scrollable menu in pixels; a shorter list takes less.
 */
export function getScrollHeight(isSmall: boolean): number {
  return isSmall ? 120 : 250;
}

/**
 * Each gives the index to go to from the current index and the number of rows. The arrows wrap
 * around: of three rows, down from 2 gives 0, and up from 0 gives (0 - 1 + 3) % 3 = 2. Adding the
 * count keeps the remainder from going negative.
 */
const STEPS: Record<string, (index: number, count: number) => number> = {
  ArrowDown: (index, count) => (index + 1) % count,
  ArrowUp: (index, count) => (index - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

function rowsOf(menu: HTMLElement): HTMLElement[] {
  // In document order. The selector matches aria-disabled with any value, so a row that can be
  // chosen must not carry the attribute at all, not even as "false".
  return [...menu.querySelectorAll<HTMLElement>("[role=menuitem]:not([aria-disabled])")];
}

function walkThroughRows(event: KeyboardEvent<HTMLElement>): void {
  // Read anew for each key, so rows that were added or disabled meanwhile are counted correctly.
  const rows = rowsOf(event.currentTarget);
  const index = rows.indexOf(document.activeElement as HTMLElement);
  // Another key has no step, and an empty menu gives NaN or -1; each of these finds no row.
  const next = rows[STEPS[event.key]?.(index, rows.length)];
  // Leaves before the event is stopped, so keys that the menu doesn't use keep their normal effect
  // and reach the handlers around it.
  if (!next) return;
  event.preventDefault();
  // The arrow keys also move objects and change pages.
  event.stopPropagation();
  next.focus();
}
