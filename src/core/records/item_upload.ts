import type { CompositeImageMap } from "./item";

/**
 * "item.json", the last entry of the zip in which a post travels. Files are named by their entries, media that went up
 * before by their storage ids. An edit changes what it names and leaves the rest as it is.
 */
export type ItemUploadManifest = CanvasUploadManifest | LegacyUploadManifest;

interface AnyUploadManifest {
  /** Chosen by the page for a new post, so that a repeated upload gives one post. */
  item_id: string;
  class_id?: string;
  is_draft?: boolean;
  in_response_to_prompt_id?: string;
  questions_json?: Record<string, object>;
  question_responses_json?: Record<string, object>;
  tagged_person_id_list?: string[];
  /** The rest is for new posts. */
  item_primary_type?: string;
  tag_id_list?: string[];
  tagged_skills?: { updates?: { skill_id: string; score: number; scale?: number }[] };
  user_id?: string;
  upload_source?: string;
  upload_source_tags?: string[] | null;
  is_attachment?: boolean;
  attachment_target_type?: string;
}

/** "keep" leaves what is stored. */
export type FileAction = "keep" | "update" | "delete";

interface UploadedFile {
  file_name?: string;
  width?: number;
  height?: number;
  action?: FileAction;
}

/** A post made in the editor. */
export interface CanvasUploadManifest extends AnyUploadManifest {
  item_primary_type: "collection";
  sorted_item_page_ids: string[];
  pages: Record<string, PageUpload>;
  /** By the keys that the pages name, and "attachment". A photo that is a whole page went up by itself. */
  files: Record<string, UploadedFile & PdfDetails & { s3_id?: string }>;
  item_file_mime_type?: string | null;
  /** A PDF that went up by itself. */
  s3_pdf_attachment?: (PdfDetails & { s3_id: string }) | null;
}

interface PdfDetails {
  num_pages?: number;
  url?: string;
  /** The pictures of its pages. The post loses the document with the first of them. */
  page_s3_ids?: (string | undefined)[];
}

type PageUpload = { action: "keep" } | { action: "delete" } | ChangedPageUpload;

export interface ChangedPageUpload {
  action: "update";
  composite_image_file_key?: string;
  composite_image_map?: { compositeImageMap?: CompositeImageMap };
  canvas_json_file_key: string;
  link_ref_id?: string;
  video_id?: string | null;
  video_duration?: number | null;
  caption?: string | null;
  audio_caption_id?: string | null;
  audio_caption_duration?: number | null;
}

/** A note, and edits of posts from before the editor had pages. */
export interface LegacyUploadManifest extends AnyUploadManifest {
  metadata: {
    text?: { content: string };
    link?: { url: string; description?: string };
    labels?: unknown[];
    videoData?: { s3_key: string; duration?: number; width?: number; height?: number };
  };
  files: {
    drawing_image?: UploadedFile;
    text_image?: UploadedFile;
    rear_image?: UploadedFile;
    audio_recording?: UploadedFile & { length?: number };
    video?: UploadedFile & { length?: number };
    s3_video?: UploadedFile & { s3_path: string; length?: number };
    attachment?: UploadedFile & { num_pages?: number };
    album_image_info_list?: UploadedFile[];
  };
}
