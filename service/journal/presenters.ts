import type { APPROVAL_STATUS, ItemAttachmentTargetType } from "../../src/core/records/enums";
import { ItemType } from "../../src/core/records/enums";
import {
  BLOG_TAG_ID,
  TEACHER_PRIVATE_TAG_ID,
  type CompositeImageMap,
  type ItemComment,
  type ItemPageRecord,
  type ItemPermissions,
  type ItemPerson,
  type ItemRecord,
  type Size,
  type SkillAssessment,
} from "../../src/core/records/item";
import type { ClassFolder } from "../../src/core/records/school";
import { fileUrl } from "../files/stored_files";
import { SKILL_COLORS } from "../school/class_settings";
import { photoUrl } from "../school/icons";
import { FIRST_NAME, list } from "../school/presenters";
import type { Service } from "../service";
import { withAddresses } from "./canvas_files";
import type { CommentRow, ItemRow, PageRow, StoredAttachment } from "./items";
import { languageOf } from "./languages";
import { blogShareToken, permissionsFor, type Viewer } from "./rights";
import { removeUnsoundObjects } from "./sound_canvas";

interface Detail {
  /** All pages and comments, not only what a feed shows at first. */
  isWhole?: boolean;
  /** The saved canvas of each page too. */
  withCanvas?: boolean;
  /** For the class's blog: people have only their first names. */
  isOnBlog?: boolean;
}

const COMMENTS_IN_FEEDS = 5;
/** The editor shows these older kinds as pages, and makes posts with pages of them. */
const OPEN_IN_EDITOR: string[] = [ItemType.PHOTO, ItemType.DRAWING, ItemType.ALBUM];

/** What other tables hold of the posts, asked for once for all of them. */
class Related {
  readonly #service: Service;
  readonly #ids: string;

  constructor(
    service: Service,
    items: ItemRow[],
    /** The column, or what takes its place, for people's names. */
    readonly name: string,
  ) {
    this.#service = service;
    this.#ids = JSON.stringify(items.map(({ item_id }) => item_id));
  }

  /** The rows of a query that selects from the posts "chosen", by post. */
  by<Row extends { item_id: string }>(sql: string): (itemId: string) => Row[] {
    const rows = this.#service.db.all<Row>(
      `WITH chosen AS (SELECT value AS item_id FROM json_each(@ids)) ${sql}`,
      { ids: this.#ids },
    );
    const groups = groupByItem(rows);
    return (itemId) => groups.get(itemId) ?? [];
  }

  people(table: string, date: string): (itemId: string) => ItemPerson[] {
    const rows = this.by<PersonOfItem>(
      `SELECT item_id, person_id, ${this.name} AS display_name, photo FROM chosen
       JOIN ${table} USING (item_id) JOIN person USING (person_id) ORDER BY ${date}, 3 COLLATE NOCASE`,
    );
    return (itemId) => rows(itemId).map((row) => presentPerson(this.#service, row));
  }
}

interface PersonOfItem {
  item_id: string;
  /** Visitors of a blog have none. */
  person_id: string | null;
  display_name: string;
  photo: string | null;
}

function groupByItem<Row extends { item_id: string }>(rows: Row[]): Map<string, Row[]> {
  const groups = new Map<string, Row[]>();
  for (const row of rows) {
    const group = groups.get(row.item_id);
    if (group) group.push(row);
    else groups.set(row.item_id, [row]);
  }
  return groups;
}

/** Visitors of a blog have no account, only the name that they have given. */
export const nameOfAuthor = (name: string) => `coalesce(visitor_name, ${name})`;

export function presentPerson(
  service: Service,
  { person_id, display_name, photo }: Omit<PersonOfItem, "item_id">,
): ItemPerson {
  return { person_id: person_id ?? "", display_name, profile_photo_url: photoUrl(service, photo) };
}

/** Posts as their viewers may see them. */
export function presentItems(
  service: Service,
  items: ItemRow[],
  viewerOf: (item: ItemRow) => Viewer,
  detail: Detail = {},
): ItemRecord[] {
  if (!items.length) return [];
  const related = new Related(service, items, detail.isOnBlog ? FIRST_NAME : "display_name");
  // An album shows all its photos at once.
  const isShown = detail.isWhole
    ? "TRUE"
    : `position = 0 OR 'album' = (SELECT primary_item_type FROM item WHERE item.item_id = chosen.item_id)`;
  const pagesOf = related.by<PageRow>(
    `SELECT item_id, item_page_id, position, link_ref_id, image, image_width, image_height, caption,
       audio_caption, audio_caption_duration, video, video_duration, hotspots${detail.withCanvas ? ", canvas" : ""}
     FROM chosen JOIN item_page USING (item_id) WHERE ${isShown} ORDER BY position`,
  );
  const peopleOf = related.people("item_person", "1");
  const likesOf = related.people("item_like", "like_date");
  const seenOf = related.people("item_seen", "seen_date");
  const foldersOf = related.by<Omit<ClassFolder, "count"> & { item_id: string }>(
    `SELECT item_id, tag_id, tag_name, tag_color FROM chosen
     JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id) ORDER BY tag_name COLLATE NOCASE`,
  );
  const skillsOf = related.by<{ item_id: string; skill_id: string; name: string; score: number }>(
    `SELECT item_id, skill_id, coalesce(nullif(name, ''), code) AS name, score FROM chosen
     JOIN item_skill USING (item_id) JOIN skill USING (skill_id) ORDER BY score_date, name`,
  );
  const notesOf = related.by<{ item_id: string; count: number }>(
    "SELECT item_id, count(*) AS count FROM chosen JOIN private_note USING (item_id) GROUP BY item_id",
  );
  const activityOf = related.by<{ item_id: string; name: string }>(
    `SELECT item_id, activity.name FROM chosen JOIN item USING (item_id)
     JOIN activity ON prompt_id = in_response_to_prompt_id`,
  );
  const commentsOf = related.by<CommentRow & PersonOfItem>(
    `SELECT item_comment.*, person_id, ${nameOfAuthor(related.name)} AS display_name, photo FROM chosen
     JOIN item_comment USING (item_id) LEFT JOIN person ON person_id = author_id
     ORDER BY item_comment.create_date`,
  );

  return items.map((item) => {
    const viewer = viewerOf(item);
    const { item_id } = item;
    const isManager = viewer.relation === "manager";
    const people = peopleOf(item_id);
    const permissions = permissionsFor(
      viewer,
      item,
      people.map(({ person_id }) => person_id),
    );
    const comments = commentsOf(item_id)
      .filter((row) => seesComment(viewer, row))
      .map((row) => presentComment(service, viewer, item.class_id, row));
    const folders = foldersOf(item_id).map(({ tag_id, tag_name, tag_color }) => ({
      tag_id,
      tag_name,
      tag_color,
    }));
    const skills = isManager ? skillsOf(item_id) : [];
    return {
      ...presentContent(service, item, pagesOf(item_id), detail),
      ...presentPlace(viewer),
      in_response_to_prompt: activityOf(item_id)[0] && { name: activityOf(item_id)[0]!.name },
      permissions,
      share_token: shareTokenFor(viewer, permissions, item),
      people_tags: list(
        people.map((person) => ({
          ...person,
          name: person.display_name,
          image_url: person.profile_photo_url,
        })),
      ),
      people_tags_summary: list(item.is_for_everyone ? [summaryOfEveryone(service, viewer)] : []),
      tag_ids: [
        ...folders.map(({ tag_id }) => tag_id),
        ...(item.is_private ? [TEACHER_PRIVATE_TAG_ID] : []),
        ...(item.is_on_blog ? [BLOG_TAG_ID] : []),
      ],
      tags: list(folders),
      comments: list(detail.isWhole ? comments : comments.slice(-COMMENTS_IN_FEEDS)),
      num_comments: comments.length,
      liked_by: list(likesOf(item_id)),
      ...(isManager && {
        seen_by: list(seenOf(item_id)),
        num_private_notes: notesOf(item_id)[0]?.count ?? 0,
        num_assessments: skills.length,
        assessments: skills.map(({ skill_id, name, score }) => ({
          ...{ skill_id, name, score },
          color: scoreColor(viewer, score),
        })) satisfies SkillAssessment[],
      }),
    };
  });
}

export function presentItem(
  service: Service,
  item: ItemRow,
  viewer: Viewer,
  detail: Detail = { isWhole: true },
): ItemRecord {
  const isOnBlog = viewer.relation === "public";
  return presentItems(service, [item], () => viewer, { isOnBlog, ...detail })[0]!;
}

function shareTokenFor(
  { relation }: Viewer,
  { can_share }: ItemPermissions,
  item: ItemRow,
): string | undefined {
  if (relation === "public") return can_share ? blogShareToken(item) : undefined;
  return can_share || relation === "visitor" ? item.share_token : undefined;
}

function presentPlace({ classRow, settings }: Viewer) {
  return {
    class_name: classRow?.class_name,
    grade_level: settings.grade_level,
    is_class_archived: Boolean(classRow?.archive_date),
  };
}

/** A post of the whole class stands under the class's name and picture. */
function summaryOfEveryone(service: Service, { classRow, settings }: Viewer) {
  const icon = photoUrl(service, (settings as { icon?: string }).icon);
  return { name: classRow?.class_name ?? "Everyone", image_url: icon, profile_photo_url: icon };
}

function scoreColor({ settings }: Viewer, score: number): string | undefined {
  return SKILL_COLORS[settings.skills_color_scheme_id]?.[score];
}

/** What the post itself says, whoever looks at it. */
function presentContent(service: Service, item: ItemRow, pages: PageRow[], detail: Detail) {
  const address = (name: string | null | undefined) => (name ? fileUrl(service, name) : undefined);
  const { primary_item_type: type, text } = item;
  const image = address(item.image);
  const attachment = item.attachment ? (JSON.parse(item.attachment) as StoredAttachment) : undefined;
  const isAlbum = type === ItemType.ALBUM;
  return {
    item_id: item.item_id,
    class_id: item.class_id ?? undefined,
    version: item.version,
    create_date: item.create_date,
    primary_item_type: type,
    approval_status: item.approval_status as APPROVAL_STATUS,
    attachment_target_type: (item.attachment_target_type as ItemAttachmentTargetType | null) ?? undefined,
    in_response_to_prompt_id: item.in_response_to_prompt_id ?? undefined,
    is_pinned: Boolean(item.is_pinned),
    is_teacher_private: Boolean(item.is_private),
    published_to_blog: Boolean(item.is_on_blog),
    is_tagged_with_everyone: Boolean(item.is_for_everyone),
    text: text ?? undefined,
    ...(text && { text_lang: languageOf(text), text_can_translate: true }),
    num_pages: item.num_pages,
    has_canvas_audio_objects: Boolean(item.has_sounds),
    has_canvas_links: Boolean(item.has_links),
    has_canvas_videos: Boolean(item.has_videos),
    ...((type === ItemType.COLLECTION || (detail.withCanvas && OPEN_IN_EDITOR.includes(type))) &&
      pages.length > 0 && { pages: list(pages.map((page) => presentPage(service, page))) }),
    main_image_url: image,
    main_image_resize_key: item.image ?? undefined,
    versioned_asset_base_url: image,
    main_image_size: sizeOf(item),
    ...(type === ItemType.VIDEO && { rear_image_url: image }),
    video_file_url: address(item.video),
    video_duration: item.video_duration ?? undefined,
    audio_file_url: address(item.audio),
    audio_file_duration: item.audio_duration ?? undefined,
    ...(attachment && {
      attachment: {
        url: address(attachment.file) ?? attachment.url,
        source_url: attachment.source_url,
        description: attachment.description,
      },
    }),
    file_mime_type: item.file_mime_type ?? undefined,
    album_image_count: isAlbum ? pages.length : 0,
    album_image_info_list: isAlbum
      ? pages.flatMap((page) =>
          page.image
            ? {
                image_url: fileUrl(service, page.image),
                image_resize_key: page.image,
                image_size: sizeOf(page)!,
              }
            : [],
        )
      : undefined,
    questions: item.questions ? (JSON.parse(item.questions) as Record<string, object>) : undefined,
    question_responses: item.question_responses
      ? (JSON.parse(item.question_responses) as Record<string, object>)
      : undefined,
  };
}

function sizeOf({ image, image_width, image_height }: ItemRow | PageRow): Size | undefined {
  return image ? { width: image_width ?? 0, height: image_height ?? 0 } : undefined;
}

function presentPage(service: Service, page: PageRow): ItemPageRecord {
  const address = (name: string | null) => (name ? fileUrl(service, name) : undefined);
  const image = address(page.image);
  const hotspots = withAddresses(JSON.parse(page.hotspots) as CompositeImageMap, (id) =>
    fileUrl(service, id),
  );
  for (const { action, payload } of hotspots.flatMap(({ actions }) => actions)) {
    if (action === "video") payload.is_transcoding = false;
  }
  return {
    item_page_id: page.item_page_id,
    link_ref_id: page.link_ref_id ?? undefined,
    composite_image_url: image,
    composite_image_resizable_url: image,
    composite_image_size: sizeOf(page),
    composite_image_map: { compositeImageMap: hotspots },
    caption: page.caption ?? undefined,
    ...(page.caption && { text_lang: languageOf(page.caption), text_can_translate: true }),
    audio_caption_url: address(page.audio_caption),
    audio_caption_id: page.audio_caption ?? undefined,
    audio_caption_duration: page.audio_caption_duration ?? undefined,
    video_url: address(page.video),
    video_id: page.video ?? undefined,
    video_duration: page.video_duration ?? undefined,
    ...(page.canvas && { canvas_json: presentCanvas(service, page.canvas) }),
  };
}

function presentCanvas(service: Service, saved: string): object {
  const canvas = JSON.parse(saved) as Record<string, unknown>;
  // Some were stored before uploads were looked at, and nobody could edit those posts again.
  removeUnsoundObjects(canvas);
  return withAddresses(canvas, (id) => fileUrl(service, id));
}

/** Before a teacher has approved it, a comment is seen by teachers and its author. */
function seesComment({ relation, personId, isKnown }: Viewer, comment: CommentRow): boolean {
  return (
    Boolean(comment.is_approved) || relation === "manager" || (isKnown && comment.author_id === personId)
  );
}

export function presentComment(
  service: Service,
  viewer: Viewer,
  classId: string | null,
  row: CommentRow & Omit<PersonOfItem, "item_id">,
): ItemComment {
  const isManager = viewer.relation === "manager";
  const isTheirs = viewer.isKnown && row.author_id === viewer.personId;
  return {
    comment_id: row.comment_id,
    class_id: classId ?? undefined,
    type: row.audio ? "audio" : "text",
    text: row.text ?? undefined,
    ...(row.text && { text_lang: languageOf(row.text), text_can_translate: true }),
    audio_url: row.audio ? fileUrl(service, row.audio) : undefined,
    create_date: row.create_date,
    is_approved: Boolean(row.is_approved),
    is_blog_comment: Boolean(row.is_blog_comment),
    version: row.version,
    author: presentPerson(service, row),
    permissions: {
      can_delete_comment: isManager || isTheirs,
      can_approve_comment: isManager && !row.is_approved,
      can_edit_comment: isTheirs && !row.audio,
      can_translate_text: viewer.relation !== "visitor" && viewer.relation !== "student",
    },
  };
}
