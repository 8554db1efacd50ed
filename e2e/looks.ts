import type { Page } from "playwright-core";

/**
 * What everybody sees, though no word of the page tells it: scrollbars that move nothing, two of them for the same contents,
 * buttons on top of each other, words that end in the middle. Answers a line for each.
 */
export function findOddLooks(page: Page, within: string): Promise<string[]> {
  return page.evaluate(measure, within);
}

/** Runs in the page, so it holds all it needs. */
async function measure(within: string): Promise<string[]> {
  const faults: string[] = [];
  const page = document.documentElement;
  const all = [...document.querySelectorAll<HTMLElement>(`:is(${within}), :is(${within}) *`)].filter(
    (element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: true }),
  );
  if (within === "body") all.unshift(page);

  const nameOf = (element: HTMLElement) => {
    const words = element.ariaLabel ?? element.innerText ?? "";
    return `<${element.localName} class="${element.getAttribute("class") ?? ""}"> "${words.trim().replace(/\s+/g, " ").slice(0, 30)}"`;
  };

  /** Where the words stand that an element holds itself, line by line. */
  const linesOf = (element: HTMLElement) =>
    [...element.childNodes].flatMap((node) => {
      if (!(node instanceof Text) || !node.data.trim()) return [];
      const words = document.createRange();
      words.selectNode(node);
      return [...words.getClientRects()];
    });

  /** Menus, dialogs and bars that stay lie above the rest on purpose. */
  const layerOf = (element: Element): Element => {
    const { position, zIndex } = getComputedStyle(element);
    const isLayer = /fixed|sticky/.test(position) || (position === "absolute" && zIndex !== "auto");
    return isLayer || !element.parentElement ? element : layerOf(element.parentElement);
  };

  // Scrollbars

  const scrollers = all
    // What people type may end in the middle of a line. A scrollbar that moves something else holds nothing.
    .filter((element) => !element.matches("textarea, [aria-hidden]"))
    .map((element) => {
      const { overflowX, overflowY } = getComputedStyle(element);
      const scrolls = element === page ? /visible|auto|scroll/ : /auto|scroll/;
      return {
        element,
        size: element.clientWidth * element.clientHeight,
        down: scrolls.test(overflowY) ? element.scrollHeight - element.clientHeight : 0,
        aside: scrolls.test(overflowX) ? element.scrollWidth - element.clientWidth : 0,
      };
    })
    .filter(({ down, aside }) => down || aside);

  for (const { element, size, down, aside } of scrollers) {
    const edge =
      element === page ? new DOMRect(0, 0, innerWidth, innerHeight) : element.getBoundingClientRect();
    const isOutOfSight = ({ top, bottom, left, right, width }: DOMRect) =>
      // What is there for screen readers alone is one point wide.
      width > 1 &&
      (bottom > edge.bottom + 1 ||
        left < edge.left - 1 ||
        right > edge.right + 1 ||
        // Conversations begin at their end. Above the page wait links that only the keys call.
        (element !== page && top < edge.top - 1));
    const showsMore = all.some((each) => {
      if (!element.contains(each)) return false;
      const isThing = each.matches("img, svg, video, canvas, iframe, button, input, textarea");
      return (isThing ? [each.getBoundingClientRect()] : linesOf(each)).some(isOutOfSight);
    });
    // Nobody scrolls for less than half a line. Where something has been scrolled to, there was more.
    const strip = Math.max(down, aside);
    if (strip < 8 || (!showsMore && !element.scrollTop))
      faults.push(`An empty strip of ${strip} points makes it scroll: ${nameOf(element)}`);

    const title = element.closest("dialog")?.getAttribute("aria-labelledby");
    if (title && down && element.contains(document.getElementById(title)))
      faults.push(`The heading of a dialog scrolls away: ${nameOf(element)}`);

    // A list beside the contents may have its own.
    const isLarge = size > (innerWidth * innerHeight) / 5;
    const outer = scrollers.find(
      (other) =>
        other.down &&
        other.element !== element &&
        other.element.contains(element) &&
        layerOf(other.element) === layerOf(element),
    );
    if (down && isLarge && outer)
      faults.push(`Two scrollbars for the same contents: ${nameOf(element)} within ${nameOf(outer.element)}`);
  }

  // What one presses

  const buttons = all.filter(
    (element) =>
      element.matches("a[href], button, input, select, textarea, [role=button], [role=tab], [role=switch]") &&
      getComputedStyle(element).pointerEvents !== "none",
  );
  // The browser knows what is left of each within all that cuts it.
  const seen = await new Promise<IntersectionObserverEntry[]>((resolve) => {
    if (!buttons.length) resolve([]);
    const observer = new IntersectionObserver((entries) => (observer.disconnect(), resolve(entries)));
    buttons.forEach((button) => observer.observe(button));
  });
  seen.forEach(({ target: one, intersectionRect: part }, index) => {
    for (const { target: other, intersectionRect: otherPart } of seen.slice(index + 1)) {
      const left = Math.max(part.left, otherPart.left);
      const top = Math.max(part.top, otherPart.top);
      const width = Math.min(part.right, otherPart.right) - left;
      const height = Math.min(part.bottom, otherPart.bottom) - top;
      // Fingers get some more room than what they press shows.
      if (width < 9 || height < 9 || layerOf(one) !== layerOf(other)) continue;
      // A card to press may hold buttons of its own.
      const smaller = Math.min(part.width * part.height, otherPart.width * otherPart.height);
      if (width * height > 0.98 * smaller) continue;
      const [x, y] = [left + width / 2, top + height / 2];
      // A link that goes on in the next line has room for others within.
      const isThere = (element: Element) =>
        [...element.getClientRects()].some(
          (rect) => rect.left < x && rect.right > x && rect.top < y && rect.bottom > y,
        );
      const hit = document.elementFromPoint(x, y);
      if (isThere(one) && isThere(other) && (one.contains(hit) || other.contains(hit)))
        faults.push(
          `On top of each other: ${nameOf(one as HTMLElement)} and ${nameOf(other as HTMLElement)}`,
        );
    }
  });

  // Words

  for (const element of all) {
    const { overflowX, textOverflow } = getComputedStyle(element);
    if (!/hidden|clip/.test(overflowX) || textOverflow === "ellipsis" || element.clientWidth < 2) continue;
    const edge = element.getBoundingClientRect();
    const isCut = ({ left, right, top }: DOMRect) =>
      top < edge.bottom &&
      ((left < edge.right && right > edge.right + 2) || (right > edge.left && left < edge.left - 2));
    if (linesOf(element).some(isCut)) faults.push(`Words end in the middle: ${nameOf(element)}`);
  }
  return faults;
}
