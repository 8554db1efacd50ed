/** The address of a link or file that came with a page, if it leads to the web: pages are other people's work. */
export function webHref(address: string | null | undefined): string | undefined {
  if (!address || !URL.canParse(address)) return undefined;
  return ["http:", "https:"].includes(new URL(address).protocol) ? address : undefined;
}
