import {
  BLOG_TAG_ID,
  type ItemComment,
  type ItemPermissions,
  type ItemPerson,
  type ItemRecord,
  type SkillAssessment,
} from "../../src/core/records/item";
import type { ClassFolder } from "../../src/core/records/school";
import { blogShareToken, permissionsFor, type ItemRow, type Viewer } from "../access/posts";
import { grouped } from "../database/grouped";
import { fileUrl } from "../files/stored_files";
import { SKILL_COLORS } from "../people/class_settings";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import { FIRST_NAME } from "../people/rows";
import { isFamilyOf } from "../people/rights";
import type { Service } from "../service";
import type { CommentRow, PageRow } from "./items";
import { languageOf } from "./languages";
import { presentContent, type Detail } from "./present_content";
import { teachersFoldersOf } from "./teachers_folders";

const COMMENTS_IN_FEEDS = 5;

/** What other tables hold of the posts, asked for once for all of them. */
class Related {
  readonly #service: Service;
  readonly #ids: string[];

  constructor(
    service: Service,
    items: ItemRow[],
    /** The column, or what takes its place, for people's names. */
    readonly name: string,
  ) {
    this.#service = service;
    this.#ids = items.map(({ item_id }) => item_id);
  }

  /** The rows of a query that selects from the posts "chosen", by post. */
  by<Row extends { item_id: string }>(sql: string): (itemId: string) => Row[] {
    return this.#service.db.related<Row>("item_id", this.#ids, sql);
  }

  people(table: string, date: string): (itemId: string) => ItemPerson[] {
    const rows = this.by<PersonOfItem>(
      `SELECT item_id, person_id, ${this.name} AS display_name, photo FROM chosen
       JOIN ${table} USING (item_id) JOIN person USING (person_id) ORDER BY ${date}, folded(${this.name})`,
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

type WrittenComment = CommentRow & Omit<PersonOfItem, "item_id">;

/** Comments with who has written them. Visitors of a blog have no account, only the name that they have given. */
export function readComments({ db }: Service, ids: string[], name = "display_name"): WrittenComment[] {
  return db.all<WrittenComment>(
    `SELECT item_comment.*, person_id, coalesce(visitor_name, ${name}) AS display_name, photo FROM item_comment
     LEFT JOIN person ON person_id = author_id
     WHERE comment_id IN (SELECT value FROM json_each(@ids)) ORDER BY item_comment.create_date, item_comment.rowid`,
    { ids: JSON.stringify(ids) },
  );
}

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
       audio_caption, audio_caption_duration, video, video_duration, hotspots
     FROM chosen JOIN item_page USING (item_id) WHERE ${isShown} ORDER BY position`,
  );
  const peopleOf = related.people("item_person", "1");
  const likesOf = related.people("item_like", "like_date");
  const seenOf = related.people("item_seen", "seen_date");
  const foldersOf = related.by<Omit<ClassFolder, "count"> & { item_id: string }>(
    `SELECT item_id, tag_id, tag_name, tag_color FROM chosen
     JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id) ORDER BY folded(tag_name)`,
  );
  const skillsOf = related.by<{ item_id: string; skill_id: string; name: string; score: number }>(
    `SELECT item_id, skill_id, coalesce(nullif(name, ''), code) AS name, score FROM chosen
     JOIN item_skill USING (item_id) JOIN skill USING (skill_id) ORDER BY score_date, name`,
  );
  const notesOf = related.by<{ item_id: string; count: number }>(
    "SELECT item_id, count(*) AS count FROM chosen JOIN private_note USING (item_id) GROUP BY item_id",
  );
  const activityOf = related.by<{ item_id: string; name: string }>(
    `SELECT item_id, coalesce(activity.name, deleted_activity.name) AS name FROM chosen JOIN item USING (item_id)
     LEFT JOIN activity ON activity.prompt_id = in_response_to_prompt_id
     LEFT JOIN deleted_activity ON deleted_activity.prompt_id = in_response_to_prompt_id
     WHERE coalesce(activity.name, deleted_activity.name) IS NOT NULL`,
  );
  const writtenOn = related.by<JudgedComment & Pick<CommentRow, "item_id" | "comment_id">>(
    `SELECT item_id, comment_id, author_id, is_approved FROM chosen JOIN item_comment USING (item_id)
     ORDER BY create_date, item_comment.rowid`,
  );
  const seenOn = new Map(
    items.map((item) => [item, writtenOn(item.item_id).filter((row) => seesComment(viewerOf(item), row))]),
  );
  // A post may have thousands, whose texts take long to read.
  const shown = [...seenOn.values()].flatMap((seen) => seen.slice(detail.isWhole ? 0 : -COMMENTS_IN_FEEDS));
  const commentsOf = grouped(
    readComments(
      service,
      shown.map(({ comment_id }) => comment_id),
      related.name,
    ),
    ({ item_id }) => item_id,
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
        namedPeople(service, item, viewer, people).map((person) => ({
          ...person,
          name: person.display_name,
          image_url: person.profile_photo_url,
        })),
      ),
      people_tags_summary: list(item.is_for_everyone ? [summaryOfEveryone(service, viewer)] : []),
      tag_ids: [
        ...folders.map(({ tag_id }) => tag_id),
        ...(isManager ? teachersFoldersOf(item) : []),
        ...(item.is_on_blog ? [BLOG_TAG_ID] : []),
      ],
      tags: list(folders),
      comments: list(
        (commentsOf.get(item_id) ?? []).map((row) => presentComment(service, viewer, item.class_id, row)),
      ),
      num_comments: seenOn.get(item)!.length,
      liked_by: list(viewer.relation === "visitor" ? [] : likesOf(item_id)),
      ...(isManager && {
        seen_by: list(seenOf(item_id)),
        num_private_notes: notesOf(item_id)[0]?.count ?? 0,
        num_assessments: skills.length,
        assessments: skills.map(({ skill_id, name, score }) => ({
          skill_id,
          name,
          score,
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

/**
 * Who has no more than its link isn't told whose a post is, nor what others say to it. Where it is everyone's, nobody
 * outside learns who is in the class, and families find their own children in it.
 */
function namedPeople(
  { db }: Service,
  { is_for_everyone }: ItemRow,
  { relation, personId }: Viewer,
  people: ItemPerson[],
): ItemPerson[] {
  if (relation === "visitor") return [];
  if (!is_for_everyone || !["family", "public"].includes(relation)) return people;
  return people.filter(({ person_id }) => isFamilyOf(db, personId, person_id));
}

/** A post of the whole class stands under the class's name and picture. */
function summaryOfEveryone(service: Service, { classRow, settings }: Viewer) {
  const icon = photoUrl(service, (settings as { icon?: string }).icon);
  return { name: classRow?.class_name ?? "Everyone", image_url: icon, profile_photo_url: icon };
}

function scoreColor({ settings }: Viewer, score: number): string | undefined {
  return SKILL_COLORS[settings.skills_color_scheme_id]?.[score];
}

type JudgedComment = Pick<CommentRow, "author_id" | "is_approved">;

/** Before a teacher has approved it, a comment is seen by teachers and its author. */
function seesComment({ relation, personId, isKnown }: Viewer, comment: JudgedComment): boolean {
  if (relation === "visitor") return false;
  return (
    Boolean(comment.is_approved) || relation === "manager" || (isKnown && comment.author_id === personId)
  );
}

export function presentComment(
  service: Service,
  viewer: Viewer,
  classId: string | null,
  row: WrittenComment,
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
