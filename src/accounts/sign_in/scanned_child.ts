import type { ScannedChild } from "../../console/scan/connect_child";
import { clearWithUser } from "../../core/store/user_data";

/** As long as it takes to remember a password. Then somebody else may sit there. */
const LIVES_MS = 10 * 60_000;

export interface Scan {
  child: ScannedChild;
  name: string;
}

let kept: (Scan & { until: number }) | undefined;

/**
 * Whom the sheet names that somebody has scanned to get a family account. Those who turn out to have one are asked about the
 * child after their sign-in. No address and no storage may hold it: whoever has the code sees the child's journal.
 */
export const scannedChild = {
  keep(scan: Scan): void {
    kept = { ...scan, until: Date.now() + LIVES_MS };
  },

  forget(): void {
    kept = undefined;
  },

  take(): Scan | undefined {
    const scan = kept;
    kept = undefined;
    return scan && Date.now() < scan.until ? scan : undefined;
  },
};

clearWithUser({ clearUserData: scannedChild.forget });
