/*
 * Checks the address rules and the reducer of the link field as plain functions, without rendering
 * anything. The reducer tests start from one state in the middle of a look-up and follow how each
 * outcome leaves it.
 */
import { expect, it } from "vitest";
import { changeLinkInput, type LinkInputAction, type LinkInputState } from "./link_input_state";
import { isWebAddress, withScheme } from "./web_address";

it.each([
  ["https://beans.test/growing?day=5#top", true],
  ["beans.test", true],
  ["www.bücher.example:8080/a", true],
  ["http://10.0.0.1/", true],
  [" beans.test ", true],
  ["beans", false],
  ["3.5", false],
  ["my beans.test", false],
  ["javascript:alert(1)//a.test", false],
  ["ftp://beans.test", false],
  ["http://beans.", false],
])("%s: is it the address of a web page? %s", (text, isAddress) => {
  expect(isWebAddress(text)).toBe(isAddress);
});

it("completes an address without a scheme only", () => {
  expect([withScheme("beans.test"), withScheme("https://beans.test")]).toEqual([
    "http://beans.test",
    "https://beans.test",
  ]);
});

/**
 * Loading on purpose: each outcome below must also end the look-up.
 */
const typed: LinkInputState = { urlInput: "beans.test", status: "valid", isLoading: true };

// "failed" appears twice because being offline replaces the general message with the one about the
// connection.
it.each<[LinkInputAction["type"], isOnline: boolean, status: string, message: string | undefined]>([
  ["inappropriate", true, "invalid", "Link is not appropriate for the class."],
  ["failed", true, "invalid", "Something went wrong. Please try again."],
  ["failed", false, "invalid", "No internet connection detected."],
  ["offline", false, "invalid", "No internet connection detected."],
  ["blocked", true, "blocked", "Your teacher has disabled this feature."],
  ["remove", true, "empty", undefined],
  ["linked", true, "valid", undefined],
])("a look-up that ends with %s (online: %s) leaves the field %s", (type, isOnline, status, errorMessage) => {
  const { isLoading, ...after } = changeLinkInput(typed, { type } as LinkInputAction, isOnline);
  expect([isLoading, after.status, after.errorMessage]).toEqual([false, status, errorMessage]);
});

it("takes nothing more once links are switched off, and checks the address again when the network is back", () => {
  const blocked = changeLinkInput(typed, { type: "blocked" }, true);
  // toBe asks for the very same object, so a blocked state isn't even copied.
  expect(changeLinkInput(blocked, { type: "type", text: "a.test" }, true)).toBe(blocked);
  const offline = changeLinkInput(typed, { type: "offline" }, false);
  // The text survived going offline, so "beans.test" can be checked again without being retyped.
  expect(changeLinkInput(offline, { type: "online" }, true)).toMatchObject({ status: "valid" });
});
