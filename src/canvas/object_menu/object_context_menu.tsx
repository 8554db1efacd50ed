import { observer } from "mobx-react-lite";
import { useContext, useState, type Ref } from "react";
import type { PressEvent } from "../../design/kit/pressable";
import { SizeClassContext } from "../../design/layout/size_class";
import type { Area } from "../scene/object_geometry";
import { ContextMenuMode } from "../scene/context_menu_mode";
import type { CurrentLook } from "./context_menu_style_options";
import { MenuButton } from "./menu_button";
import { getDropModes, getRowHeight } from "./menu_drop";
import type { MenuAnchor } from "./menu_placement";
import { ObjectLinkEditor } from "./object_link_editor";
import { refocusTextboxInput, type ObjectMenuActions } from "./object_menu_actions";
import type { ObjectMenus } from "./object_menus";
import { ObjectVoiceRecorder } from "./object_voice_recorder";
import { OpenMenus } from "./open_menus";
import { useReturnOfFocus } from "./use_return_of_focus";

interface ObjectContextMenuProps {
  anchor: MenuAnchor;
  /** The part of the canvas that no control covers. */
  area: Area;
  menus: ObjectMenus;
  actions: ObjectMenuActions;
  look: CurrentLook;
  hasReachedVideoMax?: boolean;
  menuButtonRef?: Ref<HTMLElement>;
  /** The canvas decides when Tab reaches the button. */
  manuallyManagesButtonFocus?: boolean;
}

/** The round button beside the selected object, and what opens in its place. */
export const ObjectContextMenu = observer(function ObjectContextMenu({
  menuButtonRef,
  manuallyManagesButtonFocus,
  ...props
}: ObjectContextMenuProps) {
  const { anchor, area, menus, actions } = props;
  const { scene, object } = actions;
  const { size } = useContext(SizeClassContext);
  // Who came with the keyboard goes on with it: in the menu, and on the button once the menu is closed.
  const [usesKeys, setUsesKeys] = useState(false);
  const noteUse = (event: PressEvent) => setUsesKeys(event.type === "keydown");
  useReturnOfFocus(scene);

  const drop = getDropModes(anchor, menus.main_menu.length * getRowHeight(size), area, size);
  switch (scene.selection.objectContextMenuMode) {
    case ContextMenuMode.COLLAPSED:
      return (
        <MenuButton
          ref={menuButtonRef}
          anchor={anchor}
          focusable={!manuallyManagesButtonFocus}
          autoFocus={usesKeys}
          onPress={(event) => {
            noteUse(event);
            scene.selection.changeObjectContextMenuMode(ContextMenuMode.OPEN);
            refocusTextboxInput(object, event);
          }}
        />
      );
    case ContextMenuMode.AUDIO_OPEN:
      return <ObjectVoiceRecorder actions={actions} anchor={anchor} drop={drop} area={area} />;
    case ContextMenuMode.LINK_INSERT:
      return <ObjectLinkEditor actions={actions} anchor={anchor} drop={drop} area={area} />;
    default:
      return <OpenMenus {...props} drop={drop} usesKeys={usesKeys} onUse={noteUse} />;
  }
});
