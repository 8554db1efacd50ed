let isOutdated = false;
let look: Promise<void> | undefined;

/** Only a new start of the page helps: the scripts that it would still fetch have gone with the build it came from. */
export const isPageOutdated = (): boolean => isOutdated;

/** Asked when a script doesn't come. */
export async function lookForNewerBuild(): Promise<boolean> {
  look ??= compare().finally(() => (look = undefined));
  await look;
  return isOutdated;
}

/** Each build names the page's first script anew. A network that answers with a page of its own names none. */
async function compare(): Promise<void> {
  const own = firstScriptOf(document);
  if (isOutdated || !own) return;
  try {
    const reply = await fetch(location.pathname, { cache: "no-cache" });
    const newest = firstScriptOf(new DOMParser().parseFromString(await reply.text(), "text/html"));
    isOutdated = newest !== undefined && newest !== own;
  } catch {
    // The line is broken: that says nothing about the build.
  }
}

const firstScriptOf = (page: Document) =>
  page.querySelector("script[type=module][src]")?.getAttribute("src") ?? undefined;
