import { Children, type ReactNode } from "react";
import { lazyOr } from "../../core/utils/load_on_demand";
import { useIsWidescreen } from "../theme/use_is_widescreen";
import { Drawer } from "./drawer";
import styles from "./menu.module.css";
import { MenuSurface } from "./menu_item";

/** A point of a box: of the anchor, to which the popup comes, or of the popup, that comes there. */
export interface PopoverOrigin {
  vertical: "top" | "center" | "bottom";
  horizontal: "left" | "center" | "right";
}

export interface MenuProps {
  open: boolean;
  /** The menu asks to be closed; its entries don't close it by themselves. */
  onClose?: () => void;
  /** What the menu belongs to, most often the button that opens it. */
  anchorEl?: Element | null;
  anchorOrigin?: PopoverOrigin;
  transformOrigin?: PopoverOrigin;
  /** Phones show menus as a sheet from below unless told otherwise. */
  disableBottomDrawer?: boolean;
  hideBottomDrawerItemDividers?: boolean;
  id?: string;
  className?: string;
  testId?: string;
  "aria-label"?: string;
  children: ReactNode;
}

// Few first screens open one. Should the script be out of reach, the sheet does as well.
const MenuPopup = lazyOr(() => import("./menu_popup"), BottomMenu);

export function Menu({ open, disableBottomDrawer, ...props }: MenuProps) {
  const isWidescreen = useIsWidescreen();
  if (!open) return null;
  if (!isWidescreen && !disableBottomDrawer) return <BottomMenu {...props} />;
  return <MenuPopup {...props} />;
}

function BottomMenu({ onClose, hideBottomDrawerItemDividers, children, ...props }: Omit<MenuProps, "open">) {
  return (
    <Drawer
      open
      anchor="bottom"
      id={props.id}
      aria-label={props["aria-label"]}
      testId={props.testId}
      onClose={onClose}
      paperClassName={styles.sheet}
    >
      {Children.map(children, (child, position) => (
        <MenuSurface value={{ isSheet: true, autoFocus: position === 0 }}>
          {child}
          {child && !hideBottomDrawerItemDividers && <hr className={styles.line} />}
        </MenuSurface>
      ))}
    </Drawer>
  );
}
