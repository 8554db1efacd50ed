/*
 * Fills the account store and checks how its fields are renamed on their way to the analytics.
 */
import { runInAction } from "mobx";
import { expect, test, vi } from "vitest";
import { accountStore } from "../account/account_store";
import type { AuthUser } from "../records/account";
import { setAnalyticsUser } from "./analytics";
import { trackUser } from "./user_tracking";

// With `spy` the real functions still run, and their calls are noted.
vi.mock("./analytics", { spy: true });

test("reports know people by names of their own, whatever the store calls them", () => {
  runInAction(() => {
    accountStore.status = "AUTHED_USER";
    accountStore.currentRole = "teacher";
    accountStore.authUser = { person_id: "person.1", org_teaches_orgs_ids: ["org.1"] } as AuthUser;
  });
  // An autorun runs once as it is made, so it can be stopped right away.
  const stop = trackUser();
  stop();
  expect(setAnalyticsUser).toHaveBeenLastCalledWith("person.1", {
    authStatus: "AUTHED_USER",
    authUserId: "person.1",
    authRole: "teacher",
    authClassId: undefined,
    authUserOrgIds: ["org.1"],
  });
});
