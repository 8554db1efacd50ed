import type {
  CanvasUploadManifest,
  ChangedPageUpload,
  LegacyUploadManifest,
} from "../../../src/core/records/item_upload";
import type { ItemRow } from "../../access/posts";
import { isScalable, pictureExtension } from "../../files/file_types";
import { isFileName, isHeld, mayUseFile } from "../../files/stored_files";
import { keepBytes } from "../../files/unused_files";
import { pauseAfter } from "../../pauses";
import type { Session } from "../../rights";
import type { Service } from "../../service";
import { fileIdsIn, withoutAddresses } from "../canvas_files";
import { missingFile } from "../item_files";
import type { PageRow, StoredAttachment } from "../items";
import { readObjects } from "../page_words";
import { removeUnsoundObjects } from "../sound_canvas";
import { answersIn, hotspotsIn, questionsIn } from "./drawable_parts";
import { flatten } from "./flatten";
import { parse } from "./manifest";
import { idsIn, isRecord, numberOf, textOf, webAddressOf } from "../../http/json_values";
import { isPdf, tooLarge, unreadable, type Entries } from "./read_upload";

/**
 * What a page and a post may hold, far above what people draw: half an hour of lines without a pause. Everybody would wait
 * while larger ones are read, with each look at the post.
 */
const LARGEST_CANVAS = 3_000_000;
const MOST_OBJECTS = 20_000;
const LARGEST_POST = 20_000_000;
/** Letters of what feeds bring along: the links and sounds of a page, or the questions of a post. */
const LONGEST_PART = 200_000;

/** What an upload brings, with all its files on the disk, ready to be saved at one stroke. */
export interface Content {
  columns: Partial<ItemRow>;
  /** Only for posts with pages. */
  pages?: { order: string[]; changed: NewPage[]; deleted: string[] };
  /** The files of the post itself; nothing leaves them as they are. */
  files?: string[];
}

type NewPage = Omit<PageRow, "item_id" | "position" | "must_stay"> & { files: string[] };

export interface Upload {
  service: Service;
  session: Session;
  entries: Entries;
  itemId: string;
  classId?: string;
}

export async function canvasContent(upload: Upload, manifest: CanvasUploadManifest): Promise<Content> {
  const uploads = Object.entries(manifest.pages);
  const changed: NewPage[] = [];
  let left = LARGEST_POST - lengthOfOthers(upload, Object.keys(manifest.pages));
  // One after the other: all at once would fill the memory.
  for (const [pageId, page] of uploads) {
    if (page.action !== "update") continue;
    const saved = await changedPage(upload, manifest, pageId, page);
    left -= saved.canvas?.length ?? 0;
    // Many pages may name the same large file.
    if (left < 0) throw tooLarge();
    changed.push(saved);
  }
  const attachment = await attachedPdf(upload, manifest);
  const { questions_json: questions, question_responses_json: responses } = manifest;
  return {
    columns: {
      primary_item_type: manifest.item_primary_type,
      ...(isRecord(questions) && { questions: partOf(questionsIn(questions)) }),
      ...(isRecord(responses) && { question_responses: partOf(answersIn(responses)) }),
      ...(attachment && { attachment: JSON.stringify(attachment), file_mime_type: "application/pdf" }),
    },
    pages: {
      order: manifest.sorted_item_page_ids,
      changed,
      deleted: uploads.filter(([, { action }]) => action === "delete").map(([pageId]) => pageId),
    },
    ...(attachment?.file && { files: [attachment.file] }),
  };
}

async function changedPage(
  upload: Upload,
  { files }: CanvasUploadManifest,
  item_page_id: string,
  page: ChangedPageUpload,
): Promise<NewPage> {
  const entryOf = (key: unknown, largest?: number) =>
    upload.entries.read(files[String(key)]?.file_name, largest);
  const bytes = await entryOf(page.canvas_json_file_key, LARGEST_CANVAS);
  const canvas = await parse(bytes);
  if (!isRecord(canvas) || !Array.isArray(canvas.objects)) throw unreadable();
  if (canvas.objects.length > MOST_OBJECTS) throw tooLarge();
  await pauseAfter(bytes?.length);
  if (removeUnsoundObjects(canvas)) throw unreadable();
  const hotspots = withoutAddresses(hotspotsIn(page.composite_image_map?.compositeImageMap));
  const picture = await entryOf(page.composite_image_file_key);
  const { width, height, s3_id } = files[String(page.composite_image_file_key)] ?? {};
  const photo = textOf(s3_id);
  if (photo && !isScalable(photo)) throw unreadable();

  const [audio, video] = [textOf(page.audio_caption_id), textOf(page.video_id)];
  await pauseAfter(bytes?.length);
  const files_ = [
    ...fileIdsIn(canvas),
    ...fileIdsIn(hotspots),
    ...[audio, video, photo].filter((id) => id !== null),
  ];
  checkFiles(upload, files_);
  const image = picture ? await keepPicture(upload, picture) : photo;
  const bare = withoutAddresses(canvas);
  await pauseAfter(bytes?.length);
  const saved = JSON.stringify(bare);
  return {
    item_page_id,
    link_ref_id: textOf(page.link_ref_id, 100),
    image,
    image_width: numberOf(width),
    image_height: numberOf(height),
    caption: textOf(page.caption),
    audio_caption: audio,
    audio_caption_duration: numberOf(page.audio_caption_duration),
    video,
    video_duration: numberOf(page.video_duration),
    hotspots: partOf(hotspots),
    ...(await readObjects(upload.service, canvas.objects)),
    canvas: saved,
    files: image ? [image, ...files_] : files_,
  };
}

function partOf(value: object): string {
  const json = JSON.stringify(value);
  if (json.length > LONGEST_PART) throw tooLarge();
  return json;
}

/** Letters on the stored pages that an upload leaves as they are. */
function lengthOfOthers({ service: { db }, itemId }: Upload, sentIds: string[]): number {
  return db.count(
    `SELECT coalesce(sum(length(canvas)), 0) FROM item_page
     WHERE item_id = @itemId AND item_page_id NOT IN (SELECT value FROM json_each(@ids))`,
    { itemId, ids: JSON.stringify(sentIds) },
  );
}

/**
 * A file must be the sender's or the class's, and all of it must have arrived. Answers also show what their template does,
 * and copied pages what theirs do. A document stays where it is: others would read the pages that were left out.
 */
function checkFiles({ service: { db }, session, classId }: Upload, names: string[]): void {
  const mayShow = (name: string) =>
    isFileName(name) &&
    (mayUseFile(db, session, name, classId) || (!name.endsWith(".pdf") && isHeld(db, name)));
  if (!names.every(mayShow)) throw missingFile();
}

async function keepPicture(upload: Upload, bytes: Uint8Array): Promise<string> {
  const extension = pictureExtension(bytes);
  if (!extension) throw unreadable();
  return keepBytes(upload, extension, bytes);
}

/** The PDF from which the pages were made: it went up by itself, or lies in the zip. */
async function attachedPdf(
  upload: Upload,
  { s3_pdf_attachment: uploaded, files }: CanvasUploadManifest,
): Promise<StoredAttachment | undefined> {
  const packed = files.attachment;
  const source_url = webAddressOf(uploaded?.url ?? packed?.url);
  const num_pages = numberOf(uploaded?.num_pages ?? packed?.num_pages) ?? undefined;
  const details = { source_url, num_pages, pictures: idsIn(uploaded?.page_s3_ids ?? packed?.page_s3_ids) };
  if (uploaded) {
    const file = String(uploaded.s3_id);
    checkFiles(upload, [file]);
    if (!file.endsWith(".pdf")) throw unreadable();
    return { file, ...details };
  }
  const bytes = packed && (await upload.entries.read(packed.file_name));
  if (!bytes) return undefined;
  if (!isPdf(bytes)) throw unreadable();
  const file = await keepBytes(upload, "pdf", bytes);
  return { file, ...details };
}

/** A note, or an edit of a post that has no pages. `before` is the stored post. */
export async function legacyContent(
  upload: Upload,
  { metadata, files }: LegacyUploadManifest,
  before?: ItemRow,
): Promise<Content> {
  const entryOf = (file?: { file_name?: string }) => upload.entries.read(file?.file_name);
  const text = textOf(isRecord(metadata) ? metadata.text?.content : undefined);
  const drawn = [await entryOf(files.drawing_image), await entryOf(files.text_image)];
  const layers = drawn.filter((layer) => layer !== undefined);
  const rear = await entryOf(files.rear_image);
  const picture = layers.length ? await flatten(upload.service, rear ?? before?.image, layers) : rear;
  const image = picture && (await keepPicture(upload, picture));

  const voice = files.audio_recording;
  const sound = await entryOf(voice);
  const audio = sound && (await keepBytes(upload, "mp3", sound));
  const columns: Partial<ItemRow> = {
    text,
    ...(image && {
      image,
      image_width: numberOf(files.rear_image?.width),
      image_height: numberOf(files.rear_image?.height),
    }),
    ...(audio && { audio, audio_duration: numberOf(voice?.length) }),
    // A new note that is sent again may have lost its voice since. Edits name one also where it stays.
    ...((!voice || voice.action === "delete") && { audio: null, audio_duration: null }),
  };
  const { image: shown, audio: heard, video, attachment } = { ...before, ...columns };
  const attached = attachment ? (JSON.parse(attachment) as StoredAttachment).file : undefined;
  return { columns, files: [shown, heard, video, attached].filter((name) => typeof name === "string") };
}
