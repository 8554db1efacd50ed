/*
 * Attaches the page's own zoom gestures while the visual viewport stands at scale 1, and takes
 * them off, with the page set back, once the whole screen is enlarged.
 */
import { useEffect, useEffectEvent, useRef } from "react";
import { attachZoom } from "../../design/gestures/attach_zoom";

/** Two fingers, a double tap or a double click enlarge the page, unless all of the screen is enlarged already. */
export function useZoom(onZoomed: (isZoomed: boolean) => void) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const tell = useEffectEvent(onZoomed);
  useEffect(() => {
    let detach: (() => void) | undefined;
    const follow = () => {
      const isScreenZoomed = (visualViewport?.scale ?? 1) > 1;
      // Equal means that nothing has to change: at scale 1 with gestures attached, or at scale 2
      // with none, a resize ends here.
      if (isScreenZoomed === !detach) return;
      if (detach) end();
      else detach = attachZoom(box.current!, content.current!, (isZoomed) => tell(isZoomed));
    };
    const page = content.current!;
    const end = () => {
      detach?.();
      detach = undefined;
      page.style.transform = "";
      tell(false);
    };
    follow();
    visualViewport?.addEventListener("resize", follow);
    return () => {
      visualViewport?.removeEventListener("resize", follow);
      end();
    };
  }, []);
  return { box, content };
}
