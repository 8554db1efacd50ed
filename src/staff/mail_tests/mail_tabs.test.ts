/*
 * Checks through a real form that mailParams trims an optional value or drops it when blank, while
 * a required one goes out as typed.
 */
import { expect, test } from "vitest";
import { MAIL_TABS, mailParams } from "./mail_tabs";

test("an optional box is sent trimmed, and not at all when it is blank", () => {
  const [form] = MAIL_TABS.find(({ title }) => title === "Password Updated")!.forms;
  const send = (admin_id_or_email: string) =>
    mailParams(form!, { person_id_or_email: " a ", admin_id_or_email });
  expect(send("  ")).toEqual({ person_id_or_email: " a " });
  expect(send(" b ")).toEqual({ person_id_or_email: " a ", admin_id_or_email: "b" });
});
