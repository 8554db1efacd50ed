import type { VerificationTotals } from "../../core/records/staff_accounts";

interface Stage {
  title: string;
  count: number;
  /** How many of the earlier ones have come so far. */
  share: string;
}

/** From the mail to the confirmed address. */
export function verificationStages(totals: VerificationTotals): Stage[] {
  const sent = totals.total_verification_emails_sent;
  const clicked = totals.total_verification_links_clicked;
  const verified = totals.total_accounts_verified;
  return [
    { title: "total emails sent", count: sent, share: "100%" },
    { title: "total links clicked", count: clicked, share: share(clicked, sent) },
    {
      title: "total accounts verified",
      count: verified,
      share: `${share(verified, sent)} (${share(verified, clicked)})`,
    },
  ];
}

function share(part: number, whole: number): string {
  return `${whole ? Math.round((part / whole) * 100) : 0}%`;
}
