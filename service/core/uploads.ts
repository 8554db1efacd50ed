import type { Context } from "hono";
import type { AssetUploadGrant } from "../../src/core/records/uploads";
import { DAY } from "../days";
import { knownExtension, shownType } from "../files/file_types";
import { fileUrl, grantFile, isFileName, storeFile } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { refused, ServiceError } from "../http/errors";
import { streamBody } from "../http/read_body";
import { allow, type Session } from "../rights";
import { seesClass } from "../people/rights";
import type { Service } from "../service";

/** Seconds: a draft that waits on a device for months must still be able to send its files. */
const GRANT_LIVES = 365 * DAY;

/** Pages take films of ten minutes, however large these are. */
const LARGEST_FILM = 2_000_000_000;

/** Bytes that somebody may send within a month without using them. Films are taken again and again. */
const MOST_UNUSED = 10 * LARGEST_FILM;

export function requestUpload({ service, db, parameters, session }: ApiRequest<Session>): AssetUploadGrant {
  const classId = parameters.optionalText("class_id");
  allow(!classId || seesClass(db, session, classId));
  const extension = knownExtension(parameters.text("file_extension"));
  if (!extension) throw refused("Kivora can't take this kind of file.");
  refuseHoard(service, {
    person_id: session.personId ?? null,
    class_id: classId ?? (session.kind === "class" ? session.classId : null),
  });
  const grant = () => {
    const name = grantFile({ service, session, classId }, extension);
    // Unless something shows the file by then.
    db.put("unused_file", { name, remove_date: service.now() + GRANT_LIVES });
    return presentGrant(service, name);
  };
  return { ...grant(), retry_dict: grant() };
}

/** A device of a class has no person. All its children use it, so what they have given up counts for a day alone. */
function refuseHoard(
  { db, now }: Service,
  { person_id, class_id }: { person_id: string | null; class_id: string | null },
): void {
  const owner = person_id ? "person_id = @person_id" : "class_id = @class_id AND person_id IS NULL";
  const bytes = db.count(
    `SELECT coalesce(sum(size), 0) FROM stored_file WHERE ${owner} AND NOT is_held AND grant_date > @since`,
    { person_id, class_id, since: now() - (person_id ? 30 : 1) * DAY },
  );
  if (bytes < MOST_UNUSED) return;
  throw new ServiceError(
    413,
    "There are too many files without a post.",
    "Please post what you have begun before you add more.",
  );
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

interface StoredFile {
  person_id: string | null;
  class_id: string | null;
  grant_date: number;
  is_held: number;
}

/** The same file may come again, after a broken connection for instance, until something holds it. */
export async function receiveUpload(service: Service, context: Context): Promise<Response> {
  const { name = "", signature = "" } = context.req.param() as { name?: string; signature?: string };
  if (!isFileName(name) || !service.secrets.isSigned(`upload ${name}`, signature)) {
    return context.text("This upload was not granted.", 403);
  }
  const refuse = () => refuseUpload(service, name);
  try {
    refuse();
    const largest = shownType(name)?.startsWith("video/") ? LARGEST_FILM : undefined;
    await storeFile(service, name, streamBody(context.req.raw), { largest, refuse });
  } catch (error) {
    if (!(error instanceof ServiceError)) throw error;
    const { error_title, error_code } = error.errorDict;
    return context.text(error_title, error_code as 403 | 408 | 413);
  }
  return context.body(null, 204);
}

function refuseUpload(service: Service, name: string): void {
  const file = service.db.get<StoredFile>(
    "SELECT person_id, class_id, grant_date, is_held FROM stored_file WHERE name = @name",
    { name },
  );
  if (!file || file.is_held || service.now() - file.grant_date > GRANT_LIVES) {
    throw new ServiceError(403, "This upload has ended.");
  }
  refuseHoard(service, file);
}

function signatureOf({ secrets }: Service, name: string): string {
  return secrets.sign(`upload ${name}`);
}
