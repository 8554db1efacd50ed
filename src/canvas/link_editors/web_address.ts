/** What counts as the address of a web page: its scheme, a host with a dot, and whatever follows. */
const URL_REGEXP =
  /^https?:\/\/(?:(?:[^\s/?#@:.]+\.)+[^\s/?#@:.\d][^\s/?#@:.]+|(?:\d{1,3}\.){3}\d{1,3})(?::\d+)?(?:[/?#]\S*)?$/i;

/** People leave out the scheme. */
export function withScheme(text: string): string {
  const address = text.trim();
  return URL_REGEXP.test(address) ? address : `http://${address}`;
}

export function isWebAddress(text: string): boolean {
  return URL_REGEXP.test(withScheme(text));
}
