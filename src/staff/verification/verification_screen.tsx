/*
 * Shows staff how many accounts get from the verification mail to a confirmed address. The
 * controller requests the totals and `Show` hands them to `Chart`, which has `verificationStages`
 * turn them into columns with a count, a share and a bar. The bars are scaled against the largest
 * count, while the shares come finished from the stages.
 */
import type { CSSProperties } from "react";
import { Show } from "../../console/elements/show";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { VerificationTotals } from "../../core/records/staff_accounts";
import { Loaded } from "../../core/store/loaded";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { amount } from "../frame/texts";
import { verificationStages } from "./stages";
import styles from "./verification_screen.module.css";

class Verification extends ScreenController {
  readonly totals = new Loaded(() =>
    get<VerificationTotals>("/api/admin/dashboard/account_verification_stats"),
  );
}

function VerificationScreen({ controller }: { controller: Verification }) {
  return (
    <StaffPage>
      <Show loaded={controller.totals}>{(totals) => <Chart {...totals} />}</Show>
    </StaffPage>
  );
}

function Chart(totals: VerificationTotals) {
  const stages = verificationStages(totals);
  // The 1 keeps the division for the bars from being 0 / 0 when all counts are 0. Counts of 200,
  // 50 and 20 give heights of 1, 0.25 and 0.1.
  const most = Math.max(1, ...stages.map(({ count }) => count));
  return (
    <figure id="verification_success_chart" className={styles.chart}>
      <figcaption>Account Verification Data</figcaption>
      <ul className={styles.columns}>
        {stages.map(({ title, count, share }) => (
          <li key={title}>
            <span className={styles.space}>
              {share}
              <span className={styles.bar} style={{ "--height": count / most } as CSSProperties} />
            </span>
            <strong>{amount(count)}</strong>
            {title}
          </li>
        ))}
      </ul>
    </figure>
  );
}

export default defineScreen(Verification, VerificationScreen, {
  frame: staffFrame("Account Verification Stats Dashboard"),
});
