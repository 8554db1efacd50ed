// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import {
  ApiError,
  BackendError,
  ClientNetworkError,
  HttpError,
  OutdatedError,
  ParseError,
} from "../../core/api/api_error";
import { alerts } from "../../design/dialogs/test_alerts";
import { orTell } from "./or_tell";

// Vitest lifts this above the imports, so modules that load `ask` get the test version, which
// notes its words in `alerts` and opens no dialog.
vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));

const WENT_WRONG = "Sorry, something went wrong. Please try again.";
/**
 * An asymmetric matcher, which `toEqual` accepts inside the array in place of an exact string.
 */
const OFFLINE = expect.stringMatching(/^No Internet Connection: .*connected to the internet/);
const MARKUP = '<a href="https://example.com">Ada</a> is in two classes.';
const refusal = { error_code: 400, error_title: "Full", error_message: "Too many" };

// Each row holds a name, the failure and the words expected, title and message joined by a colon.
// Undefined means that no alert may appear at all.
test.each([
  ["a refusal in the service's words", new BackendError(refusal), "Full: Too many"],
  ["a name that looks like a link", new BackendError({ error_code: 400, error_title: MARKUP }), MARKUP],
  ["a lost connection", new ClientNetworkError("Failed to fetch"), OFFLINE],
  ["a service that rests", new HttpError({ status: 503, statusText: "" }), OFFLINE],
  ["a broken service", new HttpError({ status: 500, statusText: "" }), `500 Status Code: ${WENT_WRONG}`],
  ["a page in place of data", new ParseError("<html>"), WENT_WRONG],
  ["a fault of our own", new TypeError("x is undefined"), WENT_WRONG],
  [
    "no right to it",
    new HttpError({ status: 403, statusText: "" }),
    "Sorry, you don't have access to that information.",
  ],
  [
    "no right to it, which leads the person elsewhere",
    Object.assign(new ApiError(), { movesPerson: true }),
    undefined,
  ],
  ["what nobody waits for", new OutdatedError(), undefined],
])("tells of %s", async (_, error, words) => {
  // The array is shared by all rows, so it is emptied in place.
  alerts.length = 0;
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  // `orTell` doesn't wait for the alert to be closed, but `tellError` reaches the teller before
  // its first `await`, so the words can be checked right after.
  expect(await orTell(Promise.reject(error))).toBeUndefined();
  expect(alerts).toEqual(words ? [words] : []);
  // Only the `TypeError` is no failure of a request, so it alone is logged.
  expect(log).toHaveBeenCalledTimes(error instanceof TypeError ? 1 : 0);
  vi.restoreAllMocks();
});

test("hands on the reply", async () => {
  expect(await orTell(Promise.resolve({ n: 1 }))).toEqual({ n: 1 });
});
