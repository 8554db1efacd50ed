const UUID = "[0-9a-fA-F]{8}([-_])[0-9a-fA-F]{4}\\1[0-9a-fA-F]{4}\\1[0-9a-fA-F]{4}\\1[0-9a-fA-F]{12}";
const ULID = "[0-7][0-9A-HJKMNP-TV-Z]{25}";
const NAMED_ID = new RegExp(`(?<word>\\w+)\\.?(?:${UUID.replaceAll("\\1", "\\2")}|${ULID})`, "g");

/** "class.6f1c…" becomes ":classId", so that reports of the same screen look the same. */
export function scrubIds(text: string): string {
  return text.replace(NAMED_ID, ":$<word>Id");
}

/** What follows one of these in an address opens an account, a class or a post to whoever holds it. */
const SECRET_IN_PATH = new RegExp(
  "/(change_password|family_invite|activate_account|delete_account|unsubscribe|add_parent|share_token|token|" +
    "check\\w+Token/[^/?#]+|accept_\\w+_invitation)/[^/?#]+",
  "gi",
);
/** Invitations carry several. */
const INVITATION = /\/try_kivora\/[^?#]+/gi;
const SECRET_IN_QUERY = /([?&][^=&#]*(?:token|code|password|secret|state|family_invite_id|data)=)[^&#]*/gi;

export function hideSecrets(url: string): string {
  return url
    .replace(INVITATION, "/try_kivora/:secret")
    .replace(SECRET_IN_PATH, "/$1/:secret")
    .replace(SECRET_IN_QUERY, "$1:secret")
    .replace(/[^/?&#=]+/g, hideSecretsWithin);
}

/** A part may be an address itself, such as the one to which a sign-in leads back, and hold another one. */
function hideSecretsWithin(part: string): string {
  if (!/%(?:2F|3F|26|25)/i.test(part)) return part;
  try {
    return encodeURIComponent(hideSecrets(decodeURIComponent(part)));
  } catch {
    return ":secret";
  }
}

/** Console screens live in the hash; reports see them as paths that begin with "/H". */
export function scrubUrl(text: string): string {
  if (!URL.canParse(text)) return text;
  const url = new URL(hideSecrets(text));
  if (url.pathname === "/" && url.hash) {
    const [route = "", query] = url.hash.split("?");
    const [path, ...rest] = route.slice(1).split("#");
    url.pathname = `/H${path}`;
    url.hash = rest.join("#");
    if (query) url.search = query;
  }
  const scrubSegment = (segment: string) => segment.split(",").map(scrubIds).join(",");
  url.pathname = url.pathname.split("/").map(scrubSegment).join("/");
  return url.href;
}

/** Variables in which people's own words travel. */
const WORDS = /content|snippet|label|text|search/i;

/** What a GraphQL request asked for, without ids and without what people wrote. */
export function scrubGraphqlBody(body: string): { gqlBody: unknown } | { unparsedGqlBody: string } {
  try {
    const scrub = (key: string, value: unknown) => {
      if (typeof value !== "string") return value;
      return key !== "query" && WORDS.test(key) ? undefined : scrubIds(value);
    };
    return { gqlBody: JSON.parse(body, scrub) as unknown };
  } catch {
    return { unparsedGqlBody: body };
  }
}
