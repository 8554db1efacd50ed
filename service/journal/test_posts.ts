/*
 * Builds posts for tests and sends them to the service as zips. packPost makes the entries,
 * sendPost zips and sends them, and post does both in one call and throws unless the post is
 * accepted. A test that expects a refusal uses sendPost, which returns the outcome instead. upload
 * brings over a single file beforehand and returns its id.
 */
import { randomUUID } from "node:crypto";
import { strToU8, zipSync } from "fflate";
import type { ItemRecord } from "../../src/core/records/item";
import type { CanvasUploadManifest, ItemUploadManifest } from "../../src/core/records/item_upload";
import type { AssetUploadGrant } from "../../src/core/records/uploads";
import type { Caller, Reply } from "../test_service";

/** A small white picture. */
export const JPEG = Buffer.from(
  "/9j/2wBDAP//////////////////////////////////////////////////////////////////////////////////////2wBDAf//////////////////////////////////////////////////////////////////////////////////////wAARCAAGAAgDASIAAhEBAxEB/8QAFQABAQAAAAAAAAAAAAAAAAAAAAP/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/8QAFAEBAAAAAAAAAAAAAAAAAAAAAP/EABQRAQAAAAAAAAAAAAAAAAAAAAD/2gAMAwEAAhEDEQA/AKAA/9k=",
  "base64",
);

/**
 * Works in two steps: the service grants an address and a method, then the bytes go there.
 */
export async function upload(caller: Caller, extension = "png", bytes: Uint8Array = JPEG): Promise<string> {
  const { response } = await caller.post<AssetUploadGrant>("/api/item/request_asset_upload", {
    file_extension: extension,
    item_id: "null",
  });
  const { url, method } = response.upload_request;
  const reply = await fetch(url, { method, body: new Uint8Array(bytes) });
  // Only 204 counts as success, so even a 200 fails the test.
  if (reply.status !== 204) throw new Error(`The upload ended with ${reply.status}.`);
  return response.asset_s3_id;
}

/**
 * All fields are optional, since packPost fills in an empty list or null for what is left out.
 */
interface PostedPage {
  objects?: object[];
  caption?: string;
  hotspots?: object[];
  audio_caption_id?: string;
  video_id?: string;
}

/** A zip as the page packs it: the changed pages with their files, and the manifest last. */
export function packPost(
  classId: string | undefined,
  pages: Record<string, PostedPage | "keep" | "delete">,
  fields: Partial<CanvasUploadManifest> = {},
): { item_id: string; entries: Record<string, Uint8Array> } {
  const entries: Record<string, Uint8Array> = {};
  // The given fields come last and replace the defaults, item_id included. The order of pages is
  // that of the keys without the deleted ones: { a: {}, b: "delete" } sorts just "a", though both
  // get an entry in pages.
  const manifest: CanvasUploadManifest = {
    item_id: randomUUID(),
    class_id: classId,
    item_primary_type: "collection",
    sorted_item_page_ids: Object.keys(pages).filter((id) => pages[id] !== "delete"),
    pages: {},
    files: {},
    ...fields,
  };
  for (const [id, page] of Object.entries(pages)) {
    // A page that is kept or deleted brings no files, only its action.
    if (typeof page === "string") {
      manifest.pages[id] = { action: page };
      continue;
    }
    // These are the names inside the zip. The manifest lists them under keys without the ending,
    // such as image_a for image_a.jpg, and the page refers to those keys, so all three places must
    // agree.
    const [picture, canvas] = [`image_${id}.jpg`, `canvas_${id}.json`];
    entries[picture] = JPEG;
    entries[canvas] = strToU8(JSON.stringify({ objects: page.objects ?? [] }));
    manifest.files[`image_${id}`] = { file_name: picture, width: 800, height: 600, action: "update" };
    manifest.files[`canvas_${id}`] = { file_name: canvas, action: "update" };
    manifest.pages[id] = {
      action: "update",
      composite_image_file_key: `image_${id}`,
      canvas_json_file_key: `canvas_${id}`,
      composite_image_map: { compositeImageMap: (page.hotspots ?? []) as [] },
      link_ref_id: `ref-${id}`,
      caption: page.caption ?? null,
      video_id: page.video_id ?? null,
      audio_caption_id: page.audio_caption_id ?? null,
    };
  }
  // Turned into text only now, because the loop was still adding pages and files to the manifest.
  entries["item.json"] = strToU8(JSON.stringify(manifest));
  return { item_id: manifest.item_id, entries };
}

export async function sendPost(
  caller: Caller,
  entries: Record<string, Uint8Array>,
  params: Record<string, string> = { type: "new_item" },
): Promise<Reply<ItemRecord>> {
  // Level 0 stores the files without compressing them.
  const reply = await caller.fetch(`/api/item/add_zip?${new URLSearchParams(params)}`, {
    method: "POST",
    headers: { "content-type": "application/zip" },
    body: new Uint8Array(zipSync(entries, { level: 0 })),
  });
  const {
    status,
    response,
    error_dict: error,
  } = (await reply.json()) as {
    status: string;
    response: ItemRecord;
    error_dict?: Reply["error"];
  };
  // A refusal gives its error code, or the HTTP status if there is none, so a test can compare the
  // outcome with either.
  return { outcome: status === "OK" ? "OK" : (error?.error_code ?? reply.status), response, error };
}

/** Posts pages as a new post and answers what the service made of it. */
export async function post(
  caller: Caller,
  classId: string,
  pages: Record<string, PostedPage> = { a: {} },
  fields: Partial<CanvasUploadManifest> = {},
  params: Record<string, string> = {},
): Promise<ItemRecord> {
  const { entries } = packPost(classId, pages, fields);
  // The params come after the type and can replace it.
  const { outcome, response, error } = await sendPost(caller, entries, { type: "new_item", ...params });
  if (outcome !== "OK") throw new Error(`The post was refused: ${JSON.stringify(error ?? outcome)}`);
  return response;
}

/**
 * Packs the manifest just as it is given, without the defaults of packPost, so a test can send an
 * incomplete one. It replaces an item.json among the files.
 */
export function manifestZip(manifest: Partial<ItemUploadManifest>, files: Record<string, Uint8Array> = {}) {
  return { ...files, "item.json": strToU8(JSON.stringify(manifest)) };
}
