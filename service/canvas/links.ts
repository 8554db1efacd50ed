/*
 * Judges an address that somebody has typed and describes it where details are known. The checks
 * go from its form to its words to a small table of hosts, and the first one that fails decides
 * the reply. A picture is added last, on request, and just for addresses that have a title.
 */
import { readFileSync } from "node:fs";
import { hasBlockedWord } from "../people/blocked_words";
import type { ApiRequest } from "../http/api";
import { ICONS_FOLDER } from "../people/icons";
import type { Session } from "../rights";

interface LinkDetails {
  url_status: "ok_url" | "bad_url" | "bad_words_url" | "network_error" | "links_disabled";
  title?: string;
  description?: string;
  encoded_image?: string;
  image_filetype?: string;
}

/** One address for each answer that the page knows. */
const KNOWN: Record<string, LinkDetails> = {
  "beans.test": {
    url_status: "ok_url",
    title: "How a bean grows",
    description: "From the seed to the first leaves, a picture for each day.",
  },
  "offline.test": { url_status: "network_error" },
  "disabled.test": { url_status: "links_disabled" },
};

const OWN_PICTURE = new URL("../../public/kivora_mark.svg", import.meta.url);
const OWN: LinkDetails = {
  url_status: "ok_url",
  title: "Kivora",
  description: "A learning journal for schools.",
};

/** What stands behind a link. On one's own machine nothing is fetched: all other addresses are simply fine. */
export function linkDetails({ service, db, parameters }: ApiRequest<Session>): LinkDetails {
  const typed = parameters.text("url");
  const address = /^\w+:/.test(typed) ? typed : `https://${typed}`;
  if (!URL.canParse(address) || !/^https?:$/.test(new URL(address).protocol))
    return { url_status: "bad_url" };
  const { hostname, origin } = new URL(address);
  const isOwn = origin === service.pageOrigin;
  // A host without a dot passes just when it is the service's own, as on a local machine.
  if (!hostname.includes(".") && !isOwn) return { url_status: "bad_url" };
  if (hasBlockedWord(db, "default_bad_words", address)) return { url_status: "bad_words_url" };
  const details = isOwn ? OWN : (KNOWN[hostname.replace(/^www\./, "")] ?? { url_status: "ok_url" });
  if (!details.title || !parameters.flag("screenshot")) return details;
  const picture = readFileSync(isOwn ? OWN_PICTURE : new URL("sprout.svg", ICONS_FOLDER));
  return { ...details, encoded_image: picture.toString("base64"), image_filetype: "image/svg+xml" };
}
