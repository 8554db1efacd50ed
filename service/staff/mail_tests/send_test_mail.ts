/*
 * Makes the mails of the wanted type, sends them and notes the deed. A maker either returns its
 * mails or puts them into the outbox itself and returns nothing, so only the outbox tells whether
 * any went out.
 */
import { gone, overtaken } from "../../http/errors";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { TestMailRequest } from "./request";
import { TEST_MAILS } from "./test_mails";

export function sendTestMail(request: StaffRequest): void {
  const { service, parameters } = request;
  const type = parameters.text("test_type");
  // Own keys only: a plain lookup would also find inherited names such as toString.
  if (!Object.hasOwn(TEST_MAILS, type)) throw gone("Kivora has no such mail.", type);
  const { outbox } = service;
  // Remembered for the check below, which relies on the outbox putting a new mail first.
  const [latest] = outbox.mails;
  const given = new TestMailRequest(request);
  for (const { to, ...words } of TEST_MAILS[type as keyof typeof TEST_MAILS](given) ?? []) {
    if (to) outbox.send({ to, ...words });
  }
  if (outbox.mails[0] === latest) {
    throw overtaken("Nobody gets this mail.", "Those whom it is for have no email address.");
  }
  noteDeed(request, given.subjectId, `was sent the mail "${type}"`);
}
