// @vitest-environment jsdom
import { afterEach, expect, test, vi } from "vitest";
import { ClientNetworkError } from "../../core/api/api_error";
import { clearLtiError, getLtiError } from "../alerts/lti_error";
import { orErrorPage } from "./or_error_page";

let isHere = true;
vi.mock("../router/watch_place", () => ({ watchPlace: () => () => isHere }));
afterEach(clearLtiError);

test.each([
  ["who waits has the reply, or the page of the error", true],
  ["who has gone on has neither", false],
])("%s", async (_, waits) => {
  isHere = waits;
  expect(await orErrorPage(Promise.resolve("reply"))).toBe(waits ? "reply" : undefined);
  await orErrorPage(Promise.reject(new ClientNetworkError(new Error("offline"))));
  expect(Boolean(getLtiError())).toBe(waits);
});
