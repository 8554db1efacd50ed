/*
 * Streams posts as one zip with a folder for each. filesOf lists a folder's content, media by path
 * and words as text, and archivePosts writes the entries one after another. The zip library hands
 * its output to a callback that fills a shared array, and the generator empties that array after
 * each push, so the reader's pace sets how fast stored files are read.
 */
import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { strToU8, Zip, ZipPassThrough } from "fflate";
import type { ItemRecord } from "../../../src/core/records/item";
import type { Days } from "../../days";
import { fileNameIn, pathOf } from "../../files/stored_files";
import type { Service } from "../../service";
import { linksOn } from "./links_on";
import { namesOn, teachersFoldersOn } from "./names_on";

interface ArchivedFile {
  name: string;
  /** A stored file, or the text itself. */
  path?: string;
  text?: string;
}

/** A folder for each post, with its pictures, recordings and words. Written as it is read, however large it gets. */
export async function* archivePosts(
  service: Service,
  items: AsyncIterable<ItemRecord>,
  days: Days,
): AsyncGenerator<Uint8Array> {
  const chunks: Uint8Array[] = [];
  let failure: Error | null = null;
  const zip = new Zip((error, chunk) => {
    failure ??= error;
    chunks.push(chunk);
  });
  let count = 0;
  for await (const item of items) {
    const time = days.clockAt(item.create_date);
    const number = String(++count).padStart(3, "0");
    // The running number keeps folders apart when day and names are the same: the seventh post
    // gets 007. Empty names simply drop out.
    const folder = [time.split(" ")[0], number, namesFor(item), ...teachersFoldersOn(item)]
      .filter(Boolean)
      .join(" ");
    for (const file of filesOf(service, item, folder)) {
      // A missing file is passed over before its entry is added, since an added entry can't be
      // taken back out of the zip.
      if (file.path && !(await stat(file.path).catch(() => undefined))) continue;
      const entry = new ZipPassThrough(file.name);
      // By it picture programs sort a child's year.
      entry.mtime = time;
      // The entry's header is written here, so its name and time must be set before, and its
      // content can only be pushed after.
      zip.add(entry);
      if (file.path) {
        for await (const chunk of createReadStream(file.path)) {
          entry.push(chunk as Uint8Array);
          yield* chunks.splice(0);
        }
      }
      // Ends the entry: words go in whole here, a stored file gets an empty last piece.
      entry.push(strToU8(file.text ?? ""), true);
      yield* chunks.splice(0);
      if (failure) throw failure as Error;
    }
  }
  // Writes the closing list of entries, which zip readers look up.
  zip.end();
  yield* chunks.splice(0);
}

/** Whose a post is, as any system takes it for a folder. */
function namesFor(item: ItemRecord): string {
  const names = namesOn(item).replaceAll(/[\p{Cc}<>:"/\\|?*]/gu, " ");
  // Some can't open long paths, or names that end with a dot.
  return /^.{0,60}/u.exec(names)![0].replace(/[\s.]+$/, "");
}

function filesOf(service: Service, item: ItemRecord, folder: string): ArchivedFile[] {
  const files: ArchivedFile[] = [];
  // Addresses that aren't stored files are dropped; for an attachment, linksOn puts those into the
  // words instead.
  const add = (name: string, address: string | undefined) => {
    const stored = fileNameIn(address ?? "");
    if (stored)
      files.push({ name: `${folder}/${name}.${stored.split(".")[1]}`, path: pathOf(service, stored) });
  };
  for (const [index, page] of (item.pages?.objects ?? []).entries()) {
    const name = `page-${index + 1}`;
    add(name, page.composite_image_url);
    add(`${name}-video`, page.video_url);
    add(`${name}-voice`, page.audio_caption_url);
    const actions = page.composite_image_map.compositeImageMap?.flatMap((hotspot) => hotspot.actions) ?? [];
    // The place counts all actions, links too: a link and then a video on the first page give
    // page-1-video-2.
    for (const [place, { action, payload }] of actions.entries()) {
      if (action === "video") add(`${name}-video-${place + 1}`, payload.videoSrc);
      if (action === "audio") add(`${name}-voice-${place + 1}`, payload.audioSrc);
    }
  }
  for (const [index, { image_url }] of (item.album_image_info_list ?? []).entries())
    add(`photo-${index + 1}`, image_url);
  if (!item.pages && !item.album_image_info_list) add("picture", item.main_image_url);
  add("video", item.video_file_url);
  add("voice", item.audio_file_url);
  add("attachment", item.attachment?.url);
  const comments = item.comments.objects.filter(({ is_approved }) => is_approved);
  // Building the words also adds the comments' recordings, so a comment without text can point to
  // its file, as in (comment-2).
  const words = [
    namesOn(item),
    ...(item.pages?.objects.map(({ caption }) => caption) ?? [item.text]),
    ...linksOn(item),
    ...comments.map(({ author, text, audio_url }, index) => {
      const name = `comment-${index + 1}`;
      add(name, audio_url);
      return `${author.display_name}: ${text ?? `(${name})`}`;
    }),
  ];
  files.push({ name: `${folder}/words.txt`, text: words.filter(Boolean).join("\n\n") });
  return files;
}
