import { Readable } from "node:stream";
import { parse } from "node:path";
import { fileUrl, grantFile, holdFile, storeFile } from "../../files/stored_files";
import { refused } from "../../http/errors";
import { readForm } from "../../http/form_file";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";

const MOST_BYTES = 200_000_000;

/**
 * Takes files of any kind: they lie on the origin of stored files, where browsers show media alone and save all else.
 * How the file is sent stands in its address, which nobody can guess.
 */
export async function uploadStaticFile(request: StaffRequest): Promise<{ url: string }> {
  const { service, db, parameters, context } = request;
  const file = (await readForm(context, MOST_BYTES)).get("file");
  if (!(file instanceof File) || !file.size) {
    throw refused("This file is empty.", "Please choose another one.");
  }
  const { name: title, ext } = parse(file.name);
  const name = grantFile(request, /^\.([a-z0-9]{1,10})$/i.exec(ext)?.[1]!.toLowerCase() ?? "bin");
  await storeFile(service, name, Readable.from([Buffer.from(await file.arrayBuffer())]));
  holdFile(db, name);
  noteDeed(request, name, "was uploaded for everybody");
  const url = new URL(fileUrl(service, name));
  if (parameters.flag("is_download")) url.searchParams.set("save_as", title);
  if (parameters.flag("should_not_cache")) url.searchParams.set("cached", "no");
  return { url: url.href };
}
