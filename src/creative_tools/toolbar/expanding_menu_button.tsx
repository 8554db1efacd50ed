/*
 * Shows a toolbar button that unfolds into a row of actions and disables the canvas on opening.
 * Button and row replace each other, so only one of them exists at a time. A press outside, focus
 * moving elsewhere, Escape or the layer that it registers while open folds the row again. How it
 * was opened and closed is kept in refs, from which the effect decides where the keyboard focus
 * goes next.
 */
import { observer } from "mobx-react-lite";
import { use, useEffect, useRef, useState } from "react";
import { Image } from "../../design/layout/image";
import { useLayer } from "../../design/overlays/layers";
import { OutsideClick } from "../../design/overlays/outside_click";
import { Pressable, type PressEvent } from "../../design/kit/pressable";
import { isSizeOrLarger, SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { Colors } from "../../design/theme/colors";
import { toolButtonStateStyles } from "../../canvas";
import { isEnabled, isShown, runAction, type EditorAction } from "../actions/editor_action";
import type { ActionMenu } from "../actions/toolbar_actions";
import { useEditor } from "../editor_context";
import styles from "./creative_toolbar.module.css";
import { RoundButton, useToolSize } from "./tool_button";

/** Unfolds to the side, over the page, which rests meanwhile. */
export const ExpandingMenuButton = observer(function ExpandingMenuButton({ menu }: { menu: ActionMenu }) {
  const editor = useEditor();
  const size = useToolSize();
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLDivElement>(null);
  const row = useRef<HTMLDivElement>(null);
  // True after opening with a finger. A mouse or a key leaves it false, and then the first option
  // gets the focus.
  const isTouched = useRef(false);
  // Set by Escape alone, so that closing in other ways does not pull the focus back to the button.
  const wasClosedByKey = useRef(false);

  const show = (willBeOpen: boolean) => {
    setOpen(willBeOpen);
    editor.canvas.setDisabled(willBeOpen);
  };
  const open = (event: PressEvent) => {
    isTouched.current = event.type === "touchend";
    show(true);
  };
  useLayer(() => show(false), { isOpen });
  // Runs after the redraw, when the element to be focused is in place: the row after opening, the
  // button after closing. On the first run the menu is closed and the key flag is false, so the
  // page loads without losing its focus to this button.
  useEffect(() => {
    // Fingers need no focus, and would see its ring.
    if (isOpen && !isTouched.current) row.current!.querySelector<HTMLElement>("[tabindex='0']")?.focus();
    if (!isOpen && wasClosedByKey.current) button.current!.focus();
    // Cleared on each run, or a later closing by mouse would still count as one by key.
    wasClosedByKey.current = false;
  }, [isOpen]);

  if (!isOpen) return <RoundButton {...menu} ref={button} hasMenu onPress={open} />;
  return (
    <View style={[looks.place, size]}>
      <OutsideClick
        ref={row}
        accessibilityRole="group"
        accessibilityLabel={menu.label}
        className={styles.menu}
        onOutsideClick={() => show(false)}
        onBlur={({ relatedTarget, currentTarget }) => {
          // Moving from one option to the next stays inside the row and keeps it open. With no
          // relatedTarget the focus went to no other element, as when the window loses it, and
          // that is no reason to fold.
          if (relatedTarget && !currentTarget.contains(relatedTarget)) show(false);
        }}
        onKeyDown={(event) => {
          if (event.key !== "Escape") return;
          // Keeps the key from handlers further out, which might close something else as well.
          event.stopPropagation();
          wasClosedByKey.current = true;
          show(false);
        }}
      >
        {menu.actions
          .filter((action) => isShown(action, editor))
          .map((action) => (
            <ExpandingMenuOption key={action.testID} action={action} onPress={() => setOpen(false)} />
          ))}
      </OutsideClick>
    </View>
  );
});

/**
 * One action in the unfolded row. From medium screens on it has its label beside the picture; on
 * smaller ones the label is there only for assistive technology.
 */
const ExpandingMenuOption = observer(function ExpandingMenuOption({
  action,
  onPress,
}: {
  action: EditorAction;
  onPress: () => void;
}) {
  const editor = useEditor();
  const { size, fullScreenTabletAspectRatio: isTablet } = use(SizeClassContext);
  // Also decides the picture: a disabled action shows its disabledIcon if it has one, and its
  // usual icon otherwise.
  const isDisabled = !isEnabled(action, editor);
  const { hover } = toolButtonStateStyles;
  return (
    <Pressable
      testID={action.testID}
      accessibilityLabel={action.label}
      instrument={action.instrument}
      isDisabled={isDisabled}
      className={styles.option}
      style={looks.option}
      onPress={() => {
        onPress();
        void runAction(editor, action);
      }}
    >
      {(state) => (
        <>
          <View
            className={styles.circle}
            style={[
              looks.circle,
              isTablet && looks.tabletCircle,
              ["hover", "active"].includes(state) && hover,
            ]}
          >
            <Image
              source={(isDisabled && action.disabledIcon) || action.icon}
              resizeMode="contain"
              style={looks.icon}
            />
          </View>
          {isSizeOrLarger(size, "medium") && (
            <span className={styles.label} style={isDisabled ? { color: Colors.textDisabled } : undefined}>
              {action.label}
            </span>
          )}
        </>
      )}
    </Pressable>
  );
});

/**
 * Gives equal width and height for each size class: squares(36, 30, 35) is 36 by 36 on small
 * screens and 30 by 30 on medium ones.
 */
const squares = (small: number, medium: number, large: number) => ({
  small: { width: small, height: small },
  medium: { width: medium, height: medium },
  large: { width: large, height: large },
});

const looks = StyleSheet.create({
  place: { marginBlock: 15 },
  option: { small: { width: 48 }, medium: { width: 70 }, large: { width: 75 } },
  circle: squares(36, 30, 35),
  tabletCircle: { medium: { width: 30, height: 30 } },
  icon: squares(20, 15, 20),
});
