/*
 * Sends one mail with a newly made link for confirming an address.
 */
import { newVerificationLink } from "../../accounts/verification_mails";
import type { PersonRow } from "../../people/rows";
import type { Service } from "../../service";

/** Asks somebody to confirm their address, or asks once more. */
export function mailVerification(
  service: Service,
  { person_id, email }: Pick<PersonRow, "person_id"> & { email: string },
  isReminder: boolean,
): void {
  // The type demands an address, so callers rule out a missing one first. A reminder differs only
  // in its subject.
  service.outbox.send({
    to: email,
    subject: isReminder ? "Please don't forget to confirm your email address" : "Confirm your email address",
    text: "Please confirm your address with the link below.",
    link: newVerificationLink(service, person_id),
  });
}
