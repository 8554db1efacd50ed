/*
 * Draws the round tool buttons. ToolButton asks an action for its tag, look and enabled state,
 * spreads the action into RoundButton, and sends a press back through runAction with the same
 * action. RoundButton reads nothing from the editor: it works from its props and the size class
 * alone, so it can also serve callers that have no action to run.
 */
import { observer } from "mobx-react-lite";
import { use, type Ref } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import type { PressableProps } from "../../design/kit/pressable";
import { SizeClassContext } from "../../design/layout/size_class";
import type { StyleProp } from "../../design/layout/style_sheet";
import { toolButtonStateStyles, toolButtonStyles } from "../../canvas";
import { isEnabled, runAction, type ButtonLook, type EditorAction } from "../actions/editor_action";
import { useEditor } from "../editor_context";
import styles from "./creative_toolbar.module.css";

export const ToolButton = observer(function ToolButton({ action }: { action: EditorAction }) {
  const editor = useEditor();
  // This call, like look and isEnabled below, happens during the render inside observer. A change
  // of observable state that they read therefore draws the button again.
  const tag = action.tag?.(editor);
  return (
    <div className={styles.place}>
      <RoundButton
        {...action}
        look={action.look?.(editor)}
        isDisabled={!isEnabled(action, editor)}
        onPress={() => void runAction(editor, action)}
      />
      {tag && <span className={styles.tag}>{tag}</span>}
    </div>
  );
});

/** The room that a round button takes. */
export function useToolSize(): StyleProp {
  // Off a full-screen tablet the second entry of the list is false, and just the basic size
  // remains.
  const isTablet = use(SizeClassContext).fullScreenTabletAspectRatio;
  return [
    toolButtonStyles.topLevelButtonSize,
    isTablet && toolButtonStyles.fullScreenTabletTopLevelButtonSize,
  ];
}

interface RoundButtonProps extends Pick<
  EditorAction,
  "label" | "testID" | "icon" | "disabledIcon" | "instrument"
> {
  /**
   * What a look leaves out falls back to the plain button: its icon to the action's own, its hover
   * style to the common ones. A hoverStyle that is given serves for the pressed state too.
   */
  look?: ButtonLook;
  isDisabled?: boolean;
  /**
   * Announces to assistive technology, through aria-haspopup, that a press opens a menu.
   */
  hasMenu?: boolean;
  ref?: Ref<HTMLDivElement>;
  onPress: PressableProps["onPress"];
}

export function RoundButton({
  label,
  testID,
  icon,
  disabledIcon,
  instrument,
  look,
  isDisabled,
  hasMenu,
  ref,
  onPress,
}: RoundButtonProps) {
  const isTablet = use(SizeClassContext).fullScreenTabletAspectRatio;
  const size = useToolSize();
  return (
    <ToolImageButton
      ref={ref}
      testID={testID}
      accessibilityLabel={label}
      aria-haspopup={hasMenu && "menu"}
      imageSrc={look?.icon ?? icon}
      imageHoverSrc={look?.hoverIcon}
      imageDisabledSrc={disabledIcon}
      imageProps={{
        className: look?.iconClassName,
        style: [
          toolButtonStyles.topLevelButtonIcon,
          isTablet && toolButtonStyles.fullScreenTabletTopLevelButtonIcon,
        ],
      }}
      style={[toolButtonStyles.topLevelButton, size, look?.style]}
      hoverStyle={look?.hoverStyle ?? toolButtonStateStyles.hover}
      activeStyle={look?.hoverStyle ?? toolButtonStateStyles.active}
      disabledStyle={toolButtonStyles.topLevelButtonDisabled}
      instrument={instrument}
      isDisabled={isDisabled}
      onPress={onPress}
    />
  );
}
