/**
 * What shows a test id, which begins with a colon, or what says these words or is called so. Whole texts come before
 * those that go on, and the last of several lies on top. Runs in the page, so it uses nothing from outside.
 */
export function findVisible(what: string): Element | null {
  const isSeen = (element: Element): boolean => {
    const { width, height } = element.getBoundingClientRect();
    // What is a pixel large is only for those who hear the page.
    return (
      width > 1 && height > 1 && element.checkVisibility({ visibilityProperty: true, opacityProperty: true })
    );
  };
  if (what.startsWith(":")) {
    return [...document.querySelectorAll(`[data-testid="${what}"]`)].findLast(isSeen) ?? null;
  }
  const names = ["aria-label", "placeholder", "alt", "title"].map(
    (name) => `[${name}=${JSON.stringify(what)}]`,
  );
  const whole = [...document.querySelectorAll(names.join())];
  const longer: Element[] = [];
  // A page that is only arriving has no body yet.
  const texts = document.createTreeWalker(document, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (data.trim() === what) whole.push(parentElement!);
    else if (data.includes(what)) longer.push(parentElement!);
  }
  const element = whole.findLast(isSeen) ?? longer.findLast(isSeen);
  return element?.closest("label")?.control ?? element ?? null;
}
