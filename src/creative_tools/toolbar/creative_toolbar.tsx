import { observer } from "mobx-react-lite";
import { use, useState } from "react";
import { ImageButton } from "../../design/kit/image_button";
import { OutsideClick } from "../../design/kit/outside_click";
import { SizeClassContext } from "../../design/layout/size_class";
import { View } from "../../design/layout/view";
import { toolButtonStateStyles, toolButtonStyles } from "../../canvas";
import { isEnabled, isShown, runAction, type EditorAction } from "../actions/editor_action";
import { isMenu, TOOLBAR, type ActionMenu } from "../actions/toolbar_actions";
import { useEditor } from "../editor_context";
import styles from "./creative_toolbar.module.css";

/** What one can add to the page, in a column beside it. */
export const CreativeToolbar = observer(function CreativeToolbar() {
  const editor = useEditor();
  return (
    <View accessibilityRole="region" accessibilityLabel="Creative Tools" className={styles.column}>
      {TOOLBAR.map((entry) =>
        isMenu(entry) ? (
          <ExpandingMenu key={entry.testID} menu={entry} />
        ) : (
          isShown(entry, editor) && <ToolButton key={entry.testID} action={entry} />
        ),
      )}
    </View>
  );
});

const ToolButton = observer(function ToolButton({
  action,
  onPress,
}: {
  action: EditorAction;
  onPress?: () => void;
}) {
  const editor = useEditor();
  return (
    <RoundButton
      {...action}
      isDisabled={!isEnabled(action, editor)}
      onPress={() => {
        onPress?.();
        void runAction(editor, action);
      }}
    />
  );
});

function ExpandingMenu({ menu }: { menu: ActionMenu }) {
  const editor = useEditor();
  const [isOpen, setOpen] = useState(false);
  const open = (willBeOpen: boolean) => {
    setOpen(willBeOpen);
    editor.canvas.setDisabled(willBeOpen);
  };
  if (!isOpen) return <RoundButton {...menu} onPress={() => open(true)} />;
  return (
    <OutsideClick className={styles.menu} onOutsideClick={() => open(false)}>
      {menu.actions
        .filter((action) => isShown(action, editor))
        .map((action) => (
          <ToolButton key={action.testID} action={action} onPress={() => setOpen(false)} />
        ))}
    </OutsideClick>
  );
}

interface RoundButtonProps extends Pick<
  EditorAction,
  "label" | "testID" | "icon" | "disabledIcon" | "instrument"
> {
  isDisabled?: boolean;
  onPress: () => void;
}

function RoundButton({
  label,
  testID,
  icon,
  disabledIcon,
  instrument,
  isDisabled,
  onPress,
}: RoundButtonProps) {
  const isTablet = use(SizeClassContext).fullScreenTabletAspectRatio;
  return (
    <ImageButton
      testID={testID}
      accessibilityLabel={label}
      imageSrc={icon}
      imageDisabledSrc={disabledIcon}
      imageProps={{ style: toolButtonStyles.topLevelButtonIcon }}
      style={[
        toolButtonStyles.topLevelButton,
        toolButtonStyles.topLevelButtonSize,
        isTablet && toolButtonStyles.fullScreenTabletTopLevelButtonSize,
      ]}
      hoverStyle={toolButtonStateStyles.hover}
      activeStyle={toolButtonStateStyles.active}
      instrument={instrument}
      isDisabled={isDisabled}
      onPress={onPress}
    />
  );
}
