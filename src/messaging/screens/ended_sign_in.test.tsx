/*
 * Renders `EndedSignIn` against a test service whose sessions are gone, and checks that its cover
 * outlasts the alert.
 */
import { runInAction } from "mobx";
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

/**
 * Has to finish before the imports below, which is why they are dynamic: static ones would load
 * their modules first.
 */
const { kivora, alerts } = await startTestConsole();
const { createRoot } = await import("react-dom/client");
const { messagingGraphqlClient } = await import("../../core/api/messaging_graphql_client");
const { openAccount } = await import("../../core/account/open_account");
const { EndedSignIn } = await import("./ended_sign_in");

test("once the sign-in has ended, messages stay hidden when the question to sign in again makes room for another", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  const page = document.body.appendChild(document.createElement("main"));
  createRoot(page).render(<EndedSignIn />);
  // With no session left, the component's own request fails, and that answer is what raises the
  // alert.
  kivora.service.db.run("DELETE FROM session");
  // Set by hand in place of a refused request; it starts the effect that asks the service.
  runInAction(() => (messagingGraphqlClient.isRefused = true));
  // Here each goes at once.
  await expect.poll(() => alerts).toHaveLength(1);
  expect(page.children).toHaveLength(1);
});
