import { useEffect, useRef } from "react";

const PRODUCT = "Kivora";

/** The titles of what is open, the latest last: when a dialog closes, the title of its screen returns. */
const open: PageTitle[] = [];

/** A title that stands in the browser's tab until it is closed. */
export class PageTitle {
  text = "";

  constructor(
    /** The page of somebody else's, which doesn't add the product's name. */
    readonly isBare = false,
  ) {}

  /** An empty text leaves the title to what was open before. */
  show(text: string): void {
    this.text = text;
    if (!open.includes(this)) open.push(this);
    update();
  }

  close(): void {
    const position = open.indexOf(this);
    if (position >= 0) open.splice(position, 1);
    update();
  }

  static latest(): string {
    const title = open.findLast(({ text }) => text);
    if (!title) return PRODUCT;
    // Some texts of the string tables name the product themselves.
    return title.isBare || title.text.endsWith(PRODUCT) ? title.text : `${title.text} - ${PRODUCT}`;
  }
}

function update(): void {
  document.title = PageTitle.latest();
}

export function useDocumentTitle(text = ""): void {
  const title = useRef<PageTitle>(null);
  useEffect(() => {
    title.current ??= new PageTitle();
    title.current.show(text);
  }, [text]);
  useEffect(() => () => title.current?.close(), []);
}
