interface TextPart {
  text: string;
  /** Present where the text is an address. */
  href?: string;
}

/** Few enough that "the end.Now" stays words. Others count with what follows a slash, like "kivora.tv/bean". */
const DOMAINS = "com|org|net|edu|gov|io|info|eu|uk|ca|au|nz";

const ADDRESS = new RegExp(
  [
    String.raw`(?<![\w@./-])(?:https?:\/\/|www\.)[^\s<>"]+`,
    String.raw`(?<![\w.+-])[\w.+-]+@(?:[\w-]+\.)+[a-z]{2,}`,
    String.raw`(?<![\w@./-])(?:[a-z\d-]+\.)+(?:(?:${DOMAINS})(?![\w@-])(?:[/?#][^\s<>"]*)?|[a-z]{2,3}\/[^\s<>"]+)`,
  ].join("|"),
  "giu",
);

/** Splits what people wrote into words and addresses. Only web and mail addresses count. */
export function findLinks(text: string): TextPart[] {
  const parts: TextPart[] = [];
  let end = 0;
  for (const match of text.matchAll(ADDRESS)) {
    const address = withoutClosingSigns(match[0]);
    const href = addressToHref(address);
    if (!href) continue;
    if (match.index > end) parts.push({ text: text.slice(end, match.index) });
    parts.push({ text: address, href });
    end = match.index + address.length;
  }
  if (end < text.length) parts.push({ text: text.slice(end) });
  return parts;
}

/** "(see www.kivora.example/a_(b))." ends before its last two signs. */
function withoutClosingSigns(address: string): string {
  const countOf = (sign: string) => address.split(sign).length;
  const unopened = new Map(
    ["()", "[]", "{}"].map(([opening, closing]) => [closing!, countOf(closing!) - countOf(opening!)]),
  );
  let end = address.length;
  for (; end; end--) {
    const sign = address[end - 1]!;
    const surplus = unopened.get(sign) ?? 0;
    if (surplus > 0) unopened.set(sign, surplus - 1);
    else if (!".,;:!?'\"…*_~".includes(sign)) break;
  }
  return address.slice(0, end);
}

function addressToHref(address: string): string | undefined {
  const isMail = address.includes("@") && !/^(?:https?:|www\.)|[/?#]/i.test(address);
  const href = isMail ? `mailto:${address}` : /^https?:/i.test(address) ? address : `http://${address}`;
  return URL.canParse(href) ? href : undefined;
}
