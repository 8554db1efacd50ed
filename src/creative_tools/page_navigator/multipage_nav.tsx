/*
 * Builds the drawer of page thumbnails and keeps its scrolling and keyboard focus in step with the
 * pages store. Whether the drawer and its menu are open is kept in the navigator, while the
 * pressed menu button is kept here, because the menu is placed by it. Opening the drawer brings
 * the current page into view; a later change of the pages or of the current one scrolls to its row
 * and moves the focus. Rows are found by their `data-page` attribute.
 */
import { observer } from "mobx-react-lite";
import { use, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { SizeClassContext } from "../../design/layout/size_class";
import { useEditor } from "../editor_context";
import { AddPageButton } from "./add_page_button";
import { drawerWidth, rowHeight, thumbnailSizes } from "./drawer_sizes";
import styles from "./multipage_nav.module.css";
import { PageContextMenu } from "./page_context_menu";
import { PageDrawerToggle } from "./page_drawer_toggle";
import { PageList } from "./page_list";

/** The pages of the post as a drawer beside the one on screen. */
export const MultipageNav = observer(function MultipageNav() {
  const { pages, navigator } = useEditor();
  const { size } = use(SizeClassContext);
  const drawer = useRef<HTMLElement>(null);
  const toggle = useRef<HTMLDivElement>(null);
  const [menuButton, setMenuButton] = useState<HTMLElement | null>(null);
  const sizes = thumbnailSizes(size);
  // On small this is 60 + 2 * 5 + 2 = 72px. A closed drawer gets a margin of -72px, so it takes up
  // no width although its list stays mounted.
  const width = drawerWidth(sizes);
  const { isOpen } = navigator;
  const { pageIdList, currentPageId } = pages;

  // An effect event reads the current page at the moment of the call without being a dependency.
  // Otherwise each change of page would run this as well as the effect below.
  const showCurrentPage = useEffectEvent(() => {
    const row = drawer.current!.querySelector<HTMLElement>(`[data-page="${currentPageId}"]`);
    if (row) scrollToMiddle(row);
  });
  // A layout effect, so the list has been scrolled before the browser paints the opened drawer.
  useLayoutEffect(() => {
    if (isOpen) showCurrentPage();
  }, [isOpen]);

  // Who changes pages with the keyboard goes on from there.
  const place = `${pageIdList.join()} ${currentPageId}`;
  // Starts with the present value, so mounting moves no focus. Opening or closing also reruns the
  // effect, and the comparison ends it there.
  const lastPlace = useRef(place);
  useEffect(() => {
    if (lastPlace.current === place) return;
    lastPlace.current = place;
    const thumbnail = drawer.current!.querySelector<HTMLElement>(
      `[data-page="${currentPageId}"] [role=button]`,
    );
    thumbnail?.scrollIntoView({ block: "nearest", behavior: "smooth" });
    // With the drawer closed, or no row for the page, the focus goes to the toggle. The line above
    // has already asked for a smooth scroll, which a jump by the focus would spoil.
    (isOpen && thumbnail ? thumbnail : toggle.current!).focus({ preventScroll: true });
  }, [place, currentPageId, isOpen]);

  return (
    <nav aria-label="Pages" className={styles.drawer} style={{ width, marginInlineEnd: isOpen ? 0 : -width }}>
      <PageDrawerToggle
        buttonRef={toggle}
        buttonText={`${pageIdList.indexOf(currentPageId!) + 1}/${pageIdList.length}`}
        isMultipageNavOpen={isOpen}
        toggleViewMultipageNav={navigator.toggle}
        style={{ top: rowHeight(sizes) / 2 }}
      />
      <section ref={drawer} className={joinClasses(styles.content, !isOpen && styles.closed)}>
        <PageList sizes={sizes} onOpenMenu={setMenuButton} />
        <AddPageButton />
        {navigator.isMenuOpen && menuButton && (
          <PageContextMenu button={menuButton} drawer={drawer.current!} margin={sizes.margin} />
        )}
      </section>
    </nav>
  );
});

/** Only the list moves: the browser's own way would also move the page, beside which the drawer still waits. */
function scrollToMiddle({ parentElement, offsetTop, offsetHeight }: HTMLElement): void {
  const list = parentElement!;
  const top = offsetTop - list.offsetTop;
  const isInView = top >= list.scrollTop && top + offsetHeight <= list.scrollTop + list.clientHeight;
  // Take a list 400 high and a row 100 high that starts at 600: this gives 600 - 150 = 450, and
  // the row stands 150 from the top. Near the ends of the list the browser clamps the value.
  if (!isInView) list.scrollTop = top - (list.clientHeight - offsetHeight) / 2;
}
