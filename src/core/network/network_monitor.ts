import { flagStore } from "../flags/flag_store";
import { loggingService } from "../logging/logging_service";
import { pollNetwork } from "./poll_network";
import { hearNetworkChanges } from "./use_online_status";

const USUAL_INTERVAL_MS = 3000;

/** Tells how the network is, and of each change. The service chooses how closely to look. Answers what ends that. */
export function watchNetwork(tell: (isOnline: boolean) => void): () => void {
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
  // It only knows whether there is a network at all. That a line beyond is back is learnt too late to hold up a post.
  const tellReading = () => tell(navigator.onLine);
  tellReading();
  return hearNetworkChanges(tellReading);
}
