/*
 * Decides whether a hint is still to be shown, and records that it was. The session holds what the
 * service counts as seen and what was hidden here; recording changes the session at once, then the
 * service's reply replaces the seen list.
 */
import { post } from "../../core/api/request";
import { NUX_KEYS } from "../constants/hints";
import { accountSession, changeSession } from "./account_session";

/** The screens that explain posts of several pages count as one. */
const MULTIPAGE_HINTS = ["addMultipageNux", "annotateMultipageNux", "editActivityMultipageNux"];
const hintOf = (key: string) => (MULTIPAGE_HINTS.includes(key) ? "MULTIPAGE" : key);

export function shouldShowFeatureNux(key: string): boolean {
  const { seenFeatureNux, hiddenHints } = accountSession;
  const hint = hintOf(key);
  // Without a list from the service, any `hiddenHints` array holds back all hints, even an empty
  // one.
  if (!seenFeatureNux) return !hiddenHints;
  return !seenFeatureNux.includes(hint) && !hiddenHints?.includes(hint);
}

export function addSeenFeatureNux(key: string): void {
  const { seenFeatureNux, hiddenHints } = accountSession;
  const hint = hintOf(key);
  const isShownOnce = Object.hasOwn(NUX_KEYS, hint);
  // A repeated hint outside `NUX_KEYS` ends here and isn't posted again.
  if (!isShownOnce && hiddenHints?.includes(hint)) return;
  if (isShownOnce) {
    changeSession({
      seenFeatureNux: seenFeatureNux && [...seenFeatureNux, hint],
      hiddenHints: hiddenHints ?? [],
    });
  } else {
    changeSession({ hiddenHints: [...(hiddenHints ?? []), hint] });
  }
  post<{ nux_flags: string[] }>(
    "/api/person/add_seen_feature_nux",
    { seen_feature: hint },
    { onlyNow: true },
  ).then(
    ({ nux_flags }) => changeSession({ seenFeatureNux: nux_flags }),
    // At worst the hint comes again.
    () => {},
  );
}
