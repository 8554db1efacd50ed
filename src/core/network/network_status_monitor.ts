import { buildSettings } from "../build_settings";
import type { FeatureFlagKey, FeatureFlagValue } from "../flags/feature_flags";
import { flagStore } from "../flags/flag_store";
import { loggingService } from "../logging/logging_service";
import { LatestOnly } from "../utils/latest_only";

export const NetworkStatus = { OFFLINE: 0, CONNECTED_NO_INTERNET: 1, ONLINE: 2 } as const;
export type NetworkStatus = (typeof NetworkStatus)[keyof typeof NetworkStatus];

type Listener = (status: NetworkStatus) => void;

/** Hands the last status to whoever joins late. */
class NetworkStatusEvents {
  readonly #listeners = new Set<Listener>();
  last?: NetworkStatus;

  emit(status: NetworkStatus): void {
    this.last = status;
    for (const listener of [...this.#listeners]) listener(status);
  }

  subscribe(listener: Listener): { unsubscribe(): void } {
    this.#listeners.add(listener);
    if (this.last !== undefined) listener(this.last);
    return { unsubscribe: () => void this.#listeners.delete(listener) };
  }
}

interface NetworkStatusMonitor {
  readonly networkStatusEvents: NetworkStatusEvents;
  /** Unknown before the first check. */
  getCurrentStatus(): NetworkStatus | undefined;
  start(): void;
  stop(): void;
}

/** Believes the browser, which only knows whether there is a network at all. */
export class NavigatorOnlineNetworkStatusMonitor implements NetworkStatusMonitor {
  readonly networkStatusEvents = new NetworkStatusEvents();
  readonly #tell = () => this.networkStatusEvents.emit(this.getCurrentStatus());

  getCurrentStatus(): NetworkStatus {
    return navigator.onLine ? NetworkStatus.ONLINE : NetworkStatus.OFFLINE;
  }

  start(): void {
    window.addEventListener("online", this.#tell);
    window.addEventListener("offline", this.#tell);
    this.#tell();
  }

  stop(): void {
    window.removeEventListener("online", this.#tell);
    window.removeEventListener("offline", this.#tell);
  }
}

/** Asks for a small file from time to time, and more often while nothing answers. */
export class HttpPollingNetworkStatusMonitor implements NetworkStatusMonitor {
  readonly networkStatusEvents = new NetworkStatusEvents();
  /** A check that is still under way when the monitor stops counts no more, also when it has started again. */
  readonly #runs = new LatestOnly();
  #isRunning = false;
  #nextCheck?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly interval: number,
    private readonly check: () => Promise<unknown> = reachFilesServer,
  ) {}

  getCurrentStatus(): NetworkStatus | undefined {
    return this.networkStatusEvents.last;
  }

  start(): void {
    if (this.#isRunning) return;
    this.#isRunning = true;
    void this.#poll(this.#runs.start());
  }

  stop(): void {
    this.#isRunning = false;
    this.#runs.cancel();
    clearTimeout(this.#nextCheck);
  }

  async #poll(isCurrent: () => boolean): Promise<void> {
    const status = await this.check().then(
      () => NetworkStatus.ONLINE,
      () => NetworkStatus.OFFLINE,
    );
    if (!isCurrent()) return;
    if (status !== this.getCurrentStatus()) this.networkStatusEvents.emit(status);
    const delay = status === NetworkStatus.ONLINE ? this.interval : this.interval / 2;
    this.#nextCheck = setTimeout(() => void this.#poll(isCurrent), delay);
  }
}

/** Any reply will do, also one that reports an error: the network works. */
function reachFilesServer(): Promise<Response> {
  const address = `${buildSettings.filesOrigin}/admin_tool_uploads/user-network-check`;
  return fetch(address, { signal: AbortSignal.timeout(5000) });
}

const DEFAULT_MONITOR = "navigator-online";
const DEFAULT_INTERVAL = 3000;

/** The service chooses how closely the network is watched. */
export function createNetworkStatusMonitor(
  valueOf: (key: FeatureFlagKey) => FeatureFlagValue | undefined,
): NetworkStatusMonitor {
  const choice = valueOf("device-network-status-monitor") || DEFAULT_MONITOR;
  loggingService.info(
    `[NetworkStatusMonitor][NetworkStatusMonitorFactory]: will use monitor [${String(choice as string)}]`,
    {},
  );
  // The browser's own events add nothing to what polling finds out, so both polling choices are one.
  if (choice !== "http-polling" && choice !== "http-polling-with-navigator-online") {
    return new NavigatorOnlineNetworkStatusMonitor();
  }
  const interval = Number(valueOf("device-network-status-monitor-http-polling-interval"));
  return new HttpPollingNetworkStatusMonitor(interval || DEFAULT_INTERVAL);
}

let monitor: NetworkStatusMonitor | undefined;

/** The page's monitor. It starts when it is first asked for, when the flags are known. */
export function networkStatusMonitor(): NetworkStatusMonitor {
  if (!monitor) {
    monitor = createNetworkStatusMonitor((key) => flagStore.value(key));
    monitor.start();
  }
  return monitor;
}
