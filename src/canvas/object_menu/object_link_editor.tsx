/*
 * Places the link editor as a panel at the anchor of the object's menu and keeps its top inside
 * the canvas area. What is typed is carried out through the shared actions object, and the panel
 * closes by setting the scene's menu mode to collapsed.
 */
import { useContext } from "react";
import { OutsideClick } from "../../design/overlays/outside_click";
import { SizeClassContext } from "../../design/layout/size_class";
import { LinkEditor } from "../link_editors/link_editor";
import type { Area } from "../scene/object_geometry";
import { ContextMenuMode } from "../scene/context_menu_mode";
import { DropMode, getPanelCenter, isSmallSize, type DropModes } from "./menu_drop";
import type { MenuAnchor } from "./menu_placement";
import styles from "./object_context_menu.module.css";
import type { ObjectMenuActions } from "./object_menu_actions";
import { useReturnOfFocus } from "./use_return_of_focus";

interface Props {
  actions: ObjectMenuActions;
  anchor: MenuAnchor;
  drop: DropModes;
  area: Area;
}

/**
 * Subtracted from the bottom of the area to find the lowest top. In an area from 0 to 600 an
 * anchor at 550 gives 470; in an area shorter than the panel, the area's own top wins.
 */
const PANEL_HEIGHT = 130;

/** Edits where the object leads, in the place of its menu. */
export function ObjectLinkEditor({ actions, anchor, drop, area }: Props) {
  const { size } = useContext(SizeClassContext);
  const { scene } = actions;
  useReturnOfFocus(scene);

  const close = () => scene.selection.changeObjectContextMenuMode(ContextMenuMode.COLLAPSED);
  // Used for the centre alone; the inline style sets no width.
  const width = isSmallSize(size) ? 238 : 310;
  // In an area from 0 to 600 an anchor at 400 lies past the middle, so the editor gets UP even if
  // the menu itself dropped down.
  const isLow = drop.vertical === DropMode.UP || anchor.y > area.y + area.height / 2;
  return (
    <OutsideClick
      // A label that is still empty would go when its editing ends.
      data-label-keep-focused=""
      className={styles.panel}
      style={{
        left: getPanelCenter(anchor.x, drop, width, scene.canvas.width),
        top: Math.max(Math.min(anchor.y, area.y + area.height - PANEL_HEIGHT), area.y),
      }}
      onOutsideClick={close}
      onKeyDown={(event) => {
        if (event.key !== "Escape") return;
        // One press closes this panel and isn't also taken by a key handler further up the tree.
        event.stopPropagation();
        close();
      }}
    >
      <LinkEditor actions={actions} dropMode={isLow ? DropMode.UP : DropMode.DOWN} />
    </OutsideClick>
  );
}
