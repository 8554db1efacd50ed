/*
 * Gathers what happens on the page into one list and sends it as a batch, every 30 seconds and
 * when the page is left. Navigations, GraphQL requests, performance entries and, if wanted, clicks
 * all pass through `record`, which adds the page address and the user. Session replays go their
 * own way, through the same collector but not through the list.
 */
import { identity } from "../api/exchange";
import { buildSettings } from "../build_settings";
import { queryPreservingHistory } from "../routing/history";
import { Collector } from "./collector";
import { hideSecrets, scrubGraphqlBody, scrubUrl } from "./scrubbing";
import { getVisitorId, isInSample } from "./visitor";

interface MonitoringOptions {
  environment: string;
  tracksInteractions: boolean;
  sessionReplaySampleRate: number;
  context: Record<string, unknown>;
}

const SEND_INTERVAL_MS = 30_000;
const GRAPHQL_PATH = "/kv2_gql";

/** Loaded only for the sessions that are watched. */
export function startMonitoring({ tracksInteractions, ...options }: MonitoringOptions): void {
  const collector = new Collector(buildSettings.monitoring);
  const { applicationId } = buildSettings.monitoring;
  const { release } = buildSettings;
  const session = {
    service: "kivora-frontend",
    applicationId,
    release,
    sessionId: getVisitorId(),
    ...options,
  };
  let events: unknown[] = [];

  // Address and user are read anew for each event, so a batch may span several screens. `view`,
  // `user` and `context` come after the details and win over details of the same name.
  function record(type: string, details: Record<string, unknown>): void {
    const { href } = window.location;
    const { referrer } = document;
    events.push({
      type,
      at: Date.now(),
      ...details,
      view: { url: scrubUrl(href), referrer: referrer && scrubUrl(referrer) },
      user: { id: identity().personId },
      context: {
        ...options.context,
        originalViewUrl: hideSecrets(href),
        originalViewReferrer: referrer ? hideSecrets(referrer) : undefined,
      },
    });
  }

  function send(): void {
    if (!events.length) return;
    // The collector turns the record into text before it first waits, so the list can be replaced
    // right after. A batch that fails to arrive is not sent again.
    collector.send("events", { ...session, events });
    events = [];
  }

  record("view", {});
  queryPreservingHistory.listen(() => record("view", {}));
  watchRequestBodies((url, body) => record("request", { url: scrubUrl(url), ...scrubGraphqlBody(body) }));
  watchPerformance("resource", ({ name, duration }) => {
    // Sending a batch is itself a resource the browser reports. Without this check each batch
    // would put an event into the next, and an idle page would never fall silent.
    if (!name.startsWith(buildSettings.monitoring.url)) record("resource", { url: scrubUrl(name), duration });
  });
  // What screens measure themselves.
  watchPerformance("measure", ({ name, duration }) => record("timing", { name, duration }));
  watchPerformance("longtask", ({ duration }) => record("longtask", { duration }));
  if (tracksInteractions) watchClicks((target) => record("click", { target }));

  setInterval(send, SEND_INTERVAL_MS);
  window.addEventListener("pagehide", send);

  // Its recorder is larger than all the rest of this.
  if (isInSample(options.sessionReplaySampleRate)) {
    // `deliver` instead of `send`, as it lets the recorder learn whether a part has arrived.
    void import("./session_replay").then(({ SessionReplay }) =>
      new SessionReplay((part, { outlivesPage }) =>
        collector.deliver("replays", { ...session, ...part }, { outlivesPage }),
      ).start(),
    );
  }
}

function watchPerformance(type: string, heard: (entry: PerformanceEntry) => void): void {
  // `buffered` also hands over entries from before this code was loaded, such as the page's first
  // resources.
  new PerformanceObserver((list) => list.getEntries().forEach(heard)).observe({ type, buffered: true });
}

/** Browsers tell how long a request took, not what it asked. */
function watchRequestBodies(heard: (url: string, body: string) => void): void {
  const { fetch } = window;
  // The caller's arguments go on unchanged. Only a text body given in `init` is heard; one carried
  // inside a `Request` is not.
  window.fetch = (input, init) => {
    const url = new URL(input instanceof Request ? input.url : input, window.location.href);
    if (url.pathname === GRAPHQL_PATH && typeof init?.body === "string") heard(url.href, init.body);
    return fetch(input, init);
  };
}

/** Names the control, never what somebody wrote into it. */
function watchClicks(heard: (target: string) => void): void {
  document.addEventListener(
    "click",
    ({ target }) => {
      // A click on an icon within a button counts for the nearest element around it that has a
      // test id; without one, nothing is recorded.
      const control = target instanceof Element ? target.closest("[data-testid]") : null;
      if (control) heard(control.getAttribute("data-testid")!);
    },
    { capture: true, passive: true },
  );
}
