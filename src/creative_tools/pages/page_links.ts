/*
 * Handles links between the pages of a post in both directions: one function lists the pages to
 * choose from, the other turns a stored link back into a page id and a title. Both need a drawing
 * state to exist already.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import { canvasLinkUtils, type KivoraLink, type LinkedPage, type PagesForLinking } from "../../canvas";
import type { EditorStore } from "../editor_store";

const { LINK_TYPE, RELATIVE_LINK_TYPE } = canvasLinkUtils;

/** Where an object of the page on screen can lead within the post. */
export function getPagesForLinking({ pages }: EditorStore): PagesForLinking {
  const { pageIdList, currentPageId, currentPageIndex } = pages.drawingState!;
  // Pages are numbered before the current one is filtered out, so on page 2 of 3 the choices are
  // Page 1 and Page 3.
  return {
    relativePages: [
      ...(currentPageIndex > 0 ? [RELATIVE_LINK_TYPE.PREV_PAGE] : []),
      ...(currentPageIndex < pageIdList.length - 1 ? [RELATIVE_LINK_TYPE.NEXT_PAGE] : []),
    ],
    absolutePages: pageIdList
      .map((action, index) => ({
        action,
        testId: ":link-add-to-specific-page-btn" as const,
        text: `Page ${index + 1}`,
        accessibilityLabel: `Link to Page ${index + 1}`,
        iconSrc: ImageAssets.Icons.add_page_black,
        pageNumber: index + 1,
      }))
      .filter(({ action }) => action !== currentPageId),
  };
}

export function getPageDetails(
  { pages }: EditorStore,
  type: KivoraLink["type"],
  destination: string,
): LinkedPage {
  const state = pages.drawingState!;
  const { pageIdList, currentPageIndex } = state;
  if (type === LINK_TYPE.RELATIVE_PAGE) {
    const { linkedPageIndex, title } = canvasLinkUtils.getRelativePageIndexAndTitle(
      destination,
      currentPageIndex,
      pageIdList.length,
    );
    // An index outside the list gives a null id, while the title is kept.
    return { pageId: (pageIdList[linkedPageIndex] as string | undefined) ?? null, title };
  }
  // Any other type is looked up by link ref id, not page id. An unknown one ends at index -1.
  const pageId = state.getPageIdFromLinkRefId(destination);
  const index = pageIdList.indexOf(pageId ?? "");
  return index < 0
    ? { pageId: null, title: "Deleted Page" }
    : { pageId: pageId!, title: `Page ${index + 1}` };
}
