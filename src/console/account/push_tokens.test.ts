/*
 * Follows a push token through sign-in and sign-out with a faked native app. The bridge answers
 * from a table of prepared replies, while the requests go on to the test service, whose
 * `push_token` table shows the outcome.
 */
import { expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

const { kivora } = await startTestConsole();
const { NativeBridge } = await import("../../core/host/native_bridge");
const { watchPushToken } = await import("../../core/host/push_tokens");
const { signOut } = await import("./sign_out");
const { openAccount } = await import("../../core/account/open_account");

test("the app's token follows whoever is signed in, and ends with them", async () => {
  const { db } = kivora.service;
  const tokens = () =>
    db.all<{ token: string; person_id: string }>("SELECT token, person_id FROM push_token ORDER BY token");
  db.run("DELETE FROM push_token");
  db.put("push_token", { token: "old", person_id: DEMO.teacher, kind: "gcm" });
  const replies: Record<string, object> = {
    checkPushToken: { tokenType: "fcm", newToken: "new", oldToken: "old" },
    doSignOut: { tokenType: "fcm", token: "new" },
  };
  // Only actions with a prepared reply count as sendable. Without `doSignOut` among them,
  // `signOut` would return before it asks the app for its token.
  vi.spyOn(NativeBridge, "canSendMessage").mockImplementation(({ action }) => action in replies);
  vi.spyOn(NativeBridge, "sendMessage").mockImplementation(({ action }) =>
    Promise.resolve(replies[action] as never),
  );
  const addresses: string[] = [];
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (address: string, init?: RequestInit) => {
    // Notes the address and still forwards the request, so that the rows in the table really
    // change.
    if (address.includes("_token")) addresses.push(address);
    return fetch(address, init);
  });

  const stop = watchPushToken();
  const { token } = kivora.as(DEMO.teacher);
  await openAccount({ personId: DEMO.teacher, authToken: token, role: "teacher" });
  await expect.poll(tokens).toEqual([{ token: "new", person_id: DEMO.teacher }]);
  await signOut();
  // `signOut` doesn't wait for the app's reply or for the request that follows it, so the empty
  // table has to be polled for.
  await expect.poll(tokens).toEqual([]);
  stop();
  expect(addresses).toEqual([
    "/api/auth/register_gcm_token",
    "/api/auth/unregister_gcm_token",
    "/api/auth/unregister_gcm_token",
  ]);
});
