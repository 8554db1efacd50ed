import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { Fragment, type CSSProperties, type ReactNode } from "react";
import { FloatingLayer } from "./floating_layer";
import { Modal } from "./modal";

interface Layer {
  id: number;
  content: ReactNode;
}

/** What code outside the screens has put over the page, the newest last. */
class Layers {
  @observableRef accessor open: readonly Layer[] = [];
  #lastId = 0;

  add(content: ReactNode): () => void {
    const layer = { id: ++this.#lastId, content };
    this.open = [...this.open, layer];
    return () => (this.open = this.open.filter((other) => other !== layer));
  }
}

const layers = new Layers();

/** Stands once at the root, so that what it shows has the page's texts and theme and outlives every screen. */
export const OverlayHost = observer(function OverlayHost() {
  return layers.open.map(({ id, content }) => <Fragment key={id}>{content}</Fragment>);
});

/** Shows the element at once and gives the function that removes it. */
export function appendToDOM(element: ReactNode): () => void {
  return layers.add(element);
}

/** Shows what `render` makes until that calls `resolve` or `reject`, and hands on the answer. */
export function appendToDOMWithPromise<Answer = void>(
  render: (resolve: (answer: Answer) => void, reject: (reason?: unknown) => void) => ReactNode,
): Promise<Answer> {
  let remove: (() => void) | undefined;
  return new Promise<Answer>((resolve, reject) => {
    remove = appendToDOM(render(resolve, reject));
  }).finally(() => remove?.());
}

/** Shows the element until the promise has settled, and long enough to be read. */
export function appendToDOMUntilPromise(
  element: ReactNode,
  promise: Promise<unknown>,
  leastMilliseconds = 0,
): void {
  const remove = appendToDOM(element);
  const wait = new Promise((resolve) => setTimeout(resolve, leastMilliseconds));
  void Promise.allSettled([promise, wait]).then(remove);
}

interface OverlayProps {
  /** Runs on a press beside the children, and on Escape. Without it both do nothing. */
  onOutsideClick?: (() => void) | null;
  disableBackdrop?: boolean;
  /** False leaves the page below usable. */
  trapFocus?: boolean;
  style?: CSSProperties;
  className?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  children: ReactNode;
}

/** Centres its children over the page. */
export function Overlay({ onOutsideClick, disableBackdrop, trapFocus = true, ...props }: OverlayProps) {
  if (!trapFocus) return <FloatingLayer {...props} />;
  return <Modal {...props} hideBackdrop={disableBackdrop} onClose={() => onOutsideClick?.()} />;
}
