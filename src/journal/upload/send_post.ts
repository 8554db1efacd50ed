import { serverService } from "../../console/requests/server_service";
import type { ItemRecord } from "../../core/records/item";
import type { ItemUploadParams } from "./upload_fields";

/** Sends the zip of a post. Sending the same once more is safe. Rejects with the `ErrorDict`. */
export function sendPost(zipFile: Blob, params: Partial<ItemUploadParams>): Promise<ItemRecord> {
  const headers = { "Content-Type": "application/zip" };
  return new Promise((resolve, reject) => {
    serverService.makeUploadRequest<ItemRecord>(
      "/api/item/add_zip",
      zipFile,
      { ...params },
      headers,
      resolve,
      reject,
    );
  });
}
