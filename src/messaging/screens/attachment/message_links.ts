import { observable } from "mobx";
import { canvasLinkUtils, type LinkDetails } from "../../../canvas";
import { getAsUser } from "../../../core/api/request_as_user";
import { findLinks } from "../../../design/text/find_links";

export interface MessageLink {
  /** As it was written. */
  text: string;
  href: string;
}

/** Web addresses in a message, each once. */
export function findMessageLinks(content: string): MessageLink[] {
  const links = new Map<string, MessageLink>();
  for (const { text, href } of findLinks(content)) {
    const key = withoutScheme(text);
    if (href && !href.startsWith("mailto:") && !links.has(key)) links.set(key, { text, href });
  }
  return [...links.values()];
}

/** "https://kivora.org" and "kivora.org" are looked up once. */
const withoutScheme = (text: string) => text.replace(/^\w+:\/\//, "");

/** There is nothing to translate in it. */
export function isOnlyLink(content: string): boolean {
  const [link, ...more] = findMessageLinks(content);
  return link !== undefined && !more.length && link.text === content.trim();
}

/** More would bury the message. */
export const MOST_PREVIEWS = 2;

/** What the service says of the pages behind them, asked once while the page lives. */
class MessageLinks {
  readonly #details = observable.map<string, LinkDetails | undefined>(undefined, { deep: false });

  find(text: string, withPreview: boolean): LinkDetails | undefined {
    return this.#details.get(keyOf(text, withPreview));
  }

  async loadLink({ text, href }: MessageLink, withPreview: boolean): Promise<void> {
    const key = keyOf(text, withPreview);
    if (this.#details.has(key)) return;
    this.#details.set(key, undefined);
    const params = { screenshot: withPreview, send_data: withPreview };
    // A failed look-up answers with details that say so.
    const details = await canvasLinkUtils.getURLLinkDetails(href, (url) =>
      getAsUser("/api/util/link_details", { url, ...params }),
    );
    this.#details.set(key, details);
  }

  /** Nobody follows an address that the service refuses, nor one that it hasn't seen yet. */
  canFollow(text: string, withPreview: boolean): boolean {
    const details = this.find(text, withPreview);
    return details !== undefined && details.url_status !== canvasLinkUtils.LINK_STATUS.BAD_WORDS_URL;
  }
}

const keyOf = (text: string, withPreview: boolean) => `${withPreview} ${withoutScheme(text)}`;

export const messageLinks = new MessageLinks();
