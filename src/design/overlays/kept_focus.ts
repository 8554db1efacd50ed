import { findControls } from "./find_controls";

/**
 * Whoever works without a mouse goes on where they were. What had the focus hands it to its neighbour when it is taken away;
 * a menu or dialog hands it back to what lies beneath. No list, form or dialog has to see to it.
 */

/** The page, and each menu or dialog over it. */
const layerOf = (element: Element) => element.closest("[data-overlay]") ?? document.body;
/** What had the focus last in each of them, the newest last. */
const places = new Map<Element, HTMLElement>();

/** A finger or mouse goes on wherever it likes, and a field that took the focus would open the keyboard of a phone. */
let isByKeys = true;
export const worksByKeys = () => isByKeys;
let pressed: Element | null = null;

const hasFocus = () => document.activeElement !== document.body && document.activeElement !== null;

/** What the last controls are called, the newest first: some go while their work is on show, and come back. */
let trail: string[] = [];
const TRAIL_LENGTH = 8;
const nameOf = (element: HTMLElement) => element.ariaLabel ?? element.textContent;

function note(element: HTMLElement): void {
  const name = element.matches("button, a") && nameOf(element);
  if (name) trail = [name, ...trail.filter((other) => other !== name)].slice(0, TRAIL_LENGTH);
  const layer = layerOf(element);
  places.delete(layer);
  places.set(layer, element);
}

function followRemoval(changes: readonly MutationRecord[]): void {
  let isLost = false;
  for (const [layer, element] of places) {
    if (element.isConnected) continue;
    isLost = true;
    const heir = layer.isConnected && isByKeys ? findNeighbour(element, changes) : undefined;
    if (heir) places.set(layer, heir);
    else places.delete(layer);
  }
  if (isLost && !hasFocus()) takeUp([...places.values()].at(-1));
}

const NAMED = 'article, main, :is(h1, h2)[tabindex="-1"]';
const LIST = 'section[tabindex="-1"]';
/** Whoever presses on must not be led away, nor into a menu that deletes: what stands beside the name of a page closes it. */
const LEADS_AWAY = '[aria-haspopup="menu"], header :is(a, button)';

function takeUp(element: HTMLElement | undefined): void {
  if (element?.matches(NAMED)) element.tabIndex = -1;
  element?.focus({ preventScroll: true });
}

const isWithin = (element: Element, nodes: NodeList) => [...nodes].some((node) => node.contains(element));

/**
 * The next screen, or the control that led here, if it has come back in its place. Otherwise what stands there now, or follows; at the end of a
 * list, what comes before. Where a whole post has gone, a button of the same name belongs to another one.
 */
function findNeighbour(
  lost: Element,
  changes: readonly MutationRecord[],
  isOfThose = lost.matches(LEADS_AWAY),
  wasInPost = false,
): HTMLElement | undefined {
  const isPostGone = wasInPost || lost.closest("article") !== null;
  const change = changes.findLast(({ removedNodes }) => isWithin(lost, removedNodes));
  if (!change) return undefined;
  const { target, previousSibling } = change;
  if (!target.isConnected) return findNeighbour(target as Element, changes, isOfThose, isPostGone);
  const isNew = (control: Element) =>
    changes.some(({ target: parent, addedNodes }) => parent === target && isWithin(control, addedNodes));
  let place = previousSibling?.parentNode === target ? previousSibling.nextSibling : target.firstChild;
  const follows = (control: Element) =>
    place?.contains(control) ||
    Boolean(place && place.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING);
  for (let around = target as Element; around !== document.body; around = around.parentElement!) {
    // The name of a post or screen says more than its first button.
    const controls = findControls(around, NAMED);
    const returned = around === target ? controls.filter(isNew) : [];
    const openers = isPostGone ? [] : trail;
    const opener = openers.map((name) => returned.find((control) => nameOf(control) === name)).find(Boolean);
    const screen = returned.find((control) => control.matches("main"));
    // In a table of menus the next one follows.
    const heirs = isOfThose ? controls : controls.filter((control) => !control.matches(LEADS_AWAY));
    const neighbour = screen ?? opener ?? heirs.find(follows) ?? heirs.at(-1);
    if (neighbour) {
      // Beside a list stands what shows another one.
      const list = (target as Element).closest<HTMLElement>(LIST);
      return !list || list.contains(neighbour) || neighbour.matches(NAMED) ? neighbour : list;
    }
    place = around;
  }
  return undefined;
}

/** By then a service has mostly answered, and a hasty second press can't hit the neighbour. */
const SWITCHED_OFF_MS = 1000;

/** A button that is switched off may only wait for the service. One that stays so leads back to what one writes. */
function followButton(button: HTMLButtonElement): void {
  const change = new MutationObserver(() => {
    if (button.disabled) return;
    change.disconnect();
    // Unless somebody has gone on meanwhile.
    if (!hasFocus()) takeUp(button);
  });
  change.observe(button, { attributeFilter: ["disabled"] });
  setTimeout(() => {
    if (!isByKeys || !button.disabled || !button.isConnected || hasFocus()) return;
    const field = button.closest("form, article, [data-overlay]")?.querySelector("textarea");
    takeUp(field ?? findControls(button.parentElement!).at(-1));
  }, SWITCHED_OFF_MS);
}

/** Firefox and Safari give a pressed button no focus, or none that lasts; a menu or dialog still leads back to it. */
function followPress({ target, detail }: MouseEvent): void {
  const control = (target as Element).closest<HTMLElement>("button, a, [tabindex], input, textarea, select");
  if (control) note(control);
  else if (detail) places.delete(layerOf(target as Element));
}

/** A key that is held down belongs to what it was pressed on. */
function followKey(event: KeyboardEvent): void {
  isByKeys = true;
  if (!event.repeat) pressed = document.activeElement;
  else if (pressed !== document.activeElement && /^( |Enter)$/.test(event.key)) event.preventDefault();
}

const page = globalThis.window;
page?.addEventListener("focusin", ({ target }) => target instanceof HTMLElement && note(target), true);
page?.addEventListener("focusout", ({ target }) => {
  if (target instanceof HTMLButtonElement && target.disabled) followButton(target);
});
page?.addEventListener("pointerdown", () => (isByKeys = false), true);
page?.addEventListener("click", followPress, true);
page?.addEventListener("keydown", followKey, true);
if (globalThis.MutationObserver)
  new MutationObserver(followRemoval).observe(document, { childList: true, subtree: true });
