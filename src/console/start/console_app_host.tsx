import { useLayoutEffect, useState, type ReactNode } from "react";
import { NativeBridge } from "../../core/host/native_bridge";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { OfflinePage } from "./offline_page";

interface ConsoleAppHostProps {
  /** Answers the function that ends the app again. */
  start: () => () => void;
  children: ReactNode;
}

/** Keeps an app with services of its own running while it is mounted, from the first moment with a connection. */
export function ConsoleAppHost({ start, children }: ConsoleAppHostProps) {
  const isOnline = useOnlineStatus();
  const [state, setState] = useState<"waiting" | "running" | { failure: unknown }>("waiting");
  const canRun = isOnline || state !== "waiting";

  useLayoutEffect(() => {
    if (!canRun) return undefined;
    try {
      const end = start();
      // eslint-disable-next-line react/set-state-in-effect -- only what is mounted can be ended again
      setState("running");
      NativeBridge.notifyFinishedLoadingScreen();
      return end;
    } catch (failure) {
      setState({ failure });
      return undefined;
    }
  }, [canRun, start]);

  // Thrown while drawing, it reaches the page that says what to do.
  if (typeof state === "object") throw state.failure;
  if (!canRun) return <OfflinePage />;
  return state === "running" && children;
}
