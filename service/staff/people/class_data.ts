/*
 * Collects what support needs to know about one class: setup, members, families waiting for
 * approval, blog, conversations, folders and skills. requestedClass settles which class is meant,
 * and its class_id and org_id then drive separate queries, with blogOf, conversationsOf and
 * skillsOf for the larger pieces. Flags come out of the database as numbers and leave here as
 * booleans. Nothing is changed, and no deed is noted.
 */
import type { SupportClassData, SupportPerson } from "../../../src/core/records/staff";
import { membersOf } from "../../access/conversations";
import { presentSkill, type SkillRow } from "../../journal/skills";
import { list } from "../../http/record_list";
import { presentSetup } from "../../people/present_class";
import { requestedClass } from "../../people/requested_class";
import type { StaffRequest } from "../rights";

const MOST_CONVERSATIONS = 100;

/** How a class is set up and who belongs to it, without its codes and what is posted there. */
export function classData(request: StaffRequest): SupportClassData {
  const { db } = request;
  const row = requestedClass(request);
  const { class_id, org_id } = row;
  const people = (ids: string) =>
    list(
      db.all<SupportPerson>(
        `SELECT person_id, display_name, email FROM person WHERE person_id IN (${ids})
         ORDER BY folded(display_name)`,
        { class_id },
      ),
    );
  // One row for each pair of parent and child, so a parent who waits for two children appears
  // twice. The person table is joined under two names to get both display names at once.
  const pending = db.all<Record<"parent_id" | "parent" | "email" | "child_id" | "child", string>>(
    `SELECT parent_id, parent.display_name AS parent, parent.email, child_id, child.display_name AS child
     FROM class_student JOIN family ON child_id = class_student.person_id AND approved = 0
     JOIN person AS parent ON parent.person_id = parent_id JOIN person AS child ON child.person_id = child_id
     WHERE class_id = @class_id ORDER BY folded(parent.display_name)`,
    { class_id },
  );
  // Setup, members and pending approvals share class_data; the rest stands beside it. A folder's
  // count joins item, so a tag whose post is gone doesn't add to it.
  return {
    class_data: {
      ...presentSetup(db, row),
      teachers: people("SELECT person_id FROM class_teacher WHERE class_id = @class_id"),
      students: people("SELECT person_id FROM class_student WHERE class_id = @class_id"),
      access_to_class: people(
        `SELECT parent_id FROM class_student JOIN connected_family ON child_id = person_id
         WHERE class_id = @class_id`,
      ),
      pending_family_member_approvals: list(
        pending.map(({ parent_id, parent, email, child_id, child }) => ({
          family_member: { person_id: parent_id, display_name: parent, email },
          student: { person_id: child_id, display_name: child },
        })),
      ),
    },
    blog_data: blogOf(request, class_id),
    connected_blogs: db.all(
      `SELECT blog.class_id, name FROM connected_blog JOIN blog USING (blog_id)
       WHERE connected_blog.class_id = @class_id ORDER BY folded(name)`,
      { class_id },
    ),
    conversations: conversationsOf(request, class_id),
    folders: db.all(
      `SELECT tag_id AS id, tag_name AS name, tag_color AS color, (
         SELECT count(*) FROM item_tag JOIN item USING (item_id) WHERE item_tag.tag_id = class_tag.tag_id) AS count
       FROM class_tag WHERE class_id = @class_id ORDER BY folded(tag_name)`,
      { class_id },
    ),
    skills_data: skillsOf(request, class_id, org_id),
  };
}

function blogOf({ db }: StaffRequest, class_id: string): SupportClassData["blog_data"] {
  const row = db.get<Record<"show_folders" | "comments_enabled" | "password_enabled", number> & Texts>(
    `SELECT show_folders, comments_enabled, password_enabled, name, description FROM blog
     WHERE class_id = @class_id`,
    { class_id },
  );
  // A class without a blog is normal and gives null, not an error.
  if (!row) return null;
  return {
    name: row.name,
    description: row.description,
    show_folders: Boolean(row.show_folders),
    comments_enabled: Boolean(row.comments_enabled),
    password_enabled: Boolean(row.password_enabled),
  };
}

type Texts = Record<"name" | "description", string>;

/** The newest of those that were written to the class. */
function conversationsOf({ db }: StaffRequest, class_id: string): SupportClassData["conversations"] {
  // Conversations that haven't begun are left out before the limit applies, so they don't use up
  // any of the 100 places. The limit is a constant of this module and so can stand in the SQL
  // itself.
  const rows = db.all<{ conversation_id: string; replies_enabled: number }>(
    `SELECT conversation_id, replies_enabled FROM conversation_class JOIN conversation USING (conversation_id)
     WHERE class_id = @class_id AND has_begun ORDER BY last_updated DESC LIMIT ${MOST_CONVERSATIONS}`,
    { class_id },
  );
  // Members come from membersOf and are looked up anew for each conversation, so the number of
  // queries grows with the number of conversations. The ids are bound as one JSON array that
  // json_each unpacks, which works for a list of any length, even an empty one.
  return rows.map(({ conversation_id, replies_enabled }) => ({
    conversation_id,
    replies_enabled: Boolean(replies_enabled),
    participants: db.all<SupportPerson>(
      `SELECT person_id, display_name, email FROM person
       WHERE person_id IN (SELECT value FROM json_each(@ids)) ORDER BY folded(display_name)`,
      { ids: JSON.stringify(membersOf(db, conversation_id)) },
    ),
  }));
}

function skillsOf(
  { db }: StaffRequest,
  class_id: string,
  org_id: string | null,
): SupportClassData["skills_data"] {
  // Skills of the school and those of the class's own teachers. Without a school org_id is null,
  // which equals nothing in SQL, so only the teachers' skills are left.
  const rows = db.all<SkillRow>(
    `SELECT * FROM skill WHERE org_id = @org_id OR person_id IN (
       SELECT person_id FROM class_teacher WHERE class_id = @class_id)
     ORDER BY subject, counted(code), folded(name)`,
    { class_id, org_id },
  );
  // Splits the rows that were read once, so both halves keep the order by subject, code and name.
  const present = (isArchived: boolean) =>
    rows
      .filter(({ is_archived }) => Boolean(is_archived) === isArchived)
      .map((row) => ({ ...presentSkill(row), skill_id: row.skill_id }));
  return { active: present(false), archived: present(true) };
}
