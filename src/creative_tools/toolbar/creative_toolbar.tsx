import { observer } from "mobx-react-lite";
import { View } from "../../design/layout/view";
import { isShown } from "../actions/editor_action";
import { isMenu, TOOLBAR } from "../actions/toolbar_actions";
import { useEditor } from "../editor_context";
import styles from "./creative_toolbar.module.css";
import { ToolButton } from "./tool_button";
import { ExpandingMenuButton } from "./expanding_menu_button";

/** What one can add to the page, in a column beside it. */
export const CreativeToolbar = observer(function CreativeToolbar() {
  const editor = useEditor();
  return (
    <View accessibilityRole="region" accessibilityLabel="Creative Tools" className={styles.column}>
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
