/*
 * Turns the link payload of a hot spot into a target, words it for the reader and follows it.
 * resolveLink comes first; describeLink and followLink work on its result alone, without the
 * payload or the pages.
 */
import { canvasLinkUtils, webHref } from "../../canvas";
import { openURLInNewWindow } from "../../core/utils/open_url";
import type { HotspotAction, ItemPageRecord } from "../../core/records/item";

type LinkPayload = Extract<HotspotAction, { action: "link" }>["payload"];

const { LINK_TYPE, getRelativePageIndexAndTitle } = canvasLinkUtils;

/**
 * Serves as a mark as well as a title: describeLink compares with it to leave out "Follow Link
 * to".
 */
const DELETED_PAGE = "Deleted Page";

/** Where a link on a page leads: to an address, or to another page of the post. */
export interface PageLink {
  title?: string;
  /** Outside. */
  url?: string;
  /** -1 for a page that is gone. */
  pageIndex?: number;
}

export function resolveLink(
  { type, destination, externalLinkDetails }: LinkPayload,
  pages: readonly Pick<ItemPageRecord, "link_ref_id">[],
  pageIndex: number,
  pageCount: number,
): PageLink {
  if (type === LINK_TYPE.EXTERNAL) return { title: externalLinkDetails?.title, url: destination };
  if (type === LINK_TYPE.RELATIVE_PAGE) {
    const { linkedPageIndex, title } = getRelativePageIndexAndTitle(destination, pageIndex, pageCount);
    return { title, pageIndex: linkedPageIndex };
  }
  // Searched by reference and not by position, so the link still finds its page after the pages
  // change order.
  const linked = pages.findIndex(({ link_ref_id }) => link_ref_id === destination);
  return { title: linked < 0 ? DELETED_PAGE : `Page ${linked + 1}`, pageIndex: linked };
}

export function describeLink({ title }: PageLink): string {
  if (title === DELETED_PAGE) return title;
  return title ? `Follow Link to ${title}` : "Follow Link";
}

export function followLink({ url, pageIndex }: PageLink, goToIndex: (index: number) => void): void {
  // The address is tested first, and even an empty one counts as leading outside.
  if (url !== undefined) openURLInNewWindow(webHref(url) ?? "");
  else if (pageIndex !== undefined) goToIndex(pageIndex);
}
