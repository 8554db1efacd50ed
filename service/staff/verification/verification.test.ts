/*
 * Reads the staff statistics over HTTP before and after a parent signs up, and checks what was
 * added: one mail, then one click and one verified account, although the same token is posted
 * twice.
 */
import { expect, test } from "vitest";
import type { VerificationTotals } from "../../../src/core/records/staff_accounts";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();

test("a mail counts once, however often its link is opened", async () => {
  const totals = async () => {
    const { response } = await kivora
      .as(DEMO.staff)
      .get<VerificationTotals>("/api/admin/dashboard/account_verification_stats");
    return [
      response.total_verification_emails_sent,
      response.total_verification_links_clicked,
      response.total_accounts_verified,
    ];
  };
  const before = await totals();
  // The demo data may count for something already, so the first reading is subtracted place by
  // place. If the mails stood at 5 and now stand at 6, the first place is 1.
  const added = async () => (await totals()).map((count, place) => count - before[place]!);
  const { response } = await kivora.visitor.post("/api/person/parent/create", {
    email: "new@school.test",
    password: DEMO_PASSWORD,
    first_name: "Ida",
    last_name: "Berg",
    data_protection_requirements: ["terms_of_service", "privacy_policy"],
  });
  expect(await added()).toEqual([1, 0, 0]);
  const token = kivora.service.outbox.to("new@school.test")!.link!.split("verification_token=")[1]!;
  const reader = kivora.as(response.person.person_id);
  for (let times = 0; times < 2; times++) await reader.post("/api/person/verify_email", { token });
  expect(await added()).toEqual([1, 1, 1]);
});
