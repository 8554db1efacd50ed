import { expect, test } from "vitest";
import { DEMO } from "../../service/school/demo";
import { startTestPage } from "../core/store/test_page";

const kivora = await startTestPage();
const { accountStore } = await import("../core/account/account_store");
const { watchUnsentMessages } = await import("./unsent_messages");

const KEY = "messaging:draftText:person.a:conv.b";
const signIn = (personId: string, authToken = kivora.as(personId).token) =>
  accountStore.login({ personId, authToken });

test("unsent words outlive reloads and failures, but no change of person", async () => {
  localStorage.setItem(KEY, '"Hi"');
  const end = watchUnsentMessages();
  await signIn(DEMO.teacher);
  await signIn(DEMO.teacher);
  expect(localStorage.getItem(KEY)).toBe('"Hi"');
  await signIn(DEMO.family);
  expect(localStorage.getItem(KEY)).toBeNull();

  localStorage.setItem(KEY, '"Hi"');
  await accountStore.logout();
  expect(localStorage.getItem(KEY)).toBeNull();
  end();
});
