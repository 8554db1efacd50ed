/**
 * A learning platform puts into the address a signed message that says who comes. Whoever reads it could come in that
 * person's place, so it leaves the address before anything looks there: logs, reports and the browser's history.
 */
let message: Record<string, string> = {};

const { pathname, search, hash } = globalThis.location ?? {};
if (hash?.startsWith("#/lti/login")) {
  const [route, own = ""] = hash.split("?");
  message = Object.fromEntries(new URLSearchParams(`${search.slice(1)}&${own}`));
  window.history.replaceState(window.history.state, "", `${pathname}${route}`);
}

/** It counts once; a reload finds none. */
export function takeLaunchMessage(): Record<string, string> {
  const taken = message;
  message = {};
  return taken;
}
