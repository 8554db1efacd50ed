/*
 * Checks with which error `loginUser` rejects when the second step brings no code.
 */
import { expect, test, vi } from "vitest";
import { BackendError, OutdatedError } from "../../core/api/api_error";
import { loginService } from "./login_service";

/**
 * Hoisted because `vi.mock` moves above the imports. Both cases share this object, and its result
 * stays undefined, so only `isTakenAway` tells them apart.
 */
const dialog = vi.hoisted(() => ({ result: Promise.resolve(undefined), isTakenAway: false }));
vi.mock("../dialogs", () => ({ openTwoFactorAuthenticationModal: () => dialog }));
vi.mock("../../core/api/request", () => ({
  post: async () => ({ two_factor_authentication_required: true }),
}));

test.each([
  ["who waves the second step away hears that it is needed", false, BackendError],
  ["who goes back to another page hears nothing there", true, OutdatedError],
])("%s", async (_, isTakenAway, failure) => {
  dialog.isTakenAway = isTakenAway;
  await expect(loginService.loginUser({ email: "a@b.test", password: "beans" })).rejects.toThrow(failure);
});
