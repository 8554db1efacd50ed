/*
 * Shows a menu beside its anchor with Base UI's `Menu`. It is mounted only while the menu is open,
 * so the root is told `open` for good, and the ways out end in `onClose`: the parent closes the
 * menu by no longer rendering it. The entries come as children and find in `MenuSurface` how to
 * become items that the arrow keys reach.
 */
import { Menu } from "@base-ui/react/menu";
import { useContext, useRef, type KeyboardEvent, type ReactElement } from "react";
import "../overlays/kept_focus";
import { useLayer } from "../overlays/layers";
import { OverlayContainer } from "../overlays/modal";
import { pressBoundary } from "../overlays/press_boundary";
import type { MenuProps } from "./menu";
import styles from "./menu.module.css";
import { MenuSurface } from "./menu_item";
import { joinClasses } from "./join_classes";
import { placementOf } from "./placement";
import paper from "./popover.module.css";

/**
 * Stands outside the component so that the context value stays the same object, and a new render
 * of the popup doesn't by itself render each entry again. With `closeOnClick` off, a press on an
 * entry leaves the menu open until its handler closes it.
 */
const surface = {
  asEntry: (button: ReactElement, disabled?: boolean) => (
    <Menu.Item render={button} nativeButton closeOnClick={false} disabled={disabled} />
  ),
};

export default function MenuPopup({
  onClose,
  anchorEl,
  anchorOrigin,
  transformOrigin,
  className,
  testId,
  children,
  ...props
}: Omit<MenuProps, "open">) {
  // Only a mouse or pointer event whose point lies over the anchor waits for the click; others,
  // such as Escape, close at once.
  const close = (event: Event) => {
    // A menu that is gone before the click lets it through to its button, which would open it again.
    if (event instanceof MouseEvent && anchorEl && isInside(event, anchorEl))
      window.addEventListener("click", () => onClose?.(), { capture: true, once: true });
    else onClose?.();
  };
  useLayer(() => onClose?.());
  const popup = useRef<HTMLDivElement>(null);
  // Focus can go back to an HTML element only by this check. With another anchor, such as an SVG
  // element, the popup still stands beside it, but `finalFocus` gets `true` and Base UI chooses.
  const anchor = anchorEl instanceof HTMLElement ? anchorEl : undefined;

  /** Whoever opens it with the keyboard goes on with the first entry. */
  const focusFirst = () => {
    if (anchor?.matches(":focus-visible"))
      popup.current?.querySelector<HTMLElement>("[role=menuitem]")?.focus({ preventScroll: true });
  };

  /** It would stay open behind whoever goes on. */
  const leaveByTab = (event: KeyboardEvent) => {
    if (event.key !== "Tab") return;
    // Otherwise the browser would move the focus on by itself while the menu closes.
    event.preventDefault();
    onClose?.();
  };

  return (
    <div style={{ display: "contents" }} {...pressBoundary}>
      <Menu.Root
        open
        onOpenChange={(open, { event }) => !open && close(event)}
        onOpenChangeComplete={focusFirst}
      >
        <Menu.Portal container={useContext(OverlayContainer)} data-overlay="">
          <Menu.Positioner
            anchor={anchorEl}
            {...placementOf(anchorOrigin, transformOrigin)}
            sideOffset={4}
            // Where it is too long for the room above and below, it stands beside, and shows all.
            collisionAvoidance={{ fallbackAxisSide: "end" }}
            className={paper.positioner}
          >
            <Menu.Popup
              id={props.id}
              aria-label={props["aria-label"]}
              data-testid={testId}
              ref={popup}
              finalFocus={() => anchor ?? true}
              onKeyDown={leaveByTab}
              className={joinClasses(paper.popup, styles.popup, className)}
            >
              <MenuSurface value={surface}>{children}</MenuSurface>
            </Menu.Popup>
          </Menu.Positioner>
        </Menu.Portal>
      </Menu.Root>
    </div>
  );
}

/**
 * Both sides are measured from the window's corner, so scrolling doesn't matter. The edges count:
 * with `left` 10 and `right` 50, a press at 50 is inside.
 */
function isInside({ clientX, clientY }: MouseEvent, element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
}
