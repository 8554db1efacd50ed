import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { strToU8, Zip, ZipPassThrough } from "fflate";
import type { ItemRecord } from "../../../src/core/records/item";
import type { Days } from "../../days";
import { fileNameIn, pathOf } from "../../files/stored_files";
import type { Service } from "../../service";
import { namesOn } from "./names_on";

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
    for (const file of filesOf(
      service,
      item,
      `${days.dateOf(item.create_date)} ${String(++count).padStart(3, "0")}`,
    )) {
      if (file.path && !(await stat(file.path).catch(() => undefined))) continue;
      const entry = new ZipPassThrough(file.name);
      zip.add(entry);
      if (file.path) {
        for await (const chunk of createReadStream(file.path)) {
          entry.push(chunk as Uint8Array);
          yield* chunks.splice(0);
        }
      }
      entry.push(strToU8(file.text ?? ""), true);
      yield* chunks.splice(0);
      if (failure) throw failure as Error;
    }
  }
  zip.end();
  yield* chunks.splice(0);
}

function filesOf(service: Service, item: ItemRecord, folder: string): ArchivedFile[] {
  const files: ArchivedFile[] = [];
  const links: string[] = [];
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
    for (const [place, { action, payload }] of actions.entries()) {
      if (action === "video") add(`${name}-video-${place + 1}`, payload.videoSrc);
      if (action === "audio") add(`${name}-voice-${place + 1}`, payload.audioSrc);
      if (action === "link" && payload.type === "external") {
        links.push(wordsOf(payload.externalLinkDetails?.title, payload.destination));
      }
    }
  }
  for (const [index, { image_url }] of (item.album_image_info_list ?? []).entries())
    add(`photo-${index + 1}`, image_url);
  if (!item.pages && !item.album_image_info_list) add("picture", item.main_image_url);
  add("video", item.video_file_url);
  add("voice", item.audio_file_url);
  const { url, description } = item.attachment ?? {};
  if (url && !fileNameIn(url)) links.push(wordsOf(description, url));
  else add("attachment", url);
  const comments = item.comments.objects.filter(({ is_approved }) => is_approved);
  const words = [
    namesOn(item),
    ...(item.pages?.objects.map(({ caption }) => caption) ?? [item.text]),
    ...links,
    ...comments.map(({ author, text, audio_url }, index) => {
      const name = `comment-${index + 1}`;
      add(name, audio_url);
      return `${author.display_name}: ${text ?? `(${name})`}`;
    }),
  ];
  files.push({ name: `${folder}/words.txt`, text: words.filter(Boolean).join("\n\n") });
  return files;
}

function wordsOf(title: string | undefined, address: string): string {
  return [title, address].filter(Boolean).join("\n");
}
