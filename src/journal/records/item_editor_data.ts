import { APPROVAL_STATUS, ItemType } from "../../core/records/enums";
import type { CompositeImageMap, ItemPermissions, ItemRecord, Size } from "../../core/records/item";
import type { CanvasUploadData, CompositeImageEntry, ItemUploadData } from "../../creative_tools";
import { isPublished } from "./is_published";

/** A duplicate is a copy that the service has made already. */
export type ItemUploadType = "new" | "edit" | "duplicate";

/** A post while somebody makes or changes it: a copy, so that leaving changes nothing. */
export interface ItemEditorData {
  item_id?: string;
  /** Of the stored post when it was opened, and a name for this editing of it: nobody may replace what they haven't seen. */
  version?: number;
  edit_id?: string;
  class_id?: string;
  approval_status?: ItemRecord["approval_status"];
  /** Who has it besides its students and their teachers: they would lose a draft. */
  readers?: "families" | "everybody";
  /** An `ItemType`. */
  primary_item_type?: string;
  in_response_to_prompt_id?: string;
  questions?: ItemRecord["questions"];
  question_responses?: ItemRecord["question_responses"];
  main_image_size?: Size;
  permissions?: Partial<ItemPermissions>;
  /** It is the work of several students. */
  isCommon?: boolean;
  /** Somebody else has made it. */
  isByOthers?: boolean;

  text: string;
  pages?: ItemRecord["pages"];

  /** The picture of a note, or of an older drawing or photo, as a data URL. */
  backgroundImageData: string | null;
  /** An address, or a data URL once it was recorded anew. */
  audio: string | null;
  /** In seconds. */
  audioTime: number;
  audio_file_url?: string;
  link: { url?: string; description?: string } | null;
  attachment: EditedAttachment | null;
  video_item?: Pick<ItemRecord, "rear_image_url" | "video_file_url" | "video_duration"> & {
    rear_image_size?: Size;
  };
  /** A film that was recorded just now: a data URL, or the id under which it went up already. */
  videoData: string | null;

  isDraft?: boolean;
  wasInterrupted?: boolean;
  uploadSource?: string;
  uploadSourceTags?: string[];

  /** What the editor handed over, and what it needs to come back to. */
  canvasUpload?: CanvasUploadData;
  keptState?: ItemUploadData["canvasCachedDrawingState"];
  keptPictures?: Record<string, CompositeImageEntry>;
  keptPictureMaps?: Record<string, CompositeImageMap>;
}

export interface EditedAttachment {
  name: string;
  /** Of a stored PDF. */
  num_pages?: number;
  /** The rest is for a new one. */
  numPages?: number;
  url?: string;
  mimeType?: string;
  file?: Blob;
  /** The id under which it went up by itself. */
  pdfS3Path?: string;
  /** Marks of the pictures that were made of its pages: they are the `originalSource` there. */
  pageMarks?: string[];
}

export function newItemEditorData(): ItemEditorData {
  return {
    text: "",
    backgroundImageData: null,
    audio: null,
    audioTime: 0,
    link: null,
    attachment: null,
    videoData: null,
  };
}

/** A new post that begins with the pages of a template, which stays as it is. Answers on older ones are their teacher's. */
export function newItemFromTemplate(template: ItemRecord): ItemEditorData {
  const { version: _, edit_id: __, question_responses: ___, ...data } = formatItemResponse(template);
  // By their names the editor knows whether anybody has changed them.
  const pages = template.pages?.objects.map((page) => ({
    ...page,
    item_page_id: `item_page.${crypto.randomUUID()}`,
    canvas_json: page.canvas_json && withDrawingMarked(page.canvas_json),
  }));
  return { ...data, item_id: crypto.randomUUID(), pages: pages && { objects: pages } };
}

/** "Erase Drawing" leaves in place what the teacher has drawn. */
function withDrawingMarked(canvas: { objects?: ({ kivoraGroupType?: string } | null)[] }): object {
  const objects = canvas.objects?.map((object) =>
    object?.kivoraGroupType === "drawing" ? { ...object, isOfWorksheet: true } : object,
  );
  return { ...canvas, objects };
}

function readersOf(item: ItemRecord): ItemEditorData["readers"] {
  if (item.approval_status !== APPROVAL_STATUS.APPROVED || item.is_teacher_private) return undefined;
  return isPublished(item) && !item.waits_for_blog ? "everybody" : "families";
}

export function formatItemResponse(item: ItemRecord): ItemEditorData {
  const { item_id, approval_status, main_image_size, permissions, primary_item_type } = item;
  const { in_response_to_prompt_id, questions, question_responses } = item;
  const data: ItemEditorData = {
    ...newItemEditorData(),
    item_id,
    approval_status,
    readers: readersOf(item),
    main_image_size,
    permissions,
    isCommon: item.people_tags.objects.length > 1,
    isByOthers: item.is_by_others,
    primary_item_type,
    in_response_to_prompt_id,
    questions,
    question_responses,
    version: item.version,
    edit_id: crypto.randomUUID(),
    text: item.text ?? "",
    // The picture as it was taken wins over the one that was drawn on.
    backgroundImageData: pngUrl(item.original_rear_image_data) ?? pngUrl(item.rear_image_data) ?? null,
  };
  if (item.pages?.objects.length) data.pages = item.pages;
  if (item.audio_file_url) {
    data.audio = data.audio_file_url = item.audio_file_url;
    data.audioTime = item.audio_file_duration ?? 0;
  }
  const { description } = item.attachment ?? {};
  if (primary_item_type === ItemType.LINK) data.link = { description };
  // It reads "12 pages".
  if (primary_item_type === ItemType.PDF) {
    data.attachment = { name: "PDF", num_pages: parseInt(description ?? "", 10) || undefined };
  }
  if (primary_item_type === ItemType.VIDEO) {
    const { rear_image_url, video_file_url, video_duration } = item;
    data.video_item = { rear_image_url, video_file_url, video_duration };
  }
  return data;
}

function pngUrl(base64: string | undefined): string | undefined {
  return base64 && `data:image/png;base64,${base64}`;
}
