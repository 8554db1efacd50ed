import { useEffect, useEffectEvent, useImperativeHandle, useRef } from "react";
import { View, type ViewProps } from "../layout/view";

const TARGET = "kivora-outside-click-target";

interface OutsideClickProps extends ViewProps {
  /** Hears the end of the press, and the name of the `OutsideClickTarget` that it hit. */
  onOutsideClick: (event: PointerEvent, target: string | null) => void;
  disabled?: boolean;
}

/** Tells of presses that begin and end outside it. Dialogs and menus over the page are not outside. */
export function OutsideClick({ onOutsideClick, disabled = false, ref, ...props }: OutsideClickProps) {
  const element = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => element.current!);

  const endPress = useEffectEvent((event: PointerEvent) => {
    const target = event.target as Element;
    const overlay = target.closest("[data-overlay]");
    if (overlay && !overlay.contains(element.current)) return;
    if (element.current?.contains(target)) return;
    onOutsideClick(event, target.closest(`[${TARGET}]:not([${TARGET}=""])`)?.getAttribute(TARGET) ?? null);
  });

  useEffect(() => {
    if (disabled) return;
    let press: AbortController | undefined;
    const onDown = (down: PointerEvent) => {
      if (element.current!.contains(down.target as Node)) return;
      press?.abort();
      press = new AbortController();
      const options = { capture: true, signal: press.signal };
      const onUp = (event: PointerEvent) => {
        press?.abort();
        endPress(event);
      };
      document.addEventListener("pointerup", onUp, options);
      // The press became a scroll, by finger or on a scroll bar.
      document.addEventListener("pointercancel", () => press?.abort(), options);
      const onScroll = ({ target }: Event) => {
        const scrolled = target === document ? document.documentElement : target;
        if (scrolled === down.target) press?.abort();
      };
      document.addEventListener("scroll", onScroll, options);
    };
    document.addEventListener("pointerdown", onDown, true);
    return () => {
      press?.abort();
      document.removeEventListener("pointerdown", onDown, true);
    };
  }, [disabled]);

  return <View {...props} ref={element} />;
}

/** Gives a place a name by which `OutsideClick` tells it from others. */
export function OutsideClickTarget({ target, ...props }: ViewProps & { target: string }) {
  return <View {...props} {...{ [TARGET]: target }} />;
}
