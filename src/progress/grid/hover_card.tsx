import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { Suspense, useEffect, type PointerEvent, type ReactNode } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import styles from "./hover_card.module.css";

const TooltipPopup = lazyComponent(() => import("../../design/core/tooltip_popup"));

type Side = "top" | "bottom" | "left" | "right";

interface HoverCard {
  anchor: Element;
  render: () => ReactNode;
  side: Side;
}

/** Who only passes by sees none. */
const STAY_MILLISECONDS = 300;

/** There are thousands of things to point at, and one mouse. */
class HoverCards {
  @observableRef accessor shown: HoverCard | null = null;
  #timer?: ReturnType<typeof setTimeout>;

  wait(card: HoverCard): void {
    this.hide();
    this.#timer = setTimeout(() => (this.shown = card), STAY_MILLISECONDS);
  }

  readonly hide = (): void => {
    clearTimeout(this.#timer);
    if (this.shown) this.shown = null;
  };
}

const cards = new HoverCards();

/**
 * For an element that tells more about itself while the mouse is on it: `<span {...hoverCard(() => <Details />)}>`. On
 * touch screens a tap has better things to do.
 */
export function hoverCard(render: () => ReactNode, side: Side = "bottom") {
  return {
    "aria-haspopup": true,
    onPointerEnter: ({ pointerType, currentTarget }: PointerEvent) => {
      if (pointerType === "mouse") cards.wait({ anchor: currentTarget, render, side });
    },
    onPointerLeave: cards.hide,
    // A press opens what it holds.
    onPointerDown: cards.hide,
  } as const;
}

export const HoverCardLayer = observer(function HoverCardLayer() {
  const { shown } = cards;
  // Nobody hears the mouse leave what has gone.
  useEffect(() => cards.hide, []);
  // It may have been scrolled away.
  if (!shown?.anchor.isConnected) return null;
  const { anchor, render, side } = shown;
  return (
    <Suspense>
      <TooltipPopup id="mouse-over-popover" anchor={{ current: anchor }} side={side} className={styles.card}>
        {render()}
      </TooltipPopup>
    </Suspense>
  );
});
