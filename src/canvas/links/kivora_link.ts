export const LINK_TYPE = {
  EXTERNAL: "external",
  RELATIVE_PAGE: "relative_page",
  ABSOLUTE_PAGE: "absolute_page",
} as const;

export const RELATIVE_LINK_TYPE = {
  NEXT_PAGE: "next_page",
  PREV_PAGE: "prev_page",
} as const;

/** What the service says of a web address. */
export const LINK_STATUS = {
  NETWORK_ERROR: "network_error",
  BAD_URL: "bad_url",
  BAD_WORDS_URL: "bad_words_url",
  OK_URL: "ok_url",
  LINKS_DISABLED_OVERRIDE: "links_disabled",
} as const;

/** Nothing is linked then. */
export function isRefused({ url_status }: LinkDetails): boolean {
  const { BAD_WORDS_URL, NETWORK_ERROR, LINKS_DISABLED_OVERRIDE } = LINK_STATUS;
  return [BAD_WORDS_URL, NETWORK_ERROR, LINKS_DISABLED_OVERRIDE].some((status) => status === url_status);
}

export type LinkType = (typeof LINK_TYPE)[keyof typeof LINK_TYPE];
export type RelativeLinkType = (typeof RELATIVE_LINK_TYPE)[keyof typeof RELATIVE_LINK_TYPE];

/** The title of a link to a page that is gone. */
export const DELETED_PAGE = "Deleted Page";

/** Where an object of a page leads. It is saved with the object. */
export interface KivoraLink {
  type: LinkType;
  /** A web address, a direction, or the link id of a page. */
  destination: string;
  externalLinkDetails: { title?: string; url?: string };
}

export interface LinkDetails {
  url_status: string;
  url: string;
  title?: string;
  /** A data URL, or the picture that stands for none. */
  encoded_image?: string;
  image_filetype?: string;
  [field: string]: unknown;
}
