// @vitest-environment jsdom
import { runInAction } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import { accountStore } from "../../core/account/account_store";
import { loggingService } from "../../core/logging/logging_service";
import type { AccountStatus, TokenValidity } from "../../core/records/account";
import type { ErrorDict } from "../../core/records/errors";

const signOut = vi.fn<() => void>();
const goHome = vi.fn<() => void>();
const check = vi.fn<() => TokenValidity | { error: ErrorDict }>();
const router = { screen: { visit: 1 } };
const accountService = { dashboardInfoLoaded: true };
vi.mock("../account/account_service", () => ({ accountService }));
vi.mock("../router/console_router", () => ({ router }));
vi.mock("../navigation/nav_service", () => ({
  navService: { logoutUserWithoutAccess: signOut, goToAccountHomeWithoutAccess: goHome },
}));
vi.mock("../requests/server_service", () => ({
  serverService: {
    makePostRequest(
      _url: string,
      _params: null,
      done: (token: TokenValidity) => void,
      fail: (error: ErrorDict) => void,
    ) {
      const answer = check();
      if ("error" in answer) fail(answer.error);
      else done(answer);
    },
  },
}));
const { AccessErrors } = await import("./access_errors");

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(loggingService, "info").mockImplementation(() => {});
});

const person = { auth_user_id: "person.1" };
const classDevice = { auth_class_id: "class.1" };

test.each<[string, AccountStatus, string | undefined, ReturnType<typeof check>, string[]]>([
  ["nobody is signed in", "LOGGED_OUT", undefined, {}, ["out"]],
  ["the token can't be checked", "AUTHED_USER", "x", { error: { error_title: "500" } }, ["out"]],
  ["the connection is lost", "AUTHED_USER", "x", { error: { status_code: -1 } }, []],
  ["the token no longer holds", "AUTHED_USER", "x", {}, ["out"]],
  ["a person may not see this", "AUTHED_USER", "x", person, ["home"]],
  ["a class may not see this", "AUTHED_CLASS", "x", classDevice, ["home"]],
  ["a person has the token of a class", "AUTHED_USER", "x", classDevice, ["out", "home"]],
  ["a student of a class has the token of a person", "AUTHED_CLASS_USER", "x", person, ["out", "home"]],
])("when %s", (_, status, authToken, token, ways) => {
  runInAction(() => Object.assign(accountStore, { status, authToken }));
  check.mockReturnValue(token);
  const errors = new AccessErrors();
  errors.handle();
  errors.handle();
  expect(signOut).toHaveBeenCalledTimes(ways.includes("out") ? 1 : 0);
  expect(goHome).toHaveBeenCalledTimes(ways.includes("home") ? 1 : 0);
});

test("an account whose own dashboard is refused signs in again: it has no home", () => {
  runInAction(() => Object.assign(accountStore, { status: "AUTHED_USER", authToken: "x" }));
  check.mockReturnValue(person);
  accountService.dashboardInfoLoaded = false;
  new AccessErrors().handle();
  accountService.dashboardInfoLoaded = true;
  expect(signOut).toHaveBeenCalledTimes(1);
  expect(goHome).not.toHaveBeenCalled();
});
