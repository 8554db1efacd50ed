import { post } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import type { ItemUploadParams } from "./upload_fields";

/**
 * Sends the zip of a post. Sending the same once more is safe. Whoever uses the page when the reply comes, the work is no
 * longer unfinished.
 */
export function sendPost(zipFile: Blob, params: Partial<ItemUploadParams>): Promise<ItemRecord> {
  const headers = { "content-type": "application/zip" };
  const upload = { query: params, body: zipFile, headers, outlivesAccount: true };
  return post("/api/item/add_zip", null, upload);
}
