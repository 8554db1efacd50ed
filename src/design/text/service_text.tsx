import { Fragment, type ReactNode } from "react";

const LINK = /^(https?:|mailto:)/i;

/**
 * The service marks up some of its messages. Of that only what shapes words is kept: bold, italic, line breaks and
 * links to pages and mailboxes. Everything else stays as its words alone.
 */
export function serviceText(markup: string | null | undefined): ReactNode {
  if (!markup?.includes("<") && !markup?.includes("&")) return markup;
  // A document of its own: nothing in it loads or runs.
  return drawChildren(new DOMParser().parseFromString(markup, "text/html").body);
}

function drawChildren(parent: Node): ReactNode {
  // eslint-disable-next-line react/no-array-index-key -- a text's parts stay where they are
  return [...parent.childNodes].map((node, index) => <Fragment key={index}>{draw(node)}</Fragment>);
}

function draw(node: Node): ReactNode {
  if (node.nodeType === Node.TEXT_NODE) return node.textContent;
  if (!(node instanceof Element)) return null;
  switch (node.localName) {
    case "b":
      // As a rule a name, with which a sentence may begin.
      return <b dir="auto">{drawChildren(node)}</b>;
    case "i":
      return <i>{drawChildren(node)}</i>;
    case "br":
      return <br />;
    case "script":
    case "style":
      return null;
    case "a": {
      const href = node.getAttribute("href")?.trim() ?? "";
      if (!LINK.test(href)) return drawChildren(node);
      return (
        <a href={href} target="_blank" rel="noopener noreferrer">
          {drawChildren(node)}
        </a>
      );
    }
    default:
      return drawChildren(node);
  }
}
