/*
 * Reads and writes the link kept on a canvas object, and asks the service about web addresses.
 * Page links are set at once, while a web address is written only after its look-up has been
 * answered. Each change raises a counter kept per object, and the look-up compares it before and
 * after waiting, so a newer choice wins. Code that assigns kivoraLink directly bypasses that
 * counter.
 */
import { getAsUser } from "../../core/api/request_as_user";
import { ImageAssets } from "../../design/pictures/image_assets";
import {
  DELETED_PAGE,
  isRefused,
  LINK_STATUS,
  LINK_TYPE,
  RELATIVE_LINK_TYPE,
  type KivoraLink,
  type LinkDetails,
  type LinkType,
  type RelativeLinkType,
} from "./kivora_link";

interface LinkableObject {
  kivoraLink?: KivoraLink | null;
  canvas?: object;
}

type LinkLookup = (address: string) => Promise<LinkDetails>;

/**
 * Widths of a card for a web address by size class; other classes get the fallback in
 * calculateLinkDetailWidth.
 */
const LINK_CARD_WIDTHS: Record<string, number> = { xsmall: 140, small: 160, medium: 200 };

/** Counts the changes of each object's link, so that a slow look-up can't undo a later choice. */
const linkChanges = new WeakMap<LinkableObject, number>();

/**
 * Returns the new count, which a caller can keep to find out later whether anything else has
 * changed the link. The first change of an object gives 1.
 */
function noteLinkChange(object: LinkableObject): number {
  const change = (linkChanges.get(object) ?? 0) + 1;
  linkChanges.set(object, change);
  return change;
}

function setLinkForObject(
  object: LinkableObject,
  type: LinkType,
  destination: string,
  externalLinkDetails: KivoraLink["externalLinkDetails"],
): void {
  // Counting here covers each setter that ends in this function, so they all outdate a look-up
  // that is still running.
  noteLinkChange(object);
  object.kivoraLink = { type, destination, externalLinkDetails };
}

function setRelativeLink(object: LinkableObject, relativeType: RelativeLinkType): void {
  // Checked at run time as well as by the type; an unknown direction leaves the present link
  // alone.
  if (!Object.values(RELATIVE_LINK_TYPE).includes(relativeType)) return;
  setLinkForObject(object, LINK_TYPE.RELATIVE_PAGE, relativeType, {});
}

function setAbsoluteLink(object: LinkableObject, linkRefId: string): void {
  // An empty id changes nothing: the old link stays, and a running look-up still counts.
  if (linkRefId) setLinkForObject(object, LINK_TYPE.ABSOLUTE_PAGE, linkRefId, {});
}

/** Links the object unless the service objects; the details say which. */
async function setExternalLink(
  object: LinkableObject,
  address: string,
  lookup?: LinkLookup,
): Promise<LinkDetails> {
  // Counted before the wait, so a second look-up outdates the first even if the first is answered
  // last.
  const change = noteLinkChange(object);
  // An object that isn't on a canvas yet may be linked too; only one that has left its canvas
  // meanwhile is skipped.
  const wasOnCanvas = Boolean(object.canvas);
  const details = await getURLLinkDetails(address, lookup, false);

  // If this look-up was change 5 and the link is removed while it runs, the count is 6 and the
  // answer is dropped.
  const isStillWanted = linkChanges.get(object) === change && (!wasOnCanvas || Boolean(object.canvas));
  if (isStillWanted) {
    // The service couldn't vouch for the address, yet it is linked, without a title.
    if (details.url_status === LINK_STATUS.BAD_URL) {
      setLinkForObject(object, LINK_TYPE.EXTERNAL, address, { url: details.url });
    } else if (!isRefused(details)) {
      setLinkForObject(object, LINK_TYPE.EXTERNAL, address, { title: details.title, url: details.url });
    }
  }
  // Returned even when the answer was dropped, so details with "ok_url" don't prove that the
  // object was linked.
  return details;
}

function removeLinkFromObject(object: LinkableObject): void {
  // Needed although there may be no link yet: it stops a running look-up from adding one
  // afterwards.
  noteLinkChange(object);
  object.kivoraLink = null;
}

function getLinkTypeForObject(object: LinkableObject | null | undefined): LinkType | undefined {
  return object?.kivoraLink?.type;
}

function isObjectLinked(object: LinkableObject | null | undefined): boolean {
  const type = getLinkTypeForObject(object);
  // The type is compared with the known ones, because a link saved with an object may hold
  // something else.
  return type !== undefined && Object.values(LINK_TYPE).includes(type);
}

function destinationOf(object: LinkableObject | null | undefined, type: LinkType): string | undefined {
  // A matching type means that the object and its link exist, hence the assertions.
  return getLinkTypeForObject(object) === type ? object!.kivoraLink!.destination : undefined;
}

function getLinkURL(object?: LinkableObject | null): string | undefined {
  return destinationOf(object, LINK_TYPE.EXTERNAL);
}

function getAbsolutePage(object?: LinkableObject | null): string | undefined {
  return destinationOf(object, LINK_TYPE.ABSOLUTE_PAGE);
}

function getRelativePage(object?: LinkableObject | null): string | undefined {
  return destinationOf(object, LINK_TYPE.RELATIVE_PAGE);
}

/**
 * Gives -1 and the title of a deleted page when there is no neighbour or the direction is unknown,
 * so check the index before using it.
 */
function getRelativePageIndexAndTitle(
  relativeType: string,
  currentIndex: number,
  pageCount: number,
): { linkedPageIndex: number; title: string } {
  // With three pages, index 1 leads to 2, since 2 < 3; from index 2 the test is 3 < 3 and fails.
  if (relativeType === RELATIVE_LINK_TYPE.NEXT_PAGE && currentIndex + 1 < pageCount) {
    return { linkedPageIndex: currentIndex + 1, title: "Next Page" };
  }
  if (relativeType === RELATIVE_LINK_TYPE.PREV_PAGE && currentIndex > 0) {
    return { linkedPageIndex: currentIndex - 1, title: "Previous Page" };
  }
  return { linkedPageIndex: -1, title: DELETED_PAGE };
}

/**
 * Asks the service whether an address may be linked, and for its title and picture. A failing `lookup` gives
 * "network_error"; without one a failed request rejects.
 */
async function getURLLinkDetails(
  address: string,
  lookup?: LinkLookup,
  withScreenshot = false,
): Promise<LinkDetails> {
  let reply: LinkDetails;
  try {
    // A lookup passed in gets only the address; withScreenshot affects just the request made here.
    reply = await (lookup ?? ((url) => requestLinkDetails(url, withScreenshot)))(address);
  } catch (error) {
    if (!lookup) throw error;
    reply = { url_status: LINK_STATUS.NETWORK_ERROR, url: address };
  }
  // The address asked about replaces the url of the reply. Picture data is put into a data URL:
  // "aGk=" of type "image/png" becomes "data:image/png;base64,aGk=".
  const details: LinkDetails = {
    ...reply,
    url: address,
    encoded_image: reply.encoded_image
      ? `data:${reply.image_filetype};base64,${reply.encoded_image}`
      : ImageAssets.Graphics.no_image,
  };
  // Only an accepted address is named after its host; with other statuses the title may stay
  // missing.
  if (details.url_status === LINK_STATUS.OK_URL && !details.title) details.title = hostTitle(address);
  return details;
}

function requestLinkDetails(url: string, withScreenshot: boolean): Promise<LinkDetails> {
  const params = { url, screenshot: withScreenshot, send_data: withScreenshot };
  return getAsUser("/api/util/link_details", params);
}

function hostTitle(address: string): string | undefined {
  const [host] = address.replace("https://", "").replace("www.", "").replace("http://", "").split("/");
  return host ? host[0].toUpperCase() + host.slice(1) : undefined;
}

function calculateLinkDetailWidth(
  sizeClass: string,
  details: Pick<LinkDetails, "title"> | null | undefined,
  isPageLink: boolean,
): number {
  // "Next Page" has 9 characters and gets 135, "Deleted Page" has 12 and gets 165. A missing title
  // counts as length 0.
  if (isPageLink) return (details?.title?.length ?? 0) >= 10 ? 165 : 135;
  return LINK_CARD_WIDTHS[sizeClass] ?? 230;
}

/** The one way in which all of Kivora reads and writes the links of canvas objects. */
export const canvasLinkUtils = {
  LINK_TYPE,
  RELATIVE_LINK_TYPE,
  LINK_STATUS,
  isRefused,
  setRelativeLink,
  setAbsoluteLink,
  setExternalLink,
  removeLinkFromObject,
  isObjectLinked,
  getLinkURL,
  getLinkTypeForObject,
  getAbsolutePage,
  getRelativePage,
  getRelativePageIndexAndTitle,
  getURLLinkDetails,
  setLinkForObject,
  calculateLinkDetailWidth,
};
