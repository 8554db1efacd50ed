/** After a tap, browsers pretend that a mouse came by. Nobody hovers until a real one moves. */
class HoverGate {
  isHoverEnabled = false;
  #lastTouch = -Infinity;
  #controls = 0;

  /** One set of listeners serves all controls of the page. */
  register(): () => void {
    if (++this.#controls === 1) this.#listen("addEventListener");
    return () => {
      if (--this.#controls === 0) this.#listen("removeEventListener");
    };
  }

  #listen(action: "addEventListener" | "removeEventListener"): void {
    document[action]("touchstart", this.#onTouch, { capture: true, passive: true });
    document[action]("touchmove", this.#onTouch, { capture: true, passive: true });
    document[action]("mousemove", this.#onMouse, { capture: true });
  }

  readonly #onTouch = () => {
    this.#lastTouch = performance.now();
    this.isHoverEnabled = false;
  };

  readonly #onMouse = () => {
    if (performance.now() - this.#lastTouch >= 1000) this.isHoverEnabled = true;
  };
}

export const hoverGate = new HoverGate();
