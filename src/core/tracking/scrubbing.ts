const UUID = "[0-9a-fA-F]{8}([-_])[0-9a-fA-F]{4}\\1[0-9a-fA-F]{4}\\1[0-9a-fA-F]{4}\\1[0-9a-fA-F]{12}";
const ULID = "[0-7][0-9A-HJKMNP-TV-Z]{25}";
const NAMED_ID = new RegExp(`(?<word>\\w+)\\.?(?:${UUID.replaceAll("\\1", "\\2")}|${ULID})`, "g");

/** "class.6f1c…" becomes ":classId", so that reports of the same screen look the same. */
export function scrubIds(text: string): string {
  return text.replace(NAMED_ID, ":$<word>Id");
}

/** Addresses also stand within others, as the place to which a sign-in leads back: then their signs are encoded, perhaps twice. */
const encoded = (...codes: string[]) => `%(?:25)*(?:${codes.join("|")})`;
const SLASH = `(?:/|${encoded("2F")})`;
const PART = `(?:[^/?#%]|(?!${encoded("2F", "3F", "23")})%)+`;

const SECRETS = [
  // Invitations carry several.
  `(${SLASH}try_kivora${SLASH})(?:[^?#%]|(?!${encoded("3F", "23")})%)+`,
  // What follows one of these opens an account, a class or a post to whoever holds it.
  `(${SLASH}(?:change_password|family_invite|activate_account|delete_account|unsubscribe|add_parent|share_token|` +
    `token|check\\w+Token${SLASH}${PART}|accept_\\w+_invitation)${SLASH})${PART}`,
  `((?:[?&]|${encoded("3F", "26")})[^=&#]*(?:token|code|password|secret|state|family_invite_id|data)` +
    `(?:=|${encoded("3D")}))(?:[^&#%]|(?!${encoded("26", "23")})%)*`,
].map((pattern) => new RegExp(pattern, "gi"));

export function hideSecrets(url: string): string {
  return SECRETS.reduce((text, secret) => text.replace(secret, "$1:secret"), url);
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
