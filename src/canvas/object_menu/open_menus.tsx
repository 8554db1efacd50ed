/*
 * Shows the main menu of an object and, when the mode of the scene's selection names one, the
 * submenu of a row. That mode is the shared state that decides what is open: pressing or pointing
 * at a row changes it, and the next render follows. A row is measured before its action runs,
 * since that measurement places the submenu. Choices go to ObjectMenuActions, while onUse is told
 * of presses and pointer moves. Escape goes back one step, and a press outside folds everything.
 */
import { useContext, useEffect, useRef, useState, type KeyboardEvent, type ReactNode } from "react";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { useLayer } from "../../design/overlays/layers";
import { OutsideClick } from "../../design/overlays/outside_click";
import type { PressEvent } from "../../design/kit/pressable";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import type { Style } from "../../design/layout/style_sheet";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import type { Area } from "../scene/object_geometry";
import { ContextMenuMode } from "../scene/context_menu_mode";
import { BUTTON_SIZES } from "../styles/tool_button_styles";
import { ContextMenuOptions } from "./context_menu_options";
import { ContextMenuStyleOptions, type CurrentLook } from "./context_menu_style_options";
import { ContextMenuToolTypeOptions } from "./context_menu_tool_type_options";
import {
  DropMode,
  getRowHeight,
  getSubmenuWidth,
  isSmallSize,
  MAIN_MENU_WIDTH,
  type DropModes,
} from "./menu_drop";
import type { MenuAnchor } from "./menu_placement";
import styles from "./object_context_menu.module.css";
import { SUBMENU_MODES, type ObjectMenuActions, type SubmenuMode } from "./object_menu_actions";
import type { ObjectMenus } from "./object_menus";
import { useCanvasFonts } from "./use_canvas_fonts";

interface Props {
  anchor: MenuAnchor;
  area: Area;
  drop: DropModes;
  menus: ObjectMenus;
  actions: ObjectMenuActions;
  look: CurrentLook;
  hasReachedVideoMax?: boolean;
  usesKeys: boolean;
  /** Hears of each press and of each row that the pointer reaches. */
  onUse: (event: PressEvent) => void;
}

const { OPEN, COLLAPSED, STYLE_OPEN, TOOL_OPEN, ORDER_OPEN, LOCK_OPEN } = ContextMenuMode;

/** The main menu of an object with the menu of one of its rows beside it. On phones that one takes its place. */
export function OpenMenus({ anchor, area, drop, menus, actions, look, usesKeys, onUse, ...props }: Props) {
  // It stays where it has opened: another font makes a label larger, and the rows would slip away under the finger.
  const [place, setPlace] = useState({ anchor, area, drop });
  // Setting state while rendering makes React start over at once, so the old place is never
  // painted. The area is compared by identity: a new area object moves the menu, while a new
  // anchor alone does not.
  if (place.area !== area) setPlace({ anchor, area, drop });
  const { size } = useContext(SizeClassContext);
  const { scene, object } = actions;
  const mode = scene.selection.objectContextMenuMode;
  // Fonts are asked for only once the style menu is open and has a column of them.
  const hasFonts = mode === STYLE_OPEN && menus.style_menu?.fontsLeftColumn !== undefined;
  // The hook has to stand to the left of the &&. The other way round it would be skipped while
  // hasFonts is false, and React needs the same hooks in each render.
  const isFontLoading = !useCanvasFonts(hasFonts) && hasFonts;
  const layer = useRef<HTMLDivElement>(null);
  // Stays at the corner of the layer until a row has been pressed or reached by the pointer.
  const [submenuPlace, setSubmenuPlace] = useState({ top: 0, left: 0 });

  const isSmall = isSmallSize(size);
  // Also limits the height of the main menu. With rows of 40 in an area of 300, ten rows need 400,
  // so the menu is cut to (7 - 0.5) * 40 = 260 and scrolls.
  const rowHeight = getRowHeight(size);
  const submenuWidth = getSubmenuWidth(size);

  // onUse is told first, because the action may fold the menu.
  const choose = (action: string, event: PressEvent) => {
    onUse(event);
    actions._onObjectAction(action, event);
  };
  // All four are created as elements, but only the one for the current mode is mounted. The keys
  // also serve as the list of modes that count as a submenu.
  const submenus: Record<SubmenuMode, ReactNode> = {
    [STYLE_OPEN]: menus.style_menu && (
      <ContextMenuStyleOptions
        {...look}
        options={menus.style_menu}
        isFontLoading={isFontLoading}
        onSelectAction={choose}
      />
    ),
    [TOOL_OPEN]: (
      <ContextMenuToolTypeOptions
        availableToolTypes={menus.tools_menu ?? []}
        currentSelectedToolTypes={(object as KivoraShortcut).toolTypes ?? []}
        hasReachedVideoMax={props.hasReachedVideoMax}
        isScrollable={isSmall}
        onSelectAction={(toolType) => actions._onObjectAction(toolType)}
      />
    ),
    [ORDER_OPEN]: <ContextMenuOptions options={menus.order_menu} onSelectAction={choose} />,
    [LOCK_OPEN]: <ContextMenuOptions options={menus.lock_menu} onSelectAction={choose} />,
  };
  const isSubmenuOpen = mode in submenus;

  // From a submenu this leads back to the main menu, and from there to collapsed.
  const foldOne = () => scene.selection.changeObjectContextMenuMode(isSubmenuOpen ? OPEN : COLLAPSED);
  useLayer(foldOne);

  // Uses the drop kept in place, not the latest one, as the menu on the screen still follows the
  // former. With the canvas at 50, a row from 300 to 500 and a submenu of 180, the left edge is
  // 500 + 2 - 50 = 452 when opening right and 300 - 180 - 2 - 50 = 68 when opening left.
  const placeSubmenu = ({ currentTarget }: PressEvent) => {
    // Both rectangles are measured in the window; subtracting the layer's corner turns the row's
    // place into one within the layer.
    const canvas = layer.current!.getBoundingClientRect();
    const row = currentTarget.getBoundingClientRect();
    const opensLeft = place.drop.horizontal === DropMode.LEFT;
    const besideMenu = opensLeft ? row.left - submenuWidth - GAP : row.right + GAP;
    const inPlaceOfMenu = opensLeft ? row.right - submenuWidth : row.left;
    setSubmenuPlace({
      top: row.top - canvas.top,
      left: (isSmall ? inPlaceOfMenu : besideMenu) - canvas.left,
    });
  };

  return (
    <OutsideClick
      ref={layer}
      pointerEvents="box-none"
      className={styles.layer}
      onOutsideClick={(event) => {
        // Skips the step back to the main menu that Escape takes.
        onUse(event as never);
        scene.selection.changeObjectContextMenuMode(COLLAPSED);
      }}
      onKeyDown={keepArrowKeys}
    >
      <Hotkeys keyName="esc" onKeyDown={foldOne} />
      {!(isSmall && isSubmenuOpen) && (
        <ContextMenuOptions
          accessibilityLabel="Options"
          options={menus.main_menu}
          autoFocus={usesKeys}
          style={[
            { minWidth: MAIN_MENU_WIDTH },
            besideAnchor(place.anchor, place.drop, getBestVariantForSize(BUTTON_SIZES.OBJECT, size)!),
            menus.main_menu.length * rowHeight > area.height && {
              // Half a row shows that there are more.
              maxHeight: (Math.floor(area.height / rowHeight) - 0.5) * rowHeight,
              overflowY: "auto",
            },
          ]}
          onSelectAction={(action, event) => {
            // Must come before the choice: on a small screen an open submenu takes the main menu
            // away, and the row with it.
            placeSubmenu(event);
            choose(action, event);
          }}
          onMouseEnterFn={(action, event) => {
            onUse(event);
            placeSubmenu(event);
            // A row without a submenu sets the mode back to OPEN, which folds the submenu of the
            // row the pointer came from.
            scene.selection.changeObjectContextMenuMode(SUBMENU_MODES[action] ?? OPEN);
          }}
        />
      )}
      {isSubmenuOpen && (
        <Submenu
          key={isFontLoading ? "loading" : mode}
          place={submenuPlace}
          width={submenuWidth}
          area={area}
          autoFocus={usesKeys}
        >
          {submenus[mode as SubmenuMode]}
        </Submenu>
      )}
    </OutsideClick>
  );
}

/**
 * Declared below the component that uses it, which works because it is read only when a row is
 * pressed or reached, after the module has loaded.
 */
const GAP = 2;

/**
 * UP and LEFT fix the bottom or right edge, so the menu grows away from the anchor whatever its
 * size. With x at 500 and a distance of 30, the menu begins at 530 on the right or ends at 470 on
 * the left.
 */
function besideAnchor({ x, y }: MenuAnchor, drop: DropModes, buttonSize: number): Style {
  const { vertical, horizontal, distance } = drop;
  const vertically = {
    [DropMode.DOWN]: { top: y - buttonSize / 2 },
    [DropMode.UP]: { bottom: `calc(100% - ${y}px)` },
    [DropMode.CENTER]: { top: "50%" },
  }[vertical];
  const horizontally = {
    [DropMode.RIGHT]: { left: x + distance },
    [DropMode.LEFT]: { right: `calc(100% - ${x - distance}px)` },
    [DropMode.CENTER]: { left: "50%" },
  }[horizontal];
  // Only a centred axis is pulled back by half the menu's own size; the other keeps its edge where
  // it was set.
  const isMiddle = (mode: string) => (mode === DropMode.CENTER ? "-50%" : "0");
  return { ...vertically, ...horizontally, translate: `${isMiddle(horizontal)} ${isMiddle(vertical)}` };
}

interface SubmenuProps {
  place: { top: number; left: number };
  width: number;
  area: Area;
  autoFocus: boolean;
  children: ReactNode;
}

/** Begins at the height of its row, or as much higher as it needs to end within the canvas. */
function Submenu({ place, width, area, autoFocus, children }: SubmenuProps) {
  const submenu = useRef<HTMLDivElement>(null);
  // Remembers what had the focus before the submenu took it. The ??= below keeps the first element
  // if the effect runs again.
  const row = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!autoFocus) return;
    row.current ??= document.activeElement as HTMLElement;
    // Does nothing while there is nothing to focus, for instance if the content is still loading.
    // The new key after loading mounts a new Submenu, and the effect tries again.
    submenu.current!.querySelector<HTMLElement>("[tabindex='0'], input")?.focus();
    return () => {
      // The browser falls back to the body when the focused element is removed. Only then does the
      // row get the focus back; if something else has taken it, it stays there.
      if (document.activeElement === document.body) row.current!.focus();
    };
  }, [autoFocus]);
  // The empty box above the content can shrink. With a height of 600, a row at 450 and content of
  // 250, 100 are lacking, so the box gives way to 350 and the submenu ends at the bottom edge.
  // This relies on the stylesheet laying the two out in a column.
  return (
    <div
      ref={submenu}
      className={styles.submenu}
      style={{ left: place.left, width, height: area.y + area.height }}
    >
      <div style={{ flex: `0 1 ${place.top}px` }} />
      {children}
    </div>
  );
}

/** They also move objects and change pages. */
function keepArrowKeys(event: KeyboardEvent): void {
  // Other keys, Escape among them, go on to their handlers. The default action isn't prevented, so
  // the arrows can still scroll a list or move within a field.
  if (event.key.startsWith("Arrow")) event.stopPropagation();
}
