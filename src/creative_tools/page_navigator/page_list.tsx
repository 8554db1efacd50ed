/*
 * Lists the pages of the post, as plain rows for a single page and as draggable rows for more. The
 * plain rows also stand in while the drag code loads, so the list isn't blank meanwhile.
 */
import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { useEditor } from "../editor_context";
import type { DrawerSizes } from "./drawer_sizes";
import { MultipageNavPage } from "./multipage_nav_page";
import styles from "./page_list.module.css";

export interface PageListProps {
  sizes: DrawerSizes;
  onOpenMenu: (button: HTMLElement) => void;
}

/** What moves pages is large, and most posts have only one. */
const SortablePages = lazyComponent(() => import("./sortable_pages"));

export const PageList = observer(function PageList(props: PageListProps) {
  const { pageIdList } = useEditor().pages;
  // Keyed by page id, so a row keeps its state when its index changes.
  const pages = pageIdList.map((pageId, index) => (
    <MultipageNavPage key={pageId} pageId={pageId} sortIndex={index} {...props} />
  ));
  return (
    <div className={styles.list}>
      {pageIdList.length > 1 ? (
        <Suspense fallback={pages}>
          <SortablePages {...props} />
        </Suspense>
      ) : (
        pages
      )}
    </div>
  );
});
