/*
 * Keeps a sign-up activity and saves it for a class, first with an id that the service doesn't
 * have, then with one from the demo data. Neither is kept afterwards, but only the second sets the
 * mark in the session.
 */
import { expect, test } from "vitest";
import { demoActivityId } from "../../../service/activities/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { accountSession } = await import("./account_session");
const { findSignupActivity, keepSignupActivity } = await import("./signup_activity");
const { saveSignupActivity } = await import("./save_signup_activity");

test("the activity that somebody has signed up with waits for their class, and is offered once", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  // The service's refusal of this id suggests "cancel", which makes `saveSignupActivity` drop the
  // activity instead of keeping it for another try.
  keepSignupActivity({ promptId: "prompt.gone", shareToken: "token" });
  await saveSignupActivity(DEMO.room12);
  expect([findSignupActivity(), accountSession.hasSavedSignupActivity]).toEqual([undefined, false]);

  const activity = { promptId: demoActivityId("weather"), shareToken: "token" };
  keepSignupActivity(activity);
  expect(findSignupActivity()).toEqual(activity);
  await saveSignupActivity(DEMO.room12);
  expect([findSignupActivity(), accountSession.hasSavedSignupActivity]).toEqual([undefined, true]);
});
