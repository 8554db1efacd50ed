import type { ItemRow } from "../../access/posts";
import { keepBytes } from "../../files/unused_files";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { fileIn, readForm } from "../../http/form_file";

/** Two minutes of the largest format that recorders send. */
const LARGEST_VOICE = 25_000_000;
/** Recorders and phones name MP3 in two ways. */
const FORMATS = new Map([
  ["mp3", "mp3"],
  ["mpeg", "mp3"],
  ["m4a", "m4a"],
  ["mp4", "mp4"],
  ["wav", "wav"],
  ["webm", "webm"],
]);

/** The recording of a comment, a note or an activity, the file "audio_file" of a multipart form. Answers its storage id. */
export async function receiveVoice(
  { service, session, context, parameters }: ApiRequest,
  { class_id }: Pick<ItemRow, "class_id">,
): Promise<string> {
  const bytes = await fileIn(await readForm(context, LARGEST_VOICE), "audio_file");
  if (!bytes) throw refused("The recording didn't arrive.", "Please try to send it again.");
  const named = parameters.optionalText("format") ?? parameters.optionalText("audio_format");
  const format = FORMATS.get(named?.toLowerCase() ?? "mp3");
  if (!format) throw refused("Kivora can't play this kind of recording.");
  return keepBytes({ service, session, classId: class_id ?? undefined }, format, bytes);
}
