import type { RecordList } from "./account";
import type { APPROVAL_STATUS, ItemAttachmentTargetType } from "./enums";
import type { ClassFolder } from "./class_info";

export const TEACHER_PRIVATE_TAG_ID = "tag.teacher_private";
/**
 * What every class has for its teachers alone: nobody else may put posts there, see the folder or ask what is in it. A post
 * that stands in one has its `mark`.
 */
export const TEACHERS_FOLDERS = [
  {
    tag_id: TEACHER_PRIVATE_TAG_ID,
    tag_name: "Private (Teacher Only)",
    tag_color: "#4A5568",
    mark: "is_private",
  },
] as const satisfies readonly (Omit<ClassFolder, "count"> & { mark: string })[];
/** Among the folder ids of a post on the class blog. */
export const BLOG_TAG_ID = "tag.blog";
/** Marks a post for the teacher's own to-do list, and is no folder. */
export const FLAG_TAG_ID = "tag.flag";

export interface Size {
  width: number;
  height: number;
}

/** A person as a post shows them. */
export interface ItemPerson {
  person_id: string;
  display_name: string;
  profile_photo_url?: string;
}

/** What the viewer may do with a post. */
export interface ItemPermissions {
  can_like: boolean;
  can_comment: boolean;
  is_private_note_button_visible: boolean;
  can_tag_skill: boolean;
  can_edit_folder: boolean;
  can_blog: boolean;
  can_delete: boolean;
  can_duplicate: boolean;
  can_edit_item: boolean;
  can_edit_people: boolean;
  can_edit_date: boolean;
  can_share: boolean;
  can_pin: boolean;
  can_unpin: boolean;
  can_send_back: boolean;
  can_translate_text: boolean;
}

/** A skill on a post. The score 0 means: not rated. */
export interface SkillAssessment {
  skill_id: string;
  score: number;
  /** With a new score: of how many stars. */
  scale?: number;
  name?: string;
  color?: string;
}

/** A post of a journal. Absent fields count as false, empty or none. */
export interface ItemRecord {
  item_id: string;
  class_id?: string;
  class_name?: string;
  grade_level?: string;
  is_class_archived?: boolean;
  is_class_blog_off?: boolean;
  /** Grows with every change of the content or the approval. */
  version: number;
  /** Seconds since 1970. */
  create_date: number;
  /** An `ItemType`; posts of the editor are "collection". */
  primary_item_type: string;
  approval_status: APPROVAL_STATUS;
  is_pinned?: boolean;
  /** Or meant to be, once a teacher has approved it. */
  published_to_blog?: boolean;
  /** A student wants it there: the post itself may be approved already. */
  waits_for_blog?: boolean;
  is_teacher_private?: boolean;
  /** When it is loaded for editing: somebody else than the viewer has made it. */
  is_by_others?: boolean;
  attachment_target_type?: ItemAttachmentTargetType;
  /** Only for those who may share the post. */
  share_token?: string;
  permissions: ItemPermissions;

  text?: string;
  text_lang?: string;
  text_can_translate?: boolean;
  /** Of an older drawing or photo. */
  labels?: unknown[];
  /** The first page in feeds, all pages when the post itself is loaded. */
  pages?: RecordList<ItemPageRecord>;
  num_pages: number;
  has_canvas_audio_objects?: boolean;
  has_canvas_links?: boolean;
  has_canvas_videos?: boolean;
  main_image_url?: string;
  main_image_resize_key?: string;
  /** The same picture as an address that takes "w" and "h" as its query. */
  versioned_asset_base_url?: string;
  main_image_size?: Size;
  /** The layers of an older drawing or photo as Base64 of a PNG, when it is loaded for editing. */
  drawing_image_data?: string;
  rear_image_data?: string;
  original_rear_image_data?: string;
  text_image_data?: string;
  rear_image_url?: string;
  video_file_url?: string;
  video_duration?: number;
  audio_file_url?: string;
  audio_ogg_file_url?: string;
  audio_file_duration?: number;
  attachment?: {
    url?: string;
    source_url?: string;
    icon_url?: string;
    description?: string;
    /** Of a PDF. */
    num_pages?: number;
  };
  file_mime_type?: string;
  album_image_count?: number;
  album_image_info_list?: { image_url: string; image_size: Size; image_resize_key: string }[];
  /** Questions on the pages and the answers to them, by question id. */
  questions?: Record<string, object>;
  question_responses?: Record<string, object>;

  is_tagged_with_everyone?: boolean;
  people_tags: RecordList<ItemPerson & { name: string; image_url?: string }>;
  /** Only for posts of the whole class, which stand under its name. */
  people_tags_summary: RecordList<{
    name: string;
    display_name?: string;
    image_url?: string;
    profile_photo_url?: string;
  }>;
  tag_ids: string[];
  tags: RecordList<Pick<ClassFolder, "tag_id" | "tag_name" | "tag_color">>;
  assessments?: SkillAssessment[];
  num_assessments?: number;
  in_response_to_prompt_id?: string;
  in_response_to_prompt?: { name: string };

  /** The last five in feeds. */
  comments: RecordList<ItemComment>;
  num_comments: number;
  liked_by: RecordList<ItemPerson>;
  seen_by?: RecordList<ItemPerson>;
  num_private_notes?: number;
}

export interface ItemPageRecord {
  item_page_id: string;
  /** The saved canvas, when the post is loaded for editing. */
  canvas_json?: object;
  /** Without a query, so that callers can add theirs. */
  composite_image_url?: string;
  /** Takes "w", "h" and "mode=clip" as its query. */
  composite_image_resizable_url?: string;
  /** What the editor reported. The picture itself has more pixels. */
  composite_image_size?: Size;
  composite_image_map: { compositeImageMap?: CompositeImageMap };
  /** What was typed on the page, and how its pictures are described. */
  alt_text?: string;
  video_url?: string;
  video_id?: string;
  video_duration?: number;
  caption?: string;
  text_lang?: string;
  text_can_translate?: boolean;
  audio_caption_url?: string;
  audio_caption_id?: string;
  audio_caption_duration?: number;
  /** What links on other pages point to. */
  link_ref_id?: string;
}

/** The parts of a page's picture that do something when pressed. */
export type CompositeImageMap = CompositeImageHotspot[];

export interface CompositeImageHotspot {
  actions: HotspotAction[];
  /** The corners of the object in the reported size of the picture. */
  coords: Record<"tl" | "tr" | "bl" | "br", { x: number; y: number }>;
  angle: number;
}

/** The editor names files by their storage ids; the service adds their addresses. */
export type HotspotAction =
  | {
      action: "link";
      payload: {
        type: "external" | "relative_page" | "absolute_page";
        destination: string;
        externalLinkDetails: { title?: string; url?: string };
      };
    }
  | {
      action: "video";
      payload: {
        videoSrc_S3id: string;
        videoSrc?: string;
        captions: { languageCode: string; captionSrc_S3id?: string; captionSrc?: string }[];
        is_transcoding?: boolean;
      };
    }
  | { action: "audio"; payload: { audioSrc_S3id: string; audioSrc?: string } };

export interface ItemComment {
  comment_id: string;
  class_id?: string;
  type: "text" | "audio";
  text?: string;
  audio_url?: string;
  create_date: number;
  is_approved: boolean;
  is_blog_comment: boolean;
  version: number;
  author: ItemPerson;
  text_lang?: string;
  text_can_translate?: boolean;
  permissions: {
    can_delete_comment: boolean;
    can_approve_comment: boolean;
    can_edit_comment: boolean;
    can_translate_text: boolean;
  };
  /** The post, in the queue of what waits for approval. */
  item?: Pick<ItemRecord, "item_id" | "class_id" | "main_image_resize_key" | "people_tags">;
}

export type FeedEntry = { type: "item"; item: ItemRecord } | { type: "comment"; comment: ItemComment };

/** An entry of the approval queue: the id of a post or comment, and the version that was looked at. */
export interface ApprovalInfoEntry {
  obj_id: string;
  version: number;
  /** Approved, it also stands on the class's blog. */
  is_for_blog?: boolean;
}

/** The reply of the feeds. */
export interface JournalFeedPage {
  /** Without `last_key` there is no further page. */
  items: RecordList<FeedEntry> & { last_key?: string };
  /** All that "Approve All" approves, also what isn't loaded yet. */
  unapproved_item_info?: ApprovalInfoEntry[];
  unapproved_item_count?: number;
}

/** What a student's work can be narrowed to, across classes. */
export interface StudentFeedFilters {
  class_filters: { class_id: string; class_name: string; create_date: number }[];
  tag_filters: { tag_id: string; name: string; tag_icon_url?: string; color: string }[];
}

/** `timestamp` is midnight in UTC of the viewer's calendar day. */
export interface CalendarDayCount {
  timestamp: number;
  count: number;
}

/** POST /api/class/bulk_approve_items_v3, by the ids of posts and comments. */
export interface ApprovalReply {
  updated_item_versions: Record<string, { version: number }>;
}

/** POST /api/item/add_comment and /api/item/delete_comment */
export interface CommentsReply {
  comments: RecordList<ItemComment>;
  num_comments: number;
  /** Of the one that was written. */
  comment_id?: string;
}

/** What teachers write to each other about a post. */
export interface PrivateNote {
  private_note_id: string;
  type: "text" | "audio";
  text?: string;
  audio_url?: string;
  create_date: number;
  author: ItemPerson;
}
