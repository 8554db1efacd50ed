import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import type { Session } from "../../rights";
import type { ItemRow } from "../items";
import { keepBytes } from "../item_files";
import { readBytes } from "./read_upload";

/** Two minutes of the largest format that recorders send. */
const LARGEST_VOICE = 25_000_000;
const FORMATS = ["mp3", "m4a", "wav", "webm", "mp4"];

/** The recording of a comment or note, the file "audio_file" of a multipart form. Answers its storage id. */
export async function receiveVoice(
  { service, session, context, parameters }: ApiRequest<Session>,
  { class_id }: ItemRow,
): Promise<string> {
  const body = await readBytes(context.req.raw, LARGEST_VOICE);
  const headers = { "content-type": context.req.header("content-type") ?? "" };
  const form = await new Response(new Uint8Array(body), { headers }).formData().catch(() => undefined);
  const file = form?.get("audio_file");
  if (!(file instanceof Blob) || !file.size) {
    throw new ServiceError(400, "The recording didn't arrive.", "Please try to send it again.");
  }
  const format = parameters.optionalText("format")?.toLowerCase() ?? "mp3";
  if (!FORMATS.includes(format)) throw new ServiceError(400, "Kivora can't play this kind of recording.");
  const bytes = new Uint8Array(await file.arrayBuffer());
  return keepBytes(service, session, format, bytes, class_id ?? undefined);
}
