// @vitest-environment jsdom
import { expect, test } from "vitest";
import * as cookies from "./cookies";

test("cookies hold any value, and a sign-out takes only those of the sign-in", () => {
  // Unencoded, the semicolon would end the cookie's value after "a".
  const token = 'a;b="ü"';
  cookies.set(cookies.COOKIES.AUTH_TOKEN, token);
  cookies.set(cookies.COOKIES.CURRENT_ROLE, "teacher");
  cookies.set(cookies.COOKIES.STATE_PARAM, { id: 1 });
  document.cookie = "foreign=word";
  expect(document.cookie).toContain("currentRole=%22teacher%22");
  expect(cookies.get("authToken")).toBe(token);
  expect(cookies.get("foreign")).toBeUndefined();
  // A name must match from the cookie's start: "Token" is merely the end of "authToken".
  expect(cookies.get("Token")).toBeUndefined();

  cookies.clearAuthCookies();
  // The sign-out list leaves out stateParam; clearBrowserCookies takes it, but never names outside
  // COOKIES.
  expect(document.cookie).toBe("stateParam=%7B%22id%22%3A1%7D; foreign=word");
  cookies.clearBrowserCookies();
  expect(document.cookie).toBe("foreign=word");
});
