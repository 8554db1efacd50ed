import {
  BLOG_TAG_ID,
  type ItemPermissions,
  type ItemPerson,
  type ItemRecord,
  type SkillAssessment,
} from "../../src/core/records/item";
import type { ClassFolder } from "../../src/core/records/class_info";
import { permissionsFor, shareTokenOf, type ItemRow, type Viewer } from "../access/posts";
import { SKILL_COLORS } from "../people/class_settings";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import { FIRST_NAME } from "../people/rows";
import type { Service } from "../service";
import { drawablePages } from "./attached_pdf";
import type { PageRow } from "./items";
import { presentComments } from "./present_comments";
import { presentContent, type Detail } from "./present_content";
import { presentPerson, type NamedPerson } from "./present_person";
import { teachersFoldersOf } from "./teachers_folders";

/** What other tables hold of the posts, asked for once for all of them. */
class Related {
  readonly #service: Service;
  readonly #ids: string[];

  constructor(
    service: Service,
    items: ItemRow[],
    /** The column, or what takes its place, for people's names. */
    private readonly name: string,
  ) {
    this.#service = service;
    this.#ids = items.map(({ item_id }) => item_id);
  }

  /** The rows of a query that selects from the posts "chosen", by post. */
  by<Row extends { item_id: string }>(sql: string): (itemId: string) => Row[] {
    return this.#service.db.related<Row>("item_id", this.#ids, sql);
  }

  people(table: string, date: string): (itemId: string) => ItemPerson[] {
    const rows = this.by<NamedPerson & { item_id: string }>(
      `SELECT item_id, person_id, ${this.name} AS display_name, photo FROM chosen
       JOIN ${table} USING (item_id) JOIN person USING (person_id) ORDER BY ${date}, folded(${this.name})`,
    );
    return (itemId) => rows(itemId).map((row) => presentPerson(this.#service, row));
  }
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
       audio_caption, audio_caption_duration, video, video_duration, hotspots, words
     FROM chosen JOIN item_page USING (item_id) WHERE ${isShown} ORDER BY position`,
  );
  const peopleOf = related.people("item_person", "1");
  const namedOnBlog = related.people("blog_person", "1");
  const likesOf = related.people("item_like", "like_date");
  const seenOf = related.people("item_seen", "seen_date");
  const foldersOf = related.by<Omit<ClassFolder, "count"> & { item_id: string; is_public: number }>(
    `SELECT item_id, tag_id, tag_name, tag_color,
       class_id IN (SELECT class_id FROM blog WHERE show_folders) AS is_public FROM chosen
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
  // Unread pages count as well. One that was added to those of a PDF covers none of them, but older posts don't say which it is.
  const drawnOverOf = related.by(
    `SELECT DISTINCT item_id FROM chosen JOIN item USING (item_id) JOIN item_page USING (item_id)
     WHERE attachment IS NOT NULL AND is_drawn_over IS NOT 0
       AND (coalesce(json_array_length(attachment, '$.pictures'), 0) = 0 OR EXISTS (
         SELECT 1 FROM json_each(attachment, '$.pictures') JOIN item_file ON name = value
         WHERE item_file.item_id = chosen.item_id AND held_by = item_page_id))`,
  );
  const commentsOf = presentComments(service, items, viewerOf, detail);
  const children = childrenOf(service, viewerOf(items[0]!));

  return items.map((item) => {
    const viewer = viewerOf(item);
    const { item_id } = item;
    const isManager = viewer.relation === "manager";
    const people = (viewer.relation === "public" ? namedOnBlog : peopleOf)(item_id);
    const permissions = permissionsFor(
      viewer,
      item,
      people.map(({ person_id }) => person_id),
    );
    // A class may keep its folders to itself: "Extra help" says something of each child in it.
    const folders = foldersOf(item_id)
      .filter(({ is_public }) => is_public || viewer.relation !== "public")
      .map(({ tag_id, tag_name, tag_color }) => ({ tag_id, tag_name, tag_color }));
    const skills = isManager ? skillsOf(item_id) : [];
    const content = presentContent(service, item, pagesOf(item_id), detail);
    const isOutside = viewer.relation === "visitor" || viewer.relation === "public";
    const isCovered = isOutside && drawnOverOf(item_id).length > 0;
    return {
      ...content,
      ...(isCovered && tellsCovered(service, content) && { attachment: undefined }),
      ...presentPlace(viewer),
      in_response_to_prompt: activityOf(item_id)[0] && { name: activityOf(item_id)[0]!.name },
      permissions,
      share_token: shareTokenFor(viewer, permissions, item),
      people_tags: list(
        namedPeople(item, viewer, people, children).map((person) => ({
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
      ...commentsOf(item),
      liked_by: list(["visitor", "public"].includes(viewer.relation) ? [] : likesOf(item_id)),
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

/** A bar over a name covers it on the page alone. But what the editor hasn't taken in stands only in the document. */
function tellsCovered(service: Service, { pages, attachment }: ReturnType<typeof presentContent>): boolean {
  return Boolean(pages && attachment) && (attachment!.num_pages ?? 0) <= drawablePages(service);
}

/** Children save and print their work also where only teachers may share it. */
function shareTokenFor(viewer: Viewer, { can_share }: ItemPermissions, item: ItemRow): string | undefined {
  const { relation, settings } = viewer;
  const mayShare = can_share && (relation !== "student" || settings.parent_item_sharing_enabled);
  return mayShare || relation === "visitor" ? shareTokenOf(viewer, item) : undefined;
}

function presentPlace({ classRow, settings }: Viewer) {
  return {
    class_name: classRow?.class_name,
    grade_level: settings.grade_level,
    is_class_archived: Boolean(classRow?.archive_date),
    is_class_blog_off: !settings.blog_enabled,
  };
}

/**
 * Who has no more than its link isn't told whose a post is, nor what others say to it. Where it is everyone's, families find
 * their own children in it, and don't learn who else is in the class.
 */
function namedPeople(
  { is_for_everyone }: ItemRow,
  { relation }: Viewer,
  people: ItemPerson[],
  children: Set<string>,
): ItemPerson[] {
  if (relation === "visitor") return [];
  if (!is_for_everyone || relation !== "family") return people;
  return people.filter(({ person_id }) => children.has(person_id));
}

function childrenOf({ db }: Service, { personId }: Viewer): Set<string> {
  return new Set(
    db.column("SELECT child_id FROM connected_family WHERE parent_id = @personId", { personId }),
  );
}

/** A post of the whole class stands under the class's name and picture. */
function summaryOfEveryone(service: Service, { classRow, settings }: Viewer) {
  const icon = photoUrl(service, (settings as { icon?: string }).icon);
  return { name: classRow?.class_name ?? "Everyone", image_url: icon, profile_photo_url: icon };
}

function scoreColor({ settings }: Viewer, score: number): string | undefined {
  return SKILL_COLORS[settings.skills_color_scheme_id]?.[score];
}
