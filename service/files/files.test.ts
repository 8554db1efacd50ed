/*
 * Runs one service for the whole file and talks to it mostly as a browser would: a grant is asked
 * for over the API, the bytes are sent to the address in it, and the file is fetched back from its
 * signed address. Steps that no request takes, such as holding a file, clearing unused ones or
 * moving the clock, are done on `service` directly. Database, files folder and clock are shared,
 * so what one test leaves there is still there in the next, and a changed clock has to be put
 * back.
 */
import { randomBytes } from "node:crypto";
import { mkdir, mkdtemp, readdir, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Readable } from "node:stream";
import sharp from "sharp";
import { expect, test } from "vitest";
import type { AssetUploadGrant } from "../../src/core/records/uploads";
import { DEMO } from "../people/demo";
import { startServer } from "../server";
import { startTestService } from "../test_service";
import { fileNameIn, holdFile, mayUseFile } from "./stored_files";
import { offerFile, removeUnusedFiles } from "./unused_files";

const kivora = await startTestService();
const { service } = kivora;
const teacher = kivora.as(DEMO.teacher);

/**
 * When the service refuses, the result is undefined, whatever the type says; the test of the
 * storage limit relies on that.
 */
async function grant(file_extension: string, caller = teacher): Promise<AssetUploadGrant> {
  const { response } = await caller.post<AssetUploadGrant>("/api/item/request_asset_upload", {
    file_extension,
    item_id: "null",
  });
  return response;
}

async function upload(file_extension: string, bytes: Uint8Array<ArrayBuffer>): Promise<AssetUploadGrant> {
  const granted = await grant(file_extension);
  const { url, method } = granted.upload_request;
  expect((await fetch(url, { method, body: bytes })).status).toBe(204);
  return granted;
}

test("an uploaded file comes back whole and in parts, to any origin", async () => {
  const bytes = randomBytes(100_000);
  const { signed_asset_url } = await upload("mp4", bytes);
  const whole = await fetch(`${signed_asset_url}?kivoraCors=1`);
  expect(Buffer.from(await whole.arrayBuffer()).equals(bytes)).toBe(true);
  expect(Object.fromEntries(whole.headers)).toMatchObject({
    "access-control-allow-origin": "*",
    "content-type": "video/mp4",
    "x-content-type-options": "nosniff",
  });
  // Both ends of a range count, so 10-19 is ten bytes, while `subarray` leaves out its end. An end
  // beyond the file is cut to its size. Byte 99999 is the last one, so a range from 100000 has
  // nothing to give and gets 416. A unit other than bytes is ignored, and the whole file comes
  // with 200.
  const cases: [range: string, status: number, part: Buffer][] = [
    ["bytes=10-19", 206, bytes.subarray(10, 20)],
    ["bytes=99990-", 206, bytes.subarray(99_990)],
    ["bytes=-5", 206, bytes.subarray(-5)],
    ["bytes=0-999999", 206, bytes],
    ["bytes=100000-", 416, Buffer.alloc(0)],
    ["lines=1-2", 200, bytes],
  ];
  for (const [range, status, part] of cases) {
    const reply = await fetch(signed_asset_url, { headers: { range } });
    const received = Buffer.from(await reply.arrayBuffer());
    // The range stands in both lists so that a failure names its case.
    expect([range, reply.status, received.equals(part)]).toEqual([range, status, true]);
  }
});

test("who may upload, and what", async () => {
  const ask = async (caller: typeof teacher, params: object) =>
    (await caller.post("/api/item/request_asset_upload", { file_extension: "png", ...params })).outcome;
  expect(await ask(kivora.visitor, {})).toBe(610);
  expect(await ask(kivora.asClass(DEMO.room3), { class_id: DEMO.room3 })).toBe("OK");
  expect(await ask(kivora.asClass(DEMO.room3), { class_id: DEMO.room12 })).toBe(403);
  expect(await ask(kivora.as(DEMO.family), { class_id: DEMO.room3 })).toBe(403);
  for (const file_extension of ["JPEG", "x-m4a", "vtt"])
    expect(await ask(teacher, { file_extension })).toBe("OK");
  // The first two can carry scripts, two are paths, and `constructor` is a key that plain objects
  // inherit, so a bare lookup in a table of extensions would find it.
  for (const file_extension of ["html", "svg", "../../key", "constructor", "png/../x"]) {
    expect([file_extension, await ask(teacher, { file_extension })]).toEqual([file_extension, 400]);
  }
});

test("a grant opens one place only, until something holds the file", async () => {
  const { upload_request, asset_s3_id } = await upload("png", new Uint8Array([1]));
  const other = await grant("png");
  const put = async (url: string) => (await fetch(url, { method: "PUT", body: "x" })).status;
  expect(await put(upload_request.url)).toBe(204);
  // Only the name differs from an address that works, so the refusal shows that the rest of the
  // address is bound to that name.
  expect(await put(upload_request.url.replace(asset_s3_id, other.asset_s3_id))).toBe(403);
  // The slashes are encoded because `fetch` would resolve a plain `../` itself, and the service
  // would never see it.
  expect(await put(upload_request.url.replace(asset_s3_id, "..%2F..%2Fkey"))).toBe(403);
  holdFile(service.db, asset_s3_id);
  expect(await put(upload_request.url)).toBe(403);
});

test("what somebody sees can't be replaced by an upload that was begun before", async () => {
  const { upload_request, signed_asset_url, asset_s3_id } = await upload("mp4", new Uint8Array([1]));
  let end!: () => void;
  // One byte is sent at once and the body stays open until `end` is called, which leaves time to
  // hold the file in between.
  const late = new ReadableStream({
    start(controller) {
      controller.enqueue(new Uint8Array([2]));
      end = () => controller.close();
    },
  });
  const sending = fetch(upload_request.url, { method: "PUT", body: late, duplex: "half" } as RequestInit);
  // The upload has to be under way before the file is held. Otherwise it could be refused at its
  // start, and a change during the upload would go untested.
  await expect.poll(() => readdir(join(service.filesFolder, "incoming"))).toHaveLength(1);
  holdFile(service.db, asset_s3_id);
  end();
  expect((await sending).status).toBe(403);
  expect(await (await fetch(signed_asset_url)).bytes()).toEqual(new Uint8Array([1]));
});

/**
 * `mayUseFile` and `offerFile` are called without a request here, so they need a session made by
 * hand.
 */
const session = (personId: string) =>
  ({ kind: "person", personId, sessionId: "", isLti: false, method: "" }) as const;

test("a file is for its owner and the class it was made in", async () => {
  const { asset_s3_id } = await upload("png", new Uint8Array([1]));
  expect(mayUseFile(service.db, session(DEMO.teacher), asset_s3_id)).toBe(true);
  expect(mayUseFile(service.db, session(DEMO.family), asset_s3_id)).toBe(false);
  // A grant alone is not a file: until bytes have come, not even its owner may use it.
  const { asset_s3_id: notSent } = await grant("png");
  expect(mayUseFile(service.db, session(DEMO.teacher), notSent)).toBe(false);
});

test("what nothing shows within a year is cleared away, and nobody stores without end", async () => {
  const { signed_asset_url } = await upload("png", new Uint8Array([1]));
  const now = service.now;
  for (const [days, status] of [
    [300, 200],
    [366, 404],
  ] as const) {
    // This calls the saved `now`, as `service.now` would call itself without end. Both numbers of
    // days count from the saved clock, which is in seconds.
    service.now = () => now() + days * 24 * 3600;
    removeUnusedFiles(service);
    // Removal may go on after the call returns, so the fetch has to wait for it.
    await Promise.all(service.running);
    expect((await fetch(signed_asset_url)).status).toBe(status);
  }
  service.now = now;

  // Only the recorded size changes, so no gigabytes are written. One file of 21e9 bytes still
  // leaves the teacher a grant; two, 42e9 together, allow neither sending nor asking for more.
  const grow = (name: string) => service.db.change("stored_file", { name, size: 21e9 });
  const journal = await offerFile({ service, session: session(DEMO.teacher) }, "zip", Readable.from(["x"]));
  grow(fileNameIn(journal)!);
  const granted = await grant("mp4");
  grow(granted.asset_s3_id);
  expect((await fetch(granted.upload_request.url, { method: "PUT", body: "x" })).status).toBe(413);
  expect((await teacher.post("/api/item/request_asset_upload", { file_extension: "png" })).outcome).toBe(413);
  expect((await grant("png", kivora.as(DEMO.coteacher))).asset_s3_id).toBeTruthy();
  // A held file no longer counts, so the teacher is back at 21e9 bytes and may go on.
  holdFile(service.db, granted.asset_s3_id);
  expect((await grant("png")).asset_s3_id).toBeTruthy();

  // What one child has given up on the class's device keeps the next ones out for a day at most.
  const device = kivora.asClass(DEMO.room3);
  grow((await grant("mp4", device)).asset_s3_id);
  expect(await grant("png", device)).toBeUndefined();
  service.now = () => now() + 25 * 3600;
  expect((await grant("png", device)).asset_s3_id).toBeTruthy();
  service.now = now;
});

test("ten minutes of film come in, though they are larger than any other file", async () => {
  const { upload_request, signed_asset_url } = await grant("mp4");
  // The 201 parts of 1,000,000 bytes make the 201000000 that `HEAD` reports below, without the
  // film being fetched again.
  const body = new Blob(new Array(201).fill(new Uint8Array(1_000_000)));
  expect((await fetch(upload_request.url, { method: "PUT", body })).status).toBe(204);
  const { headers } = await fetch(signed_asset_url, { method: "HEAD" });
  expect(headers.get("content-length")).toBe("201000000");
});

test("an upload that breaks off leaves no file behind, and can be sent again", async () => {
  const { upload_request, signed_asset_url } = await grant("mp4");
  const breaking = new AbortController();
  const endless = new ReadableStream({
    async pull(controller) {
      // The stream is cancelled with the request, and `enqueue` on a cancelled stream throws.
      if (breaking.signal.aborted) return;
      controller.enqueue(new Uint8Array(64_000));
      await new Promise((done) => setTimeout(done, 1));
    },
  });
  const sending = fetch(upload_request.url, {
    method: "PUT",
    body: endless,
    duplex: "half",
    signal: breaking.signal,
  } as RequestInit);
  const incoming = join(service.filesFolder, "incoming");
  await expect.poll(() => readdir(incoming)).toHaveLength(1);
  breaking.abort();
  await expect(sending).rejects.toThrow("aborted");
  // The service may notice the break later than the caller does, so this waits instead of looking
  // once.
  await expect.poll(() => readdir(incoming)).toHaveLength(0);
  expect((await fetch(signed_asset_url)).status).toBe(404);
  expect((await fetch(upload_request.url, { method: "PUT", body: "whole" })).status).toBe(204);
  expect(await (await fetch(signed_asset_url)).text()).toBe("whole");
});

test("a start clears what a killed service was receiving", async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-killed-"));
  const incoming = join(dataFolder, "files", "incoming");
  await mkdir(incoming, { recursive: true });
  await writeFile(join(incoming, "half"), "half a file");
  await (await startServer({ port: 0, dataFolder })).stop();
  // The folder itself is gone, not just the file in it. `addRoutes` sees to that, so a start is
  // enough and no request is needed.
  await expect(readdir(incoming)).rejects.toThrow("ENOENT");
  await rm(dataFolder, { recursive: true });
});

test("pictures come in the size that is asked for", async () => {
  const picture = async (width: number, height: number) =>
    new Uint8Array(
      await sharp({ create: { width, height, channels: 3, background: "#396fbf" } })
        .png()
        .toBuffer(),
    );
  const { signed_asset_url, asset_s3_id, upload_request } = await upload("png", await picture(400, 200));
  const sizeOf = async (url: string) => {
    const { width, height } = await sharp(await (await fetch(url)).arrayBuffer()).metadata();
    return [width, height];
  };
  const resize = `${service.filesOrigin}/files/resize?url=`;
  // To fit into 100 by 100, both sides of the 400 by 200 picture are divided by four, while `clip`
  // gives the full box. With a width of 50 alone, the height follows: 200 * 50 / 400 = 25.
  expect(await sizeOf(`${signed_asset_url}?w=100&h=100`)).toEqual([100, 50]);
  expect(await sizeOf(`${signed_asset_url}?w=100&h=100&mode=clip`)).toEqual([100, 100]);
  expect(await sizeOf(`${resize}${encodeURIComponent(signed_asset_url)}&w=50`)).toEqual([50, 25]);
  expect(await sizeOf(`${resize}${asset_s3_id}&mode=clip&w=40&h=40`)).toEqual([40, 40]);
  for (const url of ["http://127.0.0.1/secret.png", "file:///etc/passwd", "../key"]) {
    expect((await fetch(resize + encodeURIComponent(url))).status).toBe(404);
  }
  // Sent once more, the picture is the new one in every size.
  await fetch(upload_request.url, { method: "PUT", body: await picture(200, 200) });
  // A scaled copy of the old picture would still be 100 by 50.
  expect(await sizeOf(`${signed_asset_url}?w=100&h=100`)).toEqual([100, 100]);
});

test("a stored file is never served where it could act as the page", async () => {
  const { asset_s3_id } = await upload("json", new TextEncoder().encode("{}"));
  // On the page's origin a file could run with the rights of the page, so only the files' origin
  // has it, and there it comes as a download.
  expect((await fetch(`${service.pageOrigin}/files/${asset_s3_id}`)).status).toBe(404);
  const reply = await fetch(`${service.filesOrigin}/files/${asset_s3_id}`);
  expect(reply.headers.get("content-disposition")).toContain("attachment");
});

test("the network check and the icons are open to all, but only icons are cached", async () => {
  for (const [path, caching] of [
    ["/admin_tool_uploads/user-network-check", "no-store"],
    ["/files/icons/fox.svg", "public, max-age=86400"],
  ] as const) {
    const { headers } = await fetch(service.filesOrigin + path);
    expect([headers.get("access-control-allow-origin"), headers.get("cache-control")]).toEqual([
      "*",
      caching,
    ]);
  }
});

test("a replaced picture can't be fetched any more, nor that of a deleted account", async () => {
  const bytes = await sharp({ create: { width: 9, height: 9, channels: 3, background: "red" } })
    .png()
    .toBuffer();
  const image_data = bytes.toString("base64");
  const room12 = { class_id: DEMO.room12 };
  const upload = async (path: string, params = {}, caller = teacher): Promise<string> =>
    (await caller.post(path, { image_data, ...params })).response.url;
  // Dates of 0 make the uploads that nothing holds due at once. What can still be fetched after
  // the removal is therefore kept by something that uses it.
  const status = async (url: string) => {
    // The day is over in which what was uploaded has to find its place.
    service.db.run("UPDATE unused_file SET remove_date = 0");
    removeUnusedFiles(service);
    await Promise.all(service.running);
    return (await fetch(url)).status;
  };
  const photo = await upload("/api/person/upload_profile_photo");
  await teacher.post("/api/person/set_profile_photo", { photo_id: photo });
  expect(await status(photo)).toBe(200);
  await teacher.post("/api/person/set_profile_photo", { photo_id: "fox" });
  expect(await status(photo)).toBe(404);

  const newcomer = kivora.as(DEMO.newTeacher);
  const portrait = await upload("/api/person/upload_profile_photo", {}, newcomer);
  await newcomer.post("/api/person/set_profile_photo", { photo_id: portrait });
  // The row is removed without any call about the photo, so letting go of the file has to follow
  // from the deletion itself.
  service.db.remove("person", { person_id: DEMO.newTeacher });
  expect(await status(portrait)).toBe(404);

  const icon = await upload("/api/class/upload_icon_photo", room12);
  await teacher.post("/api/class/edit", { ...room12, icon_id: icon });
  expect(await status(icon)).toBe(200);
  await teacher.post("/api/class/edit", { ...room12, icon_id: "fox" });
  expect(await status(icon)).toBe(404);
});
