import { Fragment, useLayoutEffect, useState, type ReactNode } from "react";
import { NativeBridge } from "../../core/host/native_bridge";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { OfflinePage } from "./offline_page";

interface ConsoleAppHostProps {
  /** Answers the function that ends the app again. */
  start: () => () => void;
  children: ReactNode;
}

/** Keeps an app with services of its own running while it is on show, from the first moment with a connection. */
export function ConsoleAppHost({ start, children }: ConsoleAppHostProps) {
  const isOnline = useOnlineStatus();
  const [starts, setStarts] = useState(0);
  const [failure, setFailure] = useState<{ error: unknown }>();
  const canRun = isOnline || starts > 0;

  useLayoutEffect(() => {
    if (!canRun) return undefined;
    try {
      const end = start();
      // eslint-disable-next-line react/set-state-in-effect -- only what is on show can be ended again
      setStarts((count) => count + 1);
      NativeBridge.notifyFinishedLoadingScreen();
      return end;
    } catch (error) {
      setFailure({ error });
      return undefined;
    }
  }, [canRun, start]);

  // Thrown while drawing, it reaches the page that says what to do.
  if (failure) throw failure.error;
  if (!canRun) return <OfflinePage />;
  // While the next page's script is on its way this one is only hidden. Who turns back then finds other services.
  return starts > 0 && <Fragment key={starts}>{children}</Fragment>;
}
