// @vitest-environment jsdom
import { expect, onTestFinished, test } from "vitest";
import { accountStore } from "../core/account/account_store";
import { ApiError } from "../core/api/api_error";
import { dialogStack } from "../design/dialogs/open_dialog";
import { tellFailedAccount } from "./follow_account";

// Two errors come one after the other without a success between them; the count has to stay at
// one.
test("an alert about the account stays as long as no question has brought it, and goes then", async () => {
  onTestFinished(tellFailedAccount());
  const alerts = () => dialogStack.open.length;
  for (const error of [new ApiError(), new ApiError()]) {
    accountStore.loadAuthRequest = { isLoading: false, error };
    await expect.poll(alerts).toBe(1);
  }
  // No polling is needed now: the assignment runs the reaction at once, which aborts the last
  // signal before its first await.
  accountStore.loadAuthRequest = { isLoading: false };
  expect(alerts()).toBe(0);
});
