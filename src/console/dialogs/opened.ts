import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** What callers may do with a dialog whose feature they don't know. */
export type Opened<Result = unknown> = Pick<
  OpenDialog<Result>,
  "result" | "closed" | "isTakenAway" | "dismiss" | "takeAway"
>;
