// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { AssetType } from "../assets/file_types";
import { getHubkitAssetFileData } from "./hubkit_asset";
import {
  NativeBridge,
  type NativeBridgeEnvelope,
  type NativeError,
  type NativeMessage,
} from "./native_bridge";
import { getNativeErrorAlertStrings, notifyFinishedLoadingTranslations } from "./native_texts";

/**
 * Every handler stubbed on `webappBridge` writes here, whatever its namespace, and `answer`
 * replies to the last entry.
 */
const received: NativeBridgeEnvelope[] = [];
/**
 * Importing `native_bridge` puts this object on the global scope; the tests use it to play the
 * host.
 */
const host = window.nativeBridgeMessageHandler;
const takePhoto: NativeMessage = { namespace: "camera", action: "takePhoto" };

beforeAll(loadi18nNamespaces);

beforeEach(() => {
  // Keeps expected warnings out of the output, and lets a test below read what was logged as an
  // error.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
  received.length = 0;
  const handler = { postMessage: (envelope: NativeBridgeEnvelope) => received.push(envelope) };
  const messageHandlers = { initializer: handler, camera: handler, file: handler };
  vi.stubGlobal("webappBridge", { messageHandlers });
  // Registering replaces the whole list, so each test starts from these actions. `file` has a
  // handler but no action yet. Subscriptions, the message count and the mark for the finished
  // screen live in the module and aren't reset.
  host.register({
    initializer: ["finishedLoadingApp", "finishedLoadingTranslations"],
    camera: ["takePhoto"],
  });
});

// A leftover `androidBridge_camera` would take the camera messages of later tests, since it comes
// before the web's handler.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Needs a message sent before it, because the reply goes to that message's id.
 */
function answer(reply: unknown): void {
  host.respond(received.at(-1)!.messageId, reply);
}

test("the handshake replaces what the host is known to do", async () => {
  // The message is posted before the first await, so it can be answered at once. Until then only
  // the handshake's own action is registered, and `takePhoto` from the setup is gone.
  const handshake = NativeBridge.fetchSupportedHandlers();
  expect(NativeBridge.canSendMessage(takePhoto)).toBe(false);
  answer({ camera: ["takePhoto"] });
  await handshake;
  expect(NativeBridge.canSendMessage(takePhoto)).toBe(true);
  // The host's answer didn't name the handshake, so that is no longer supported either.
  expect(NativeBridge.canSendMessage({ namespace: "initializer", action: "fetchSupportedHandlers" })).toBe(
    false,
  );
  // An unsupported action throws at once instead of rejecting, hence the function around the call.
  expect(() => NativeBridge.sendMessage({ ...takePhoto, action: "takeVideo" })).toThrow(
    "unsupported native message",
  );
});

test("a message carries its element's place and numbers that the host can read", async () => {
  const boundingElement = document.createElement("button");
  // jsdom lays nothing out, so the element has to be given a rectangle.
  boundingElement.getBoundingClientRect = () => new DOMRect(10, 20, 30, 40);
  const parameters = { numbers: [NaN, Infinity, -Infinity] };
  const reply = NativeBridge.sendMessage({ ...takePhoto, parameters, boundingElement });
  expect(received).toEqual([
    {
      action: "takePhoto",
      messageId: expect.stringMatching(/^0\.\d+_\d+$/),
      parameters: { numbers: [0, 1.7976931348623157e308, 5e-324] },
      x: 10,
      y: 20,
      width: 30,
      height: 40,
    },
  ]);
  // The text "null" stands for a real null.
  answer("null");
  expect(await reply).toBeNull();
  void NativeBridge.sendMessage(takePhoto);
  // `toEqual` would pass over keys that are undefined, so the names are compared: without an
  // element the message has no place at all.
  expect(Object.keys(received[1]!)).toEqual(["action", "messageId", "parameters"]);
});

test("Android takes texts, and its handlers come before those of the web", () => {
  const postMessage = vi.fn<(text: string) => void>();
  vi.stubGlobal("androidBridge_camera", { postMessage });
  void NativeBridge.sendMessage(takePhoto);
  expect(JSON.parse(postMessage.mock.lastCall![0])).toMatchObject({ action: "takePhoto", parameters: {} });
  // The web's handler is there as well, so an empty list shows that it was passed over.
  expect(received).toEqual([]);
});

test("a failure of the host reaches the sender", async () => {
  const reply = NativeBridge.sendMessage(takePhoto);
  const error: NativeError = { kind: "error", errorCode: "cameraNotDetected", ...takePhoto };
  answer(error);
  // The sender gets the host's own error object, not a copy or a wrapper.
  await expect(reply).rejects.toBe(error);
  // `takePhoto` is still registered, so the check before sending passes and the failure arises
  // inside the promise: it rejects rather than throws.
  vi.stubGlobal("webappBridge", undefined);
  await expect(NativeBridge.sendMessage(takePhoto)).rejects.toThrow("no handler for the namespace camera");
});

test("a reply that nobody waits for is refused without showing what it holds", () => {
  expect(() => host.respond("0.1_99", { authToken: "secret" })).toThrow("unknown message id: 0.1_99");
  // The log may name the id, the kind and the error code, but not the reply's contents.
  expect(JSON.stringify(vi.mocked(console.error).mock.calls)).not.toContain("secret");
});

test("all subscribers hear a broadcast, even after one that fails", () => {
  const heard = vi.fn<(payload: unknown) => void>();
  // Subscribed first, so the second handler hears 1 only if the loop goes on after a failure. The
  // failure is thrown once all have been called.
  const failing = NativeBridge.subscribeToChannel("keyboard", () => {
    throw new Error("No");
  });
  const token = NativeBridge.subscribeToChannel("keyboard", heard);
  expect(() => host.broadcast("keyboard", 1)).toThrow("No");
  NativeBridge.unsubscribeFromChannel("keyboard", failing);
  // An unknown token ends nobody's subscription, so 2 is still heard; 3 comes after the real token
  // was used.
  NativeBridge.unsubscribeFromChannel("keyboard", "unknown");
  host.broadcast("keyboard", 2);
  NativeBridge.unsubscribeFromChannel("keyboard", token);
  host.broadcast("keyboard", 3);
  expect(heard.mock.calls).toEqual([[1], [2]]);
});

test("the host hears once that the first screen is there", () => {
  // The mark behind this lasts as long as the module, so an earlier test that called it would
  // leave nothing to be received here.
  NativeBridge.notifyFinishedLoadingScreen();
  NativeBridge.notifyFinishedLoadingScreen();
  expect(received.map(({ action }) => action)).toEqual(["finishedLoadingApp"]);
});

test("the host's own texts keep their placeholders", async () => {
  vi.stubGlobal("navigator", { userAgent: "KivoraIOSWebview" });
  const sent = notifyFinishedLoadingTranslations();
  // `answer` needs a message to reply to, so this waits until one has come.
  await expect.poll(() => received).toHaveLength(1);
  answer(undefined);
  await sent;
  expect(received[0]!.parameters.translations).toMatchObject({
    openDocument: "Open {{documentType}}",
    ok: "OK",
  });
});

// An unknown code gets the general title under `file` but none under `auth`, and a cancelled
// action has no title.
test.each([
  ["file", "noFileAppFound", "No File Manager App Found"],
  ["file", "somethingNew", "Sorry, something went wrong"],
  ["auth", "somethingNew", undefined],
  ["camera", "userCancelled", undefined],
] as const)("%s: %s is told as %s", (namespace, errorCode, title) => {
  const error: NativeError = { kind: "error", errorCode, namespace, action: "" };
  expect(getNativeErrorAlertStrings(error).title).toBe(title);
});

test("a media file of the host is fetched, unless the host uploads it or can't give it", async () => {
  const asset = { assetUrl: "file:///clip.mp4", mimeType: "video/mp4", fileName: "clip.mp4", fileSize: 3 };
  // The same object is given for each fetch, so changing its status below changes the next answer.
  const response = { status: 200, url: "http://localhost/clip", blob: async () => new Blob(["abc"]) };
  vi.stubGlobal("fetch", async () => response);
  // `upload` isn't registered yet, so the file is fetched; its size of 3 is that of "abc".
  const { file } = await getHubkitAssetFileData(asset, AssetType.Video);
  expect(file).toMatchObject({ name: "clip.mp4", size: 3 });

  response.status = 404;
  await expect(getHubkitAssetFileData(asset, AssetType.Video)).rejects.toThrow("404");

  // Now the host can upload and the tag forbids downloads, so the very same asset comes back. The
  // status is still 404: a fetch would make this fail.
  host.register({ file: ["upload"] });
  const kept = { ...asset, tags: ["no-asset-downloads"] };
  expect(await getHubkitAssetFileData(kept, AssetType.Video)).toBe(kept);
});
