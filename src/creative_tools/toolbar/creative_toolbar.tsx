import { observer } from "mobx-react-lite";
import { StyleSheet } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { isShown } from "../actions/editor_action";
import { isMenu, TOOLBAR } from "../actions/toolbar_actions";
import { useEditor } from "../editor_context";
import styles from "./creative_toolbar.module.css";
import { ToolButton, useToolSize } from "./tool_button";
import { ExpandingMenuButton } from "./expanding_menu_button";

/** What one can add to the page, in a column beside it. */
export const CreativeToolbar = observer(function CreativeToolbar() {
  const editor = useEditor();
  return (
    <View
      accessibilityRole="region"
      accessibilityLabel="Creative Tools"
      className={styles.column}
      style={editor.navigator.isOpen && looks.besideDrawer}
    >
      {TOOLBAR.map((entry) =>
        isMenu(entry) ? (
          <ExpandingMenuButton key={entry.testID} menu={entry} />
        ) : (
          isShown(entry, editor) && <ToolButton key={entry.testID} action={entry} />
        ),
      )}
    </View>
  );
});

/** Keeps the page from where the tools are: they would cover the beginnings of its lines. */
export const ToolbarRoom = observer(function ToolbarRoom() {
  const { navigator } = useEditor();
  return (
    <View className={styles.room} style={navigator.isOpen && looks.besideDrawer}>
      <View style={useToolSize()} />
    </View>
  );
});

const looks = StyleSheet.create({
  /** On phones the two leave the page little. */
  besideDrawer: { small: { zoom: 0.8 } },
});
