import { loggingService } from "../core/logging/logging_service";

/**
 * The console's services by name. Each owner adds its own beside the class:
 *
 *   declare module "../services" {
 *     interface Services { itemService: ItemService }
 *   }
 *   registerService("itemService", () => new ItemService());
 */
// eslint-disable-next-line typescript/no-empty-interface
export interface Services {}

type Name = keyof Services;
type Makers = { [N in Name]?: () => Services[N] };

const makers: Makers = {};

export function registerService<N extends Name>(name: N, make: Makers[N]): void {
  makers[name] = make;
}

/** One container lives from the console's start to its end; all that its services hold open ends with it. */
class ServiceContainer {
  readonly #instances = new Map<string, unknown>();
  readonly #cleanups: (() => void)[] = [];
  hasEnded = false;

  constructor(private readonly own: Makers) {}

  has(name: Name): boolean {
    return name in this.own || name in makers;
  }

  get(name: Name): unknown {
    if (!this.#instances.has(name)) {
      // Screens bring some services along when they are first opened.
      const make = this.own[name] ?? makers[name];
      if (!make) throw new Error(`No service is registered as "${name}".`);
      this.#instances.set(name, make());
    }
    return this.#instances.get(name);
  }

  addCleanup(cleanup: () => void): void {
    if (this.hasEnded) cleanup();
    else this.#cleanups.push(cleanup);
  }

  dispose(): void {
    this.hasEnded = true;
    for (const cleanup of this.#cleanups.splice(0).reverse()) {
      try {
        cleanup();
      } catch (error) {
        loggingService.error("A part of the console could not end", { error });
      }
    }
  }
}

let container: ServiceContainer | null = null;

function current(): ServiceContainer {
  if (!container) throw new Error("The console is not running.");
  return container;
}

/**
 * Look services up when you use them, never in a constructor: some need each other. After the console's end they still
 * answer, for components that are just being taken away.
 */
export const services = new Proxy({} as Services, { get: (_, name) => current().get(name as Name) });

/** For services of the console's second script: nothing until that has come, so none of its screens has opened yet. */
export function findService<N extends Name>(name: N): Services[N] | undefined {
  return current().has(name) ? services[name] : undefined;
}

/** Runs when the console ends: removes listeners, stops timers, cancels requests. */
export function onConsoleEnd(cleanup: () => void): void {
  current().addCleanup(cleanup);
}

export function isConsoleRunning(): boolean {
  return container !== null && !container.hasEnded;
}

/** Answers the function that ends the services. An app may bring some of its own, such as its router. */
export function startServices(own: Makers = {}): () => void {
  const started = new ServiceContainer(own);
  if (isConsoleRunning()) container!.dispose();
  container = started;
  return () => {
    if (!started.hasEnded) started.dispose();
  };
}
