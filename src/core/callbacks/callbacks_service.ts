import { loggingService } from "../logging/logging_service";

// Each event has arguments of its own, which only its owner and its listeners know.
// oxlint-disable-next-line typescript/no-explicit-any
type Callback = (...args: any[]) => unknown;

interface ChannelMessage {
  name: string;
  args: unknown[];
}

/** Named events of the whole page. Names join an owner and an event: "accountService.loggedOut". */
class CallbacksService {
  readonly #callbacks = new Map<string, Map<string, Callback>>();
  readonly #otherTabs?: BroadcastChannel;

  constructor() {
    if (!("BroadcastChannel" in globalThis) || !globalThis.window) return;
    this.#otherTabs = new BroadcastChannel("callbacks-service-channel");
    this.#otherTabs.addEventListener("message", ({ data }: MessageEvent<ChannelMessage>) =>
      this.notify(data.name, ...data.args),
    );
  }

  /** Gives the function that ends the registration. */
  register(name: string, callback: Callback): () => void {
    const key = crypto.randomUUID();
    if (!this.#callbacks.has(name)) this.#callbacks.set(name, new Map());
    this.#callbacks.get(name)!.set(key, callback);
    return () => void this.#callbacks.get(name)?.delete(key);
  }

  /** Reaches this tab only. */
  notify(name: string, ...args: unknown[]): void {
    const callbacks = this.#callbacks.get(name);
    if (!callbacks) return;
    // A copy, so that callbacks registered meanwhile wait for the next time.
    for (const key of [...callbacks.keys()]) {
      try {
        callbacks.get(key)?.(...args);
      } catch (error) {
        loggingService.error("Error while executing callback", { error, name, key, args });
        callbacks.delete(key);
      }
    }
  }

  /** Reaches the other tabs only; the arguments must be plain data. */
  notifyOnBroadcastChannel(name: string, ...args: unknown[]): void {
    this.#otherTabs?.postMessage({ name, args } satisfies ChannelMessage);
  }
}

export const callbacksService = new CallbacksService();
