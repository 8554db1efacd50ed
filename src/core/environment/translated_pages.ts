/**
 * Families read Kivora as their browser translates it. Chrome takes each text out of the page and puts an element with the
 * translation in its place, while React goes on with the text it has made: what had changed wasn't shown, and where a
 * text was to go the whole screen broke. So a text comes back before React moves, changes or removes it, and the browser
 * translates it anew.
 */
const translations = new WeakMap<Node, Element>();

const watcher = new MutationObserver((records) => {
  for (const { type, target, addedNodes, removedNodes, previousSibling, nextSibling } of records) {
    if (type === "characterData") bringBack(target);
    for (const text of removedNodes) {
      if (!(text instanceof Text) || text.parentNode) continue;
      const translation = [...addedNodes, previousSibling, nextSibling].find(isTranslation);
      if (!translation) continue;
      translations.set(text, translation);
      watcher.observe(text, { characterData: true });
    }
  }
});
watcher.observe(document, { childList: true, subtree: true });

function isTranslation(node: Node | null): node is Element {
  return node?.nodeName === "FONT";
}

function bringBack(node: Node | null): void {
  const translation = node && translations.get(node);
  if (!translation) return;
  translations.delete(node);
  if (!node.parentNode) translation.replaceWith(node);
}

// Another browser may have taken a text away in a way that we don't recognise. Then only that one text stays as it was.
const { appendChild, insertBefore, removeChild } = Node.prototype;

Node.prototype.appendChild = function <Child extends Node>(this: Node, child: Child): Child {
  bringBack(child);
  return appendChild.call(this, child) as Child;
};

Node.prototype.insertBefore = function <Child extends Node>(
  this: Node,
  child: Child,
  next: Node | null,
): Child {
  bringBack(child);
  bringBack(next);
  return insertBefore.call(this, child, next?.parentNode ? next : null) as Child;
};

Node.prototype.removeChild = function <Child extends Node>(this: Node, child: Child): Child {
  bringBack(child);
  return child.parentNode ? (removeChild.call(this, child) as Child) : child;
};
