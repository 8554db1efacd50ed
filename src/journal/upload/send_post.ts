import { post } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import type { ItemUploadParams } from "./upload_fields";

/** Sends the zip of a post. Sending the same once more is safe. */
export function sendPost(zipFile: Blob, params: Partial<ItemUploadParams>): Promise<ItemRecord> {
  const headers = { "content-type": "application/zip" };
  return post("/api/item/add_zip", null, { query: params, body: zipFile, headers });
}
