import { navService } from "../console/navigation/nav_service";
import type { OpenDialog } from "../design/dialogs/open_dialog";

type AnyDialog = Pick<OpenDialog<never>, "closed" | "isTakenAway">;

let openDialogs = 0;
let isOutdated = false;

/**
 * Dialogs of a class open each other. What they change shows on the screen behind them when the first of them has
 * closed: it opens anew then, once.
 */
export function refreshScreenAfter(dialog: AnyDialog): void {
  openDialogs++;
  void dialog.closed.then(() => {
    openDialogs--;
    if (openDialogs) return;
    const isDue = isOutdated && !dialog.isTakenAway;
    isOutdated = false;
    if (isDue) navService.refresh();
  });
}

/** Something has changed that the screen doesn't follow by itself. */
export function noteOutdatedScreen(): void {
  isOutdated = true;
}
