import { useEffect, useState } from "react";
import { WebEvents } from "../../design/events/web_events";

export interface ZoomControls {
  isShown: boolean;
  toggle: () => void;
}

const show = (isShown: boolean) => WebEvents.dispatch("viewport:show:toggle", { show: isShown });

const PAGE_CHANGES = ["added", "selected", "reordered", "duplicated", "deleted"] as const;

/** The map over the page has no owner: whoever shows or hides it tells all others. Another page is shown whole. */
export function useZoomControls(): ZoomControls {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    const follow = (change: { show: boolean }) => setShown(change.show);
    const hide = () => show(false);
    WebEvents.addListener("viewport:show:toggle", follow);
    for (const change of PAGE_CHANGES) WebEvents.addListener(`drawing:page:${change}`, hide);
    return () => {
      WebEvents.removeListener("viewport:show:toggle", follow);
      for (const change of PAGE_CHANGES) WebEvents.removeListener(`drawing:page:${change}`, hide);
    };
  }, []);
  return { isShown, toggle: () => show(!isShown) };
}
