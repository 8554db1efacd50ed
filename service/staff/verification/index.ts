/*
 * Serves staff the totals of the mails that ask people to confirm their address, and fills the
 * demo with such mails. Both work on verification_mail, where one person can have several rows.
 */
import type { VerificationTotals } from "../../../src/core/records/staff_accounts";
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff, type StaffRequest } from "../rights";
import { makeDemoMails } from "./demo_mails";

/** How many of those who were asked to confirm their address have done so. */
export const verification: Subsystem = {
  makeDemoData: makeDemoMails,

  addRoutes(api) {
    api.get("/api/admin/dashboard/account_verification_stats", person, forStaff(verificationTotals));
  },
};

function verificationTotals({ db }: StaffRequest): VerificationTotals {
  // Mails and clicks count rows, accounts count people: somebody with three mails, two of them
  // clicked and one completed, adds 3, 2 and 1. An empty table still gives one row of zeros.
  return db.get<VerificationTotals>(
    `SELECT count(*) AS total_verification_emails_sent,
       count(click_date) AS total_verification_links_clicked,
       count(DISTINCT CASE WHEN complete_date IS NOT NULL THEN person_id END) AS total_accounts_verified
     FROM verification_mail`,
  )!;
}
