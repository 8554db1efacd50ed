// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { NativeBridgeEnvelope } from "../host/native_bridge";
import { NamespacedStorage } from "./namespaced_storage";

beforeEach(() => localStorage.clear());
afterEach(() => vi.unstubAllGlobals());

test("values keep the keys under which earlier versions stored them", async () => {
  // Hashed keys start with the initials of the namespace, here "AIF", followed by a base 36 hash
  // of namespace and key. With hashKeys off, both stand there plainly. A change to either form
  // would lose what people have stored.
  await new NamespacedStorage("appInitFlags").setItem("isReloadingDueToAppInitFlagChange", ["a"]);
  await new NamespacedStorage("accountSwitcherV3", true, false).setItem("accounts", []);
  expect(Object.fromEntries(Object.entries(localStorage))).toEqual({
    "AIF-wx6p16": '["a"]',
    "accountSwitcherV3-accounts": "[]",
  });
});

test("clearing one namespace leaves the others, also those that begin alike", async () => {
  // The prefixes are "AS-" and "ASV2-". The hyphen keeps them apart: without it, clearing "AS"
  // would take the keys of "ASV2", too.
  const old = new NamespacedStorage("accountSwitcher", true);
  const current = new NamespacedStorage("accountSwitcherV2", true);
  await old.setItem("accounts", 1);
  await current.setItem("accounts", 2);
  await old.clear();
  expect(await old.getItem("accounts")).toBeNull();
  expect(await current.getItem("accounts")).toBe(2);
});

test("what can't be read counts as no value", async () => {
  // Without hashing the key is simply "broken-key", so the test can write broken JSON there
  // itself.
  localStorage.setItem("broken-key", "{");
  expect(await new NamespacedStorage("broken", false, false).getItem("key")).toBeUndefined();
});

test("in the phone app the host keeps the values", async () => {
  // This has to come before the storage is made, which chooses between host and browser once, on
  // construction.
  vi.stubGlobal("navigator", { userAgent: "KivoraIOSWebview" });
  const stored = new Map<unknown, unknown>();
  const postMessage = ({ messageId, action, parameters }: NativeBridgeEnvelope) => {
    if (action === "setItem") stored.set(parameters.key, parameters.value);
    // Answers at once, for a missing key with the text "null", which getItem parses to null.
    window.nativeBridgeMessageHandler.respond(messageId, stored.get(parameters.key) ?? "null");
  };
  vi.stubGlobal("webkit", { messageHandlers: { localStorage: { postMessage } } });
  window.nativeBridgeMessageHandler.register({ localStorage: ["getItem", "setItem"] });

  const storage = new NamespacedStorage("accountSwitcherV3", true, false);
  expect(await storage.getItem("accounts")).toBeNull();
  await storage.setItem("accounts", ["person.1"]);
  expect(await storage.getItem("accounts")).toEqual(["person.1"]);
  // Nothing has gone to the browser's storage instead.
  expect(localStorage).toHaveLength(0);
});
