/**
 * The console's services by name. Each owner adds its own beside the class:
 *
 *   declare module "../console/services" {
 *     interface Services { itemService: ItemService }
 *   }
 *   registerService("itemService", () => new ItemService());
 */
// eslint-disable-next-line typescript/no-empty-interface
export interface Services {}

type Name = keyof Services;

const makers = new Map<string, () => unknown>();

export function registerService<N extends Name>(name: N, make: () => Services[N]): void {
  makers.set(name, make);
}

/** One container lives from the console's start to its end; all that its services hold open ends with it. */
class ServiceContainer {
  readonly #instances = new Map<string, unknown>();
  readonly #cleanups: (() => void)[] = [];

  get(name: string): unknown {
    if (!this.#instances.has(name)) {
      const make = makers.get(name);
      if (!make) throw new Error(`No service is registered as "${name}".`);
      this.#instances.set(name, make());
    }
    return this.#instances.get(name);
  }

  addCleanup(cleanup: () => void): void {
    this.#cleanups.push(cleanup);
  }

  dispose(): void {
    for (const cleanup of this.#cleanups.splice(0).reverse()) cleanup();
  }
}

let container: ServiceContainer | null = null;

function current(): ServiceContainer {
  if (!container) throw new Error("The console is not running.");
  return container;
}

/** Look services up when you use them, never in a constructor: some need each other. */
export const services = new Proxy({} as Services, { get: (_, name) => current().get(String(name)) });

/** Runs when the console ends: removes listeners, stops timers, cancels requests. */
export function onConsoleEnd(cleanup: () => void): void {
  current().addCleanup(cleanup);
}

export function isConsoleRunning(): boolean {
  return container !== null;
}

/** Answers the function that ends the services. */
export function startServices(): () => void {
  const started = new ServiceContainer();
  container?.dispose();
  container = started;
  return () => {
    if (container !== started) return;
    started.dispose();
    container = null;
  };
}
