import {
  createContext,
  createElement,
  lazy,
  Suspense,
  useContext,
  useState,
  type ComponentType,
  type JSX,
} from "react";
import { isOnline, noteLostReply } from "../network/lost_line";
import { pause } from "../network/pause";
import { lookForNewerBuild } from "./newer_build";
import { whenIdle } from "./when_idle";

/** What lies between the tries. Together they outlast a line that breaks for some seconds. */
const PAUSES_MS = [250, 500, 1000, 2000, 4000];
const LONG_PAUSE_MS = 15_000;

/**
 * Fetches a script that the page needs only now: `loadOnDemand(() => import("./screen"))`. A connection that was away for
 * a moment gets time to come back; a script that a newer build has taken away never does. The address stays the same: from
 * another one the script would run beside the one that others import, and many modules share a file, of which `load` alone
 * knows the right one.
 */
export async function loadOnDemand<Module>(load: () => Promise<Module>): Promise<Module> {
  for (const milliseconds of PAUSES_MS) {
    try {
      return await load();
    } catch (error) {
      noteLostReply();
      if (await lookForNewerBuild()) throw error;
      await pause(milliseconds);
    }
  }
  return load();
}

/** For what the page can do without, or can't begin without: it comes as soon as it can, and never fails. */
export async function waitForScript<Module>(load: () => Promise<Module>): Promise<Module> {
  for (;;) {
    try {
      return await load();
    } catch {
      await pause(LONG_PAUSE_MS);
    }
  }
}

/** Scripts that the page will need sooner or later, each with who is likely to need it. */
const announced = new Map<() => Promise<unknown>, () => boolean>();
const everybody = () => true;
/** Wakes whoever fetches them. */
let noteAnnouncement = () => {};

/**
 * Announces a script, and answers what fetches it. Browsers take a moment even for a script that they have, in which
 * they may draw the page; so whoever asks again gets what came the first time. `isLikely` spares most people what only
 * few ever open: it comes when they do.
 */
export function scriptOnDemand<Module>(
  load: () => Promise<Module>,
  isLikely = everybody,
): () => Promise<Module> {
  let script: Promise<Module> | undefined;
  const forget = (error: unknown) => {
    script = undefined;
    throw error;
  };
  const fetchScript = () => (script ??= loadOnDemand(load).catch(forget));
  announced.set(fetchScript, isLikely);
  noteAnnouncement();
  return fetchScript;
}

/** By then React has shown that a script didn't come, also where nobody is told. */
const FORGET_FAILURE_MS = 1000;
const failures = new Set<() => void>();

/** Whoever waited for a script hears that it didn't come, and may want it again at once. */
export function forgetFailures(): void {
  for (const forget of failures) forget();
}

/**
 * Whether somebody above tells of a part that doesn't come, or offers another try. Any other part is only missing until it
 * comes, and the page around it stays.
 */
export const IsMissed = createContext(false);

type LazyComponent<Props> = ((props: Props) => JSX.Element) & { fetch: () => Promise<unknown> };

/**
 * A component that comes in a script of its own, when it is first drawn or when somebody calls `fetch`. React would
 * remember for ever that the script didn't come; here it is asked for again when the component is next wanted.
 */
export function lazyComponent<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
  isLikely = everybody,
): LazyComponent<Props> {
  const fetch = scriptOnDemand(async () => {
    const script = await load();
    // After a wait React lets people look at what stands in for it for a while, so who needn't wait mustn't.
    Content = script.default;
    return script;
  }, isLikely);
  const Patient = lazy(() => waitForScript(fetch)) as unknown as ComponentType<Props>;
  const makeImpatient = () => {
    const Late = lazy(() =>
      fetch().catch((error: unknown) => {
        const forget = () => {
          failures.delete(forget);
          if (Impatient === Late) Impatient = makeImpatient();
        };
        // Not yet: React draws a failed part once more before it gives up, and would ask for ever.
        failures.add(forget);
        setTimeout(forget, FORGET_FAILURE_MS);
        throw error;
      }),
    ) as unknown as ComponentType<Props>;
    return Late;
  };
  let Impatient = makeImpatient();
  let Content: ComponentType<Props> | undefined;
  function LazyComponent(props: Props) {
    const isMissed = useContext(IsMissed);
    // What is on show mustn't begin anew when the script has come.
    const [Drawn] = useState(() => Content ?? (isMissed ? Impatient : Patient));
    // Who waits for this part needn't wait for those within it.
    return createElement(IsMissed, { value: false }, createElement(Drawn, props));
  }
  return Object.assign(LazyComponent, { fetch });
}

/**
 * A component for whose script nobody waits long: should it be out of reach, a simpler one that is there already takes its
 * place, for as long as it is on show. The next one asks for the script again.
 */
export function lazyOr<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
  StandIn: ComponentType<Props>,
): (props: Props) => JSX.Element {
  const makeNext = () =>
    lazy(() =>
      load().catch(() => {
        Next = makeNext();
        return { default: StandIn };
      }),
    ) as unknown as ComponentType<Props>;
  let Next = makeNext();
  return function LazyOrStandIn(props) {
    // Kept above what waits, or the wait would begin anew with each failure.
    const [Drawn] = useState(() => Next);
    return createElement(Suspense, null, createElement(Drawn, props));
  };
}

/**
 * Fetches the announced scripts one after the other while nobody waits for anything, so that every part of the page
 * opens at once, offline too. The screen on show has announced its own last, and gets them first. Goes on when the
 * editor or another late script announces more.
 */
export async function fetchScriptsWhenIdle(): Promise<never> {
  const asked = new Set<() => Promise<unknown>>();
  let isCacheFilled = false;
  for (;;) {
    await new Promise<void>((resolve) => whenIdle(resolve));
    // While the connection is lost all would fail one after the other, and be missing when it is lost again.
    if (!isOnline()) {
      await new Promise((resolve) => window.addEventListener("online", resolve, { once: true }));
    }
    const wanted = [...announced].findLast(([script, isLikely]) => !asked.has(script) && isLikely());
    if (wanted) {
      const [load] = wanted;
      asked.add(load);
      // Whoever needs it later hears of the failure.
      await load().catch(() => {});
    } else if (!isCacheFilled) {
      isCacheFilled = true;
      await fillCache();
    } else {
      await new Promise<void>((resolve) => (noteAnnouncement = resolve));
    }
  }
}

/** What takes much memory once it runs is only kept by the browser. The page's head names it: see vite.config.ts. */
async function fillCache(): Promise<void> {
  for (const { content } of document.querySelectorAll<HTMLMetaElement>("meta[name=later]")) {
    await fetch(content)
      .then((file) => file.blob())
      .catch(() => {});
  }
}
