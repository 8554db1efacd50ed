/*
 * Signs a demo teacher in and out, and checks that the trace of Google in local storage goes, too.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole();
const { signOut } = await import("../../console/account/sign_out");
const { openAccount } = await import("../../core/account/open_account");
const { signOutOfGoogleToo } = await import("./google_sign_out");
signOutOfGoogleToo();

test("who signs out is forgotten at Google, too", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  localStorage.setItem("_guid", "google.7");
  await signOut();
  // The Google part runs on after its callback has returned, so the result is polled for.
  await expect.poll(() => localStorage.getItem("_guid")).toBeNull();
});
