import type { AssetUploadGrant } from "../records/uploads";
import { ClientNetworkError, HttpError } from "./api_error";
import { postAsUser } from "./request_as_user";

export interface UploadProgress {
  loaded: number;
  total: number;
}

interface UploadOptions {
  headers?: Record<string, string>;
  /** Ends the upload with status 499. */
  signal?: AbortSignal;
  onProgress?(progress: UploadProgress): void;
}

/** `fetch` can't tell how far an upload has come. */
export function uploadXHR(
  url: string,
  method: string,
  body: Blob,
  { headers = {}, signal, onProgress }: UploadOptions = {},
): Promise<XMLHttpRequest> {
  return new Promise((done, fail) => {
    const request = new XMLHttpRequest();
    const end = (finish: () => void) => {
      signal?.removeEventListener("abort", cancel);
      finish();
    };
    const failWith = ({ status, statusText }: { status: number; statusText: string }) =>
      end(() => fail(new HttpError({ status: status || -1, statusText: statusText || "Unknown Error" })));
    const cancel = () => {
      request.abort();
      failWith({ status: 499, statusText: "Client Closed Request" });
    };
    request.open(method, url);
    for (const [name, value] of Object.entries(headers))
      if (name && value) request.setRequestHeader(name, value);
    if (onProgress) request.upload.addEventListener("progress", onProgress);
    request.addEventListener("load", () => {
      if (request.status >= 200 && request.status <= 299) end(() => done(request));
      else failWith(request);
    });
    request.addEventListener("error", () => failWith(request));
    signal?.addEventListener("abort", cancel);
    if (signal?.aborted) cancel();
    else request.send(body);
  });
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
    const response = await fetch(url, {
      method,
      headers: { ...headers, "Content-Type": file.type },
      body: file,
    });
    if (!response.ok) throw new HttpError(response);
    return grant;
  } catch (failure) {
    if (!grant.retry_dict?.upload_request) throw new ClientNetworkError(failure);
    return sendToGrant(file, { ...grant.retry_dict, retry_dict: null });
  }
}
