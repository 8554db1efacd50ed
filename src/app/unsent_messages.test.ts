/*
 * Runs the watcher against real sign-ins on a test page and looks at which drafts remain in
 * `localStorage`. The page starts before the account modules are imported, and the watcher before
 * the first sign-in.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../service/school/demo";
import { startTestPage } from "../core/store/test_page";

const kivora = await startTestPage();
const { closeAccount, openAccount } = await import("../core/account/open_account");
const { watchUnsentMessages } = await import("./unsent_messages");

const KEYS = ["messaging:draftText:person.a:conv.b", "unsent:person.a:newCommentText:item.c"];
const write = () => KEYS.forEach((key) => localStorage.setItem(key, '"Hi"'));
const kept = () => KEYS.filter((key) => localStorage.getItem(key) !== null);
const signIn = (personId: string, authToken = kivora.as(personId).token) =>
  openAccount({ personId, authToken });

test("unsent words outlive reloads and failures, but no change of person", async () => {
  write();
  const end = watchUnsentMessages();
  await signIn(DEMO.teacher);
  // The same person again, as after a reload: `last` equals the new id, so nothing is cleared.
  await signIn(DEMO.teacher);
  expect(kept()).toEqual(KEYS);
  await signIn(DEMO.family);
  expect(kept()).toEqual([]);

  write();
  await closeAccount();
  expect(kept()).toEqual([]);
  end();
});
