import { buildSettings } from "../build_settings";
import { flagStore } from "../flags/flag_store";
import { loggingService } from "../logging/logging_service";
import { hearNetworkChanges } from "./use_online_status";

type Tell = (isOnline: boolean) => void;

const USUAL_INTERVAL_MS = 3000;

/** Tells how the network is, and of each change. The service chooses how closely to look. Answers what ends that. */
export function watchNetwork(tell: Tell): () => void {
  const choice = (flagStore.value("device-network-status-monitor") as string) || "navigator-online";
  loggingService.info(
    `[NetworkStatusMonitor][NetworkStatusMonitorFactory]: will use monitor [${choice}]`,
    {},
  );
  // The browser's own events add nothing to what polling finds out, so both polling choices are one.
  if (choice === "http-polling" || choice === "http-polling-with-navigator-online") {
    const flag = "device-network-status-monitor-http-polling-interval";
    return pollNetwork(tell, flagStore.number(flag, USUAL_INTERVAL_MS));
  }
  // It only knows whether there is a network at all.
  const tellReading = () => tell(navigator.onLine);
  tellReading();
  return hearNetworkChanges(tellReading);
}

/** Asks for a small file from time to time, and more often while nothing answers. */
export function pollNetwork(
  tell: Tell,
  interval: number,
  check: () => Promise<unknown> = reachFilesServer,
): () => void {
  let wasOnline: boolean | undefined;
  let hasEnded = false;
  let nextCheck: ReturnType<typeof setTimeout>;
  const poll = async () => {
    const isOnline = await check().then(
      () => true,
      () => false,
    );
    if (hasEnded) return;
    if (isOnline !== wasOnline) tell(isOnline);
    wasOnline = isOnline;
    nextCheck = setTimeout(poll, isOnline ? interval : interval / 2);
  };
  void poll();
  return () => {
    hasEnded = true;
    clearTimeout(nextCheck);
  };
}

/** Any reply will do, also one that reports an error: the network works. */
function reachFilesServer(): Promise<Response> {
  const address = `${buildSettings.filesOrigin}/admin_tool_uploads/user-network-check`;
  return fetch(address, { signal: AbortSignal.timeout(5000) });
}
