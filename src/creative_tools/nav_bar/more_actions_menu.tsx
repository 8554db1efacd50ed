/*
 * Gathers in one menu the actions that the nav bar drops when it is narrow. Each render builds the
 * rows anew from the editor store, takes out those that the editor hides and draws the rest in the
 * order of the list. The button that was pressed is the menu's anchor and also the sign that it is
 * open. The rows act on the same store, canvas and finishing function as the buttons of the wide
 * bar.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Draft } from "../../design/icons/draft";
import { Expand } from "../../design/icons/expand";
import { MoreVertical } from "../../design/icons/more_vertical";
import { Show } from "../../design/icons/show";
import { Zoom } from "../../design/icons/zoom";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import { Pressable } from "../../design/kit/pressable";
import { Colors } from "../../design/theme/colors";
import { useEditor } from "../editor_context";
import { finishPost } from "../finish/finish_post";
import type { NavBarButton } from "../host";
import { CommentCountIcon } from "./comments_toggle_button";

interface NavBarMenuAction {
  /**
   * Serves as the row's key and is looked up in the hidden buttons, so no two rows may share one.
   */
  name: NavBarButton;
  label: string;
  icon: ReactNode;
  isDisabled?: boolean;
  onClick: () => void;
}

interface Props {
  isDarkNavBar: boolean;
  isDisabled: boolean;
}

/** The buttons for which a narrow bar has no room. */
export const MoreActionsMenu = observer(function MoreActionsMenu({ isDarkNavBar, isDisabled }: Props) {
  const editor = useEditor();
  // Null means closed. With one value for both, the menu can't be open without an element to hang
  // from.
  const [button, setButton] = useState<Element | null>(null);
  const isRecording = editor.screenRecording.state.isActive();

  // Label and icon tell what a press will do, not how things stand: while all tools are shown the
  // row reads "Hide Tools".
  const tools: NavBarMenuAction = {
    name: "showHideTools",
    ...(editor.showAllTools
      ? { label: "Hide Tools", icon: <Expand size={20} /> }
      : { label: "Show Tools", icon: <Show size={20} /> }),
    onClick: editor.toggleTools,
  };
  const actions: NavBarMenuAction[] = [
    {
      name: "zoom",
      label: "Zoom",
      icon: <Zoom size={20} />,
      isDisabled: editor.hasPageRecording,
      onClick: editor.canvas.toggleMap,
    },
    tools,
    {
      name: "comments",
      label: "Comments",
      icon: <CommentCountIcon count={editor.comments?.length} />,
      onClick: editor.toggleShowComments,
    },
  ];
  // The row is left out during a recording, not just disabled, as the bar gives up its own save
  // buttons then too.
  if (!isRecording) {
    actions.push({
      name: "saveDraft",
      label: "Save Draft",
      icon: <Draft size={20} color={Colors.draft} />,
      isDisabled: editor.pages.isLoadingPage || editor.finishing.isBusy,
      onClick: () => void finishPost(editor, "onSaveDraft"),
    });
  }

  return (
    <>
      <Pressable
        testID=":more-actions-menu"
        accessibilityLabel="More Actions Menu"
        aria-haspopup="menu"
        aria-expanded={button !== null}
        style={[
          navBarButtonStyles.default,
          { color: isDisabled ? Colors.textDisabled : isDarkNavBar ? Colors.white : Colors.black },
        ]}
        isDisabled={isDisabled}
        onPress={(event) => setButton(event.currentTarget)}
      >
        <MoreVertical size={28} />
      </Pressable>
      <Menu
        open={button !== null}
        anchorEl={button}
        anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
        transformOrigin={{ vertical: "top", horizontal: "left" }}
        disableBottomDrawer
        aria-label="More Actions Menu"
        onClose={() => setButton(null)}
      >
        {actions
          .filter(({ name }) => !editor.hiddenButtons.includes(name))
          .map(({ name, label, icon, isDisabled: isRowDisabled, onClick }) => (
            <MenuItem
              key={name}
              disabled={isRowDisabled}
              onClick={() => {
                // The menu closes before the action runs, so whatever the action opens doesn't
                // meet an open menu.
                setButton(null);
                onClick();
              }}
            >
              {icon}
              {label}
            </MenuItem>
          ))}
      </Menu>
    </>
  );
});
