import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import type { Context } from "hono";
import type { AssetUploadGrant } from "../../src/core/records/uploads";
import { knownExtension } from "../files/file_types";
import { fileUrl, grantFile, isFileName, storeFile } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { allow, type Session } from "../rights";
import { seesClass } from "../school/rights";
import type { Service } from "../service";

/** Seconds: a draft that waits on a device for months must still be able to send its files. */
const GRANT_LIVES = 365 * 24 * 3600;

export function requestUpload({ service, db, parameters, session }: ApiRequest<Session>): AssetUploadGrant {
  const classId = parameters.optionalText("class_id");
  allow(!classId || seesClass(db, session, classId));
  const extension = knownExtension(parameters.text("file_extension"));
  if (!extension) throw new ServiceError(400, "Kivora can't take this kind of file.");
  const grant = () => presentGrant(service, grantFile({ service, session, classId }, extension));
  return { ...grant(), retry_dict: grant() };
}

function presentGrant(service: Service, name: string): AssetUploadGrant {
  return {
    asset_s3_id: name,
    bucket: "files",
    hostname: new URL(service.filesOrigin).host,
    signed_asset_url: fileUrl(service, name),
    upload_request: {
      url: `${service.pageOrigin}/upload/${name}/${signatureOf(service, name)}`,
      method: "PUT",
      headers: {},
    },
  };
}

/** The same file may come again, after a broken connection for instance, until something holds it. */
export async function receiveUpload(service: Service, context: Context): Promise<Response> {
  const { name = "", signature = "" } = context.req.param() as { name?: string; signature?: string };
  if (!isFileName(name) || !service.secrets.isSigned(`upload ${name}`, signature)) {
    return context.text("This upload was not granted.", 403);
  }
  const file = service.db.get<{ grant_date: number; is_held: number }>(
    "SELECT grant_date, is_held FROM stored_file WHERE name = @name",
    { name },
  );
  if (!file || file.is_held || service.now() - file.grant_date > GRANT_LIVES) {
    return context.text("This upload has ended.", 403);
  }
  const { body } = context.req.raw;
  try {
    await storeFile(service, name, body ? Readable.fromWeb(body as ReadableStream) : Readable.from([]));
  } catch (error) {
    if (error instanceof ServiceError) return context.text(error.errorDict.error_title, 413);
    // The sender has gone; nobody reads this answer.
    if (context.req.raw.signal.aborted) return context.text("The upload broke off.", 400);
    throw error;
  }
  return context.body(null, 204);
}

function signatureOf({ secrets }: Service, name: string): string {
  return secrets.sign(`upload ${name}`);
}
