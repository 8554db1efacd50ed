/*
 * Checks the share written beside each stage, down to the third row, where nothing was sent and a
 * division by zero must still read as 0%.
 */
import { expect, test } from "vitest";
import { verificationStages } from "./stages";

test.each([
  [1000, 500, 250, ["100%", "50%", "25% (50%)"]],
  [200, 1, 1, ["100%", "1%", "1% (100%)"]],
  [0, 0, 0, ["100%", "0%", "0% (0%)"]],
])("%i sent, %i clicked, %i verified", (sent, clicked, verified, shares) => {
  const stages = verificationStages({
    total_verification_emails_sent: sent,
    total_verification_links_clicked: clicked,
    total_accounts_verified: verified,
  });
  expect(stages.map(({ share }) => share)).toEqual(shares);
});
