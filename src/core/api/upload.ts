import type { AssetUploadGrant } from "../records/uploads";
import { ClientNetworkError, HttpError } from "./api_error";
import { postAsUser } from "./request_as_user";
import { transfer, type TransferProgress } from "./transfer";

interface UploadOptions {
  headers?: Record<string, string>;
  /** Ends the upload with status 499. */
  signal?: AbortSignal;
  onProgress?(progress: TransferProgress): void;
}

export async function uploadXHR(
  url: string,
  method: string,
  body: Blob,
  { headers, signal, onProgress }: UploadOptions = {},
): Promise<void> {
  const failWith = (status: number, statusText: string, underlyingError?: unknown) =>
    Object.assign(new HttpError({ status, statusText: statusText || "Unknown Error" }), { underlyingError });
  const reply = await transfer(url, { method, body, headers, signal }, onProgress).catch(
    (failure: unknown) => {
      throw signal?.aborted ? failWith(499, "Client Closed Request") : failWith(-1, "", failure);
    },
  );
  if (!reply.ok) throw failWith(reply.status, reply.statusText);
}

/** Uploads go through our own origin, so that networks which only allow Kivora let them pass. */
export function getS3UploadUrlProxy(url: string): string {
  return url.includes("/upload") ? url : `/upload?${new URLSearchParams({ url })}`;
}

/** For a single small file; media of posts go through the asset uploader. */
export async function uploadFileToS3(file: File): Promise<{ signedUrl: string; s3Id: string }> {
  const grant = await postAsUser<AssetUploadGrant>("/api/item/request_asset_upload", {
    file_extension: file.name.slice(file.name.lastIndexOf(".") + 1),
  });
  const used = await sendToGrant(file, grant);
  return { signedUrl: used.signed_asset_url, s3Id: used.asset_s3_id };
}

/** Answers the grant that the file went up with: it may be the second one. */
async function sendToGrant(file: File, grant: AssetUploadGrant): Promise<AssetUploadGrant> {
  const { url, method, headers } = grant.upload_request;
  try {
    await uploadXHR(url, method, file, { headers: { ...headers, "Content-Type": file.type } });
    return grant;
  } catch (failure) {
    if (!grant.retry_dict?.upload_request) throw new ClientNetworkError(failure);
    return sendToGrant(file, { ...grant.retry_dict, retry_dict: null });
  }
}
