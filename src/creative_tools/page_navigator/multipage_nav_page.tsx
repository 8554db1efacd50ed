/*
 * Draws one row of the page drawer: a thumbnail that selects the page and its number below, which
 * for the current page is also the button of its menu. What it shows comes from the pages, the
 * navigator and the recorder in the editor store. Presses go back to the store, and the menu
 * button is also handed up to the drawer. The thumbnail is an observer of its own, so a new
 * picture doesn't redraw the row.
 */
import { observer } from "mobx-react-lite";
import type { HTMLAttributes, Ref } from "react";
import { loggingService } from "../../core/logging/logging_service";
import { joinClasses } from "../../design/core/join_classes";
import { OutsideClickTarget } from "../../design/overlays/outside_click";
import { Pressable } from "../../design/kit/pressable";
import { ImageAssets } from "../../design/pictures/image_assets";
import { addressForLog } from "../address_for_log";
import { useEditor } from "../editor_context";
import { selectPage } from "../pages/page_operations";
import { rowHeight, type DrawerSizes } from "./drawer_sizes";
import styles from "./multipage_nav_page.module.css";

export interface PageRowProps {
  pageId: string;
  /** From 0. */
  sortIndex: number;
  sizes: DrawerSizes;
  onOpenMenu: (button: HTMLElement) => void;
}

/**
 * These additions are optional, so the same row can be drawn with or without dragging.
 */
interface Props extends PageRowProps {
  ref?: Ref<HTMLDivElement>;
  /** What lets people drag it. */
  listeners?: HTMLAttributes<HTMLDivElement>;
  /** Pixels by which it has left its place. */
  offset?: number;
}

/**
 * The outer element carries `data-page`, by which the drawer finds the row, and the drawer scrolls
 * that element's direct parent. An offset of 0 sets no transform, just like a missing one.
 */
export const MultipageNavPage = observer(function MultipageNavPage({
  pageId,
  sortIndex,
  sizes,
  onOpenMenu,
  ref,
  listeners,
  offset,
}: Props) {
  const { pages, navigator, screenRecording } = useEditor();
  const isCurrent = pages.currentPageId === pageId;
  const isActive = navigator.sortingPageId === pageId;
  // While a page is being dragged, the dragged row takes the selected style from the current one,
  // so no two rows have it at once. If page 1 is current and page 3 is dragged, only page 3 is
  // marked, though page 1 keeps its `aria-current`.
  const isSelected = isCurrent && !navigator.sortingPageId;
  return (
    <div
      ref={ref}
      data-page={pageId}
      className={joinClasses(
        styles.row,
        (isSelected || isActive) && styles.selected,
        isActive && styles.active,
        isCurrent && navigator.hasFocus && styles.focused,
      )}
      style={{
        height: rowHeight(sizes),
        padding: sizes.margin,
        transform: offset ? `translateY(${offset}px)` : undefined,
      }}
      {...listeners}
    >
      <OutsideClickTarget target="MultipageNavPage" className={styles.page}>
        <Pressable
          testID=":select-page"
          accessibilityLabel={`View Page ${sortIndex + 1}`}
          aria-current={isCurrent ? "page" : undefined}
          className={styles.button}
          instrument="CreativeTools:SelectPage"
          eventProperties={{ selectedPageId: pageId, pageNumber: sortIndex + 1, isActive, isSelected }}
          onPress={() => selectPage(pages, pageId)}
          onFocus={() => navigator.setFocus(true)}
          onBlur={() => navigator.setFocus(false)}
        >
          <PagePicture pageId={pageId} />
          {(isSelected || isActive) && screenRecording.state.isActive() && <i className={styles.recording} />}
        </Pressable>
        {isCurrent ? (
          <Pressable
            testID=":page-actions"
            accessibilityLabel={`Page Options ${sortIndex + 1}`}
            aria-haspopup="menu"
            className={styles.footer}
            hitSlop={{ top: 10 }}
            instrument="CreativeTools:PagesMoreOptions"
            isDisabled={navigator.isMenuOpen}
            onPress={(event) => {
              // The drawer draws the menu only when it has both the button and the open flag, and
              // it needs this very element to place the menu.
              onOpenMenu(event.currentTarget);
              // The same flag disables this button for as long as the menu is open.
              navigator.setMenuOpen(true);
            }}
          >
            {sortIndex + 1}
            <img src={ImageAssets.Icons.three_dots_black} alt="" className={styles.dots} />
          </Pressable>
        ) : (
          <span className={joinClasses(styles.footer, styles.number)}>{sortIndex + 1}</span>
        )}
      </OutsideClickTarget>
    </div>
  );
});

/** All that changes here with each stroke. */
const PagePicture = observer(function PagePicture({ pageId }: { pageId: string }) {
  const { pages, host } = useEditor();
  // The cast admits that a page may have no thumbnail yet. Nothing is drawn then, and the row
  // keeps its height, which comes from the sizes. A picture that fails to load is logged with its
  // item and page.
  const imageUrl = pages.pageIdToThumbnailUrl[pageId] as string | undefined;
  return (
    imageUrl && (
      <img
        className={styles.picture}
        src={imageUrl}
        alt=""
        draggable={false}
        onError={() =>
          loggingService.error("Error loading composite image", {
            itemId: host.editedItem?.item_id,
            itemPageId: pageId,
            assetUrl: addressForLog(imageUrl),
            origin: "Creative tools page drawer",
          })
        }
      />
    )
  );
});
