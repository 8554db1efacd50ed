/*
 * Shows what a transfer would do to each address, grouped by outcome, and carries it out once
 * confirmed. The summary comes ready-made from the opener; a table gives each of its lists a
 * heading and sometimes advice, and empty lists are left out. Only the people in the first two
 * groups can be moved, and their ids go to transferTeachers, while the other groups merely explain
 * why nothing happens. The dialog closes with true only after a successful transfer.
 */
import { type ReactNode } from "react";
import { ModalHeader } from "../../../console/elements/modal_header";
import { Waiting } from "../../../console/paged_dialog/paged_dialog";
import type { TransferSummary } from "../../../core/records/school_people";
import { Button } from "../../../design/core/button";
import { DialogActions, DialogContent } from "../../../design/core/dialog";
import { useOneAtATime } from "../../../core/utils/one_at_a_time";
import { tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import styles from "../people.module.css";
import { StaysBehind, SupportLink } from "../support_link";
import { transferTeachers } from "../transfer_teachers";

interface Group {
  /**
   * A function, because the wording depends on the count. It is called for lists with at least one
   * entry, so no text has to cover zero.
   */
  heading: (count: number) => ReactNode;
  /**
   * Advice under the addresses, left out where the administrator has nothing further to do.
   */
  below?: ReactNode;
}

/**
 * Shared by the two groups with unaccepted domains, with and without an account.
 */
const ADD_DOMAINS = (
  <>
    If these email domain(s) are valid for your school or district, please contact <SupportLink /> to add
    them.
  </>
);

/**
 * Ends without punctuation, since one group adds just a colon and the other goes on with "and do
 * not have an existing Kivora account:". A count of 1 gives "1 teacher has an email domain that is
 * not", a count of 3 "3 teachers have email domains that aren't".
 */
const wrongDomain = (count: number) =>
  `The following ${count} teacher${count === 1 ? " has an email domain that is not" : "s have email domains that aren't"} valid for your school or district`;

/** What would become of the addresses, in the order in which one reads it. */
const GROUPS: Record<keyof TransferSummary, Group> = {
  teachers_to_be_added_to_first_org: {
    // A single teacher is named without a number: 1 gives "The following teacher will be moved", 3
    // gives "The following 3 teachers will be moved".
    heading: (count) => (
      <>
        The following {count === 1 ? "teacher" : `${count} teachers`} will be moved to your school account.{" "}
        <StaysBehind />
      </>
    ),
  },
  teachers_to_be_added_to_subsequent_org: {
    heading: (count) =>
      count === 1
        ? "The following teacher is associated with other schools, but will still be added to your school account. Their classes and students will NOT be moved to your school account."
        : `The following ${count} teachers are associated with other schools, but will still be added to your school account. Their classes and students will NOT be moved to your school account.`,
  },
  teachers_with_valid_domain_already_in_org: {
    heading: (count) =>
      `The following ${count} teacher${count === 1 ? " is" : "s are"} already associated with your school:`,
  },
  teachers_without_valid_domain: { heading: (count) => `${wrongDomain(count)}:`, below: ADD_DOMAINS },
  teachers_without_valid_domain_with_no_account: {
    heading: (count) => `${wrongDomain(count)} and do not have an existing Kivora account:`,
    below: ADD_DOMAINS,
  },
  teachers_emails_with_no_account: {
    heading: (count) =>
      `The following ${count} teacher${count === 1 ? " does not have an existing Kivora account" : "s don't have existing Kivora accounts"}:`,
    below: "You can create accounts for these teachers on the Teachers tab or upload your class rosters.",
  },
  emails_of_others: {
    heading: (count) =>
      count === 1
        ? "The following address has a Kivora account whose owner isn't a teacher yet:"
        : `The following ${count} addresses have Kivora accounts whose owners aren't teachers yet:`,
    below: "Please let a teacher invite them to a class as a co-teacher first. Then you can add them here.",
  },
  unconfirmed_emails: {
    heading: (count) =>
      count === 1
        ? "The following address isn't confirmed yet:"
        : `The following ${count} addresses aren't confirmed yet:`,
    below:
      'Please ask the teachers to confirm them first. A new password by "Forgot Password" on the sign-in page does so, too.',
  },
  teachers_to_be_added_to_subsequent_org_blocked: {
    heading: (count) =>
      count === 1
        ? "The following teacher is associated with another school and cannot be added:"
        : `The following ${count} teachers are associated with other schools and cannot be added:`,
    below: (
      <>
        Please contact <SupportLink /> if a teacher is associated with the wrong school.
      </>
    ),
  },
};

interface ConfirmTransferProps {
  dialog: OpenDialog<boolean>;
  orgId: string;
  summary: TransferSummary;
}

/** Shows what a transfer does before it is done. */
export default function ConfirmTransfer({ dialog, orgId, summary }: ConfirmTransferProps) {
  const { isBusy, run } = useOneAtATime();
  // Just these two groups are transferable. If both are empty, the footer offers only "Ok", which
  // dismisses the dialog without a transfer.
  const ids = [
    ...summary.teachers_to_be_added_to_first_org,
    ...summary.teachers_to_be_added_to_subsequent_org,
  ].map(({ person_id }) => person_id);
  const transfer = async () => {
    const isDone = await run(() => transferTeachers(orgId, ids));
    // After a failure the dialog stays, and the groups come back in place of the waiting text.
    if (!isDone) return;
    await tell({ message: "You will be emailed when the teacher account transfer is complete" });
    // The model that opened this dialog closes its own on true. After a dismissal it stays open,
    // with the typed addresses still there.
    dialog.close(true);
  };
  return (
    <>
      <ModalHeader title="Confirm Add Teachers to School" />
      <DialogContent className={styles.form}>
        {isBusy ? (
          <Waiting>Processing...</Waiting>
        ) : (
          (Object.keys(GROUPS) as (keyof TransferSummary)[]).map((name) => {
            // Object.keys keeps the order in which GROUPS is written, so moving an entry there
            // moves its section on screen. Each list must be present in the summary, even if
            // empty, because its length is read without a check.
            const found = summary[name];
            const { heading, below } = GROUPS[name];
            return (
              found.length > 0 && (
                <section key={name}>
                  <p>{heading(found.length)}</p>
                  <ul className={styles.addresses}>
                    {found.map((teacher) => {
                      // Some lists hold bare addresses and others hold teacher records; either way
                      // the address is what gets printed.
                      const email = typeof teacher === "string" ? teacher : teacher.email;
                      return <li key={email}>{email}</li>;
                    })}
                  </ul>
                  {below && <p>{below}</p>}
                </section>
              )
            );
          })
        )}
      </DialogContent>
      <DialogActions>
        {ids.length ? (
          <Button variant="contained" color="secondary" disabled={isBusy} onClick={() => void transfer()}>
            Confirm and Add Teacher{ids.length === 1 ? "" : "s"}
          </Button>
        ) : (
          <Button variant="contained" onClick={() => dialog.dismiss()}>
            Ok
          </Button>
        )}
      </DialogActions>
    </>
  );
}
