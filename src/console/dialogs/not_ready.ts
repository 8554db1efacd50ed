import { openAlert } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** What callers may do with a dialog whose feature they don't know. */
export type Opened<Result = unknown> = Pick<
  OpenDialog<Result>,
  "result" | "closed" | "isTakenAway" | "dismiss" | "takeAway"
>;

/** For a dialog whose feature is still to come. Nobody decides anything in it: it ends as when the page is left. */
export function notReady(): Opened<never> {
  const ok = { text: "OK", tone: "NEUTRAL", testId: ":alert-confirm-button", autoFocus: true } as const;
  const alert = openAlert({ title: "This page isn't ready yet." }, { ok });
  const takeAway = () => alert.takeAway();
  return {
    result: alert.closed.then(() => undefined),
    closed: alert.closed,
    isTakenAway: true,
    dismiss: takeAway,
    takeAway,
  };
}
