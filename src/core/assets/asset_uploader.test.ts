// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { uploadXHR } from "../api/upload";
import { HttpError } from "../api/api_error";
import type { AssetUploadGrant } from "../records/uploads";
import type { AssetData } from "./asset_data";
import { assetUploader } from "./asset_uploader";

vi.mock("../api/upload", { spy: true });
const send = vi.mocked(uploadXHR);
const ask = vi.fn<(address: string) => Promise<Response>>();

/**
 * The id goes into both addresses, so an assertion can tell which grant was used. `retry` nests a
 * second grant inside the first.
 */
const grant = (id: string, retry?: AssetUploadGrant): AssetUploadGrant => ({
  asset_s3_id: id,
  bucket: "files",
  hostname: "files.test",
  signed_asset_url: `https://files.test/${id}`,
  upload_request: { url: `https://store.test/${id}?a=b`, method: "PUT" },
  retry_dict: retry,
});

/**
 * Calls without `assetUrl` make separate objects with one address, which the uploader takes for
 * the same file.
 */
const asset = (changes: Partial<AssetData> = {}): AssetData => ({
  assetUrl: "blob:1",
  mimeType: "image/png",
  fileName: "web_image_upload.png",
  fileSize: 3,
  file: new Blob(["abc"]),
  ...changes,
});

beforeEach(() => {
  vi.stubGlobal("fetch", ask);
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "info").mockImplementation(() => {});
  send.mockReset().mockResolvedValue();
  // A new Response for each call, since a body can be read only once.
  ask.mockReset().mockImplementation(async () => Response.json({ status: "OK", response: grant("a") }));
});

afterEach(() => {
  // All tests share one uploader, so its maps, class and deferral have to be emptied here or they
  // would leak into the next test.
  assetUploader.clearFileUploadMap();
  assetUploader.refresh();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const IPHONE = "Mozilla/5.0 KivoraIOSWebview";

// A null means that the query lacks the parameter, as `do_transcode` is set for videos alone.
// Under the phone's user agent quicktime gives `!true || false`, so "false", and webm gives `!true
// || true`, so "true".
test.each([
  ["image/png", "", { file_extension: "png", do_transcode: null }],
  ["image/jpeg", "", { file_extension: "jpg", do_transcode: null }],
  ["audio/mpeg", "", { file_extension: "mp3", do_transcode: null }],
  ["video/quicktime", "", { file_extension: "mov", do_transcode: "true" }],
  ["video/quicktime", IPHONE, { file_extension: "mov", do_transcode: "false" }],
  ["video/webm", IPHONE, { file_extension: "webm", do_transcode: "true" }],
])("asks for a grant for %s %s", async (mimeType, userAgent, expected) => {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  assetUploader.classId = "class.1";
  await assetUploader.upload(asset({ mimeType }));
  const query = new URL(ask.mock.calls[0]![0], "http://localhost").searchParams;
  expect(query.get("class_id")).toBe("class.1");
  // The text "null" is really sent; for an absent parameter `get` would answer null itself.
  expect(query.get("item_id")).toBe("null");
  expect({ file_extension: query.get("file_extension"), do_transcode: query.get("do_transcode") }).toEqual(
    expected,
  );
});

test("a file that goes up with its second grant is known by that one", async () => {
  // One Response is enough here: the second `upload` finds the address already active and asks for
  // nothing.
  ask.mockResolvedValue(Response.json({ status: "OK", response: grant("a", grant("b")) }));
  // Only the first send fails. The next falls back on the success set in `beforeEach`, so grant
  // "b" goes through.
  send.mockRejectedValueOnce(new HttpError({ status: 502, statusText: "" }));
  await Promise.all([assetUploader.upload(asset()), assetUploader.upload(asset())]);
  expect(send.mock.calls.map(([url]) => url)).toEqual([
    "/upload?url=https%3A%2F%2Fstore.test%2Fa%3Fa%3Db",
    "/upload?url=https%3A%2F%2Fstore.test%2Fb%3Fa%3Db",
  ]);
  expect(assetUploader.getSignedURLs()).toEqual({
    "blob:1": { s3id: "b", signedS3URL: "https://files.test/b" },
  });
  // The failed first try stays inside `transferAsset`, which resolves after the second, so no
  // failure is recorded.
  expect(assetUploader.getUnsuccessfulUploadTasks()).toEqual([]);
});

test.each([
  [
    "in the service's words",
    { error_code: 705, error_title: "Full" },
    [{ error_code: 705, error_title: "Full" }],
  ],
  ["not at all while the page is offline", undefined, []],
])("a refused grant is told %s, and a retry asks for another", async (_, error_dict, told) => {
  // One value drives both cases: with an `error_dict` the page is online and the service answers,
  // without one it is offline and fetch itself rejects.
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(!!error_dict);
  ask.mockImplementation(async () => {
    if (error_dict) return Response.json({ status: "ERROR", error_dict });
    throw new TypeError("Failed to fetch");
  });
  const details: unknown[] = [];
  const listen = (event: Event) => details.push((event as CustomEvent).detail);
  window.addEventListener("angular.utilService.handleRequestError", listen);
  await assetUploader.upload(asset());
  window.removeEventListener("angular.utilService.handleRequestError", listen);
  expect(details).toEqual(told);
  // The refusal is recorded twice, in `requestAssetPermission` and again in `upload`, but under
  // the same address, which leaves one entry.
  expect(assetUploader.getFailedUploadTasks()).toMatchObject([{ assetData: { assetUrl: "blob:1" } }]);

  ask.mockImplementation(async () => Response.json({ status: "OK", response: grant("c") }));
  // No grant was kept with the failure, so the retry goes through `upload` again and gets "c".
  await Promise.all(assetUploader.retryUnsuccessfulUploads());
  expect(assetUploader.getSignedURLs()).toMatchObject({ "blob:1": { s3id: "c" } });
  expect(assetUploader.getFailedUploadTasks()).toEqual([]);
});

test("without a class, files wait", async () => {
  assetUploader.deferAssetUploads = true;
  await assetUploader.upload(asset());
  expect(ask).not.toHaveBeenCalled();
  assetUploader.deferAssetUploads = false;
  // Each file leaves the deferred map once its grant has arrived, not when its upload is called.
  await Promise.all(assetUploader.getDeferredUploads().map((waiting) => assetUploader.upload(waiting)));
  expect(assetUploader.getDeferredUploads()).toEqual([]);
  expect(assetUploader.getS3Ids()).toEqual({ "blob:1": "a" });
});

test("a recording goes up converted, or else as it is", async () => {
  const wav = (assetUrl: string) => asset({ assetUrl, mimeType: "audio/wav", fileName: "a.wav" });
  await assetUploader.transcodeAndUpload(
    wav("blob:1"),
    async () => new File(["mp3!"], "a.mp3", { type: "audio/mp3" }),
  );
  await assetUploader.transcodeAndUpload(wav("blob:2"), () => Promise.reject(new Error("No worker")));
  // The sizes tell the files apart: "mp3!" has 4 bytes, the original "abc" has 3. The type must
  // change along with the file, and after a failed conversion both stay as they were.
  expect(
    send.mock.calls.map(([, , body, options]) => [body.size, options?.headers?.["Content-Type"]]),
  ).toEqual([
    [4, "audio/mp3"],
    [3, "audio/wav"],
  ]);
});

test("a voice that was recorded without a line goes up converted, however soon the line is back", async () => {
  const line = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  ask.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  let finish!: (mp3: File) => void;
  // The retry has to meet this very object, because running conversions are looked up by the asset
  // and not by its address.
  const recording = asset({ mimeType: "audio/wav", fileName: "a.wav" });
  const first = assetUploader.transcodeAndUpload(recording, () => new Promise((done) => (finish = done)));
  // The request for the grant has failed by now, while `first` still hangs on the conversion.
  await expect.poll(() => assetUploader.getFailedUploadTasks()).toHaveLength(1);
  line.mockReturnValue(true);
  const second = assetUploader.retryUnsuccessfulUploads();
  // The grant is there, but the bytes must wait until `finish` is called. Without that wait the 3
  // bytes of the wav would go up.
  await expect.poll(() => assetUploader.getS3Ids()).toEqual({ "blob:1": "a" });
  finish(new File(["mp3!"], "a.mp3", { type: "audio/mp3" }));
  await Promise.all([first, ...second]);
  // One send only: `first` never got a permission, so it ends without sending anything.
  expect(send.mock.calls.map(([, , body]) => body.size)).toEqual([4]);
});

test("the phone app sends its own files", async () => {
  const messages: { action: string; messageId: string; parameters: object }[] = [];
  vi.stubGlobal("webappBridge", { messageHandlers: { file: { postMessage: messages.push.bind(messages) } } });
  nativeBridgeMessageHandler.register({ file: ["upload", "cancelUpload"] });
  const onDevice = asset({ assetUrl: "file:///a.png", file: undefined });
  // Not awaited yet, since it resolves only after the host has answered the message below.
  const upload = assetUploader.upload(onDevice);
  await expect.poll(() => messages).toHaveLength(1);
  const { messageId, parameters } = messages[0]!;
  const uploadUrl = "https://store.test/a?a=b";
  expect(parameters).toMatchObject({ uploadUrl, uploadMethod: "PUT", assetUrl: "file:///a.png" });
  nativeBridgeMessageHandler.broadcast(`nativeUploadProgress:${uploadUrl}`, { loaded: 2, total: 3 });
  // The total comes from the asset's `fileSize`; of the host's message only `loaded` is used.
  expect(assetUploader.getProgressTrackerForCurrentUploads()()).toEqual({
    loaded: 2,
    total: 3,
    fileCount: 1,
  });

  // Cancelling just sends the host a message. The upload ends when the host answers with an error,
  // and the aborted signal then marks the task as cancelled.
  assetUploader.cancelRemainingUploads();
  expect(messages[1]).toMatchObject({ action: "cancelUpload", parameters: { uploadUrl } });
  nativeBridgeMessageHandler.respond(messageId, { kind: "error", errorCode: "userCancelled" });
  await upload;
  expect(assetUploader.getUnsuccessfulUploadTasks()).toMatchObject([{ wasCancelled: true }]);
  expect(assetUploader.getFailedUploadTasks()).toEqual([]);

  // With no actions registered the page would have to send the file, which it doesn't hold. Here
  // `upload` rejects, as the check in `#proceed` lies outside its try. A new address is needed
  // because a.png is still active, and its old promise would be returned.
  nativeBridgeMessageHandler.register({});
  await expect(assetUploader.upload({ ...onDevice, assetUrl: "file:///b.png" })).rejects.toThrow(
    "Missing file",
  );
});

test("the files of a post leave the memory with the next one", async () => {
  const revoke = vi.fn<(url: string) => void>();
  Object.assign(URL, { revokeObjectURL: revoke });
  // Addresses are released one post late: clearing after "blob:c" revokes "blob:a" and keeps
  // "blob:c". The second clear and the https file find no blob addresses, so they leave the
  // remembered ones alone.
  for (const assetUrl of ["blob:a", "https://files.test/b", "blob:c"]) {
    await assetUploader.upload(asset({ assetUrl }));
    assetUploader.clearFileUploadMap();
    // Once it has arrived, and once its screen closes.
    assetUploader.clearFileUploadMap();
  }
  // The list may also hold "blob:1", remembered from earlier tests, so only membership is checked.
  expect(revoke.mock.calls.flat()).toContain("blob:a");
  expect(revoke.mock.calls.flat()).not.toContain("blob:c");
});
