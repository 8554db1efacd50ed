import { lazy, type ComponentType } from "react";

const RETRIES = 3;

/**
 * Fetches a script that the page needs only now: `loadOnDemand(() => import("./screen"))`. Some browsers remember that
 * an address has failed, so each further attempt asks for another one.
 */
export async function loadOnDemand<Module>(load: () => Promise<Module>): Promise<Module> {
  let failure: unknown;
  try {
    return await load();
  } catch (error) {
    failure = error;
  }
  const address = /https?:\/\/\S+\.js/.exec(String(failure as Error))?.[0];
  for (let retry = 1; retry <= RETRIES; retry++) {
    try {
      const nextAddress = `${address}?cache-bust=true&retry=${retry}`;
      return await (address ? (import(/* @vite-ignore */ nextAddress) as Promise<Module>) : load());
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

/** A component that comes in a script of its own, when it is first drawn. */
export function lazyComponent<Props>(load: () => Promise<{ default: ComponentType<Props> }>) {
  return lazy(() => loadOnDemand(load));
}
