import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { strToU8, Zip, ZipPassThrough } from "fflate";
import type { ItemRecord } from "../../../src/core/records/item";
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
export async function* archivePosts(service: Service, items: ItemRecord[]): AsyncGenerator<Uint8Array> {
  const chunks: Uint8Array[] = [];
  let failure: Error | null = null;
  const zip = new Zip((error, chunk) => {
    failure ??= error;
    chunks.push(chunk);
  });
  for (const [index, item] of items.entries()) {
    for (const file of filesOf(service, item, index + 1)) {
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

function filesOf(service: Service, item: ItemRecord, number: number): ArchivedFile[] {
  const date = new Date(item.create_date * 1000).toISOString().slice(0, 10);
  const folder = `${date} ${String(number).padStart(3, "0")}`;
  const files: ArchivedFile[] = [];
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
    }
  }
  for (const [index, { image_url }] of (item.album_image_info_list ?? []).entries())
    add(`photo-${index + 1}`, image_url);
  if (!item.pages && !item.album_image_info_list) add("picture", item.main_image_url);
  add("video", item.video_file_url);
  add("voice", item.audio_file_url);
  add("attachment", item.attachment?.url);
  const words = [
    namesOn(item),
    ...(item.pages?.objects.map(({ caption }) => caption) ?? [item.text]),
    ...item.comments.objects.map(
      ({ author, text, is_approved }) => text && is_approved && `${author.display_name}: ${text}`,
    ),
  ];
  files.push({ name: `${folder}/words.txt`, text: words.filter(Boolean).join("\n\n") });
  return files;
}
