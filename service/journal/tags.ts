/*
 * Changes whom a post belongs to, which folders it lies in and its date. Each handler has
 * permittedItem find the post and check the right for that kind of change, writes, and reads the
 * post again so that the reply shows what is stored. tagWithPeople and tagWithFolders also keep
 * columns of the item in step with its tags. They open no transaction themselves, so the handlers
 * here wrap them in one.
 */
import type { ItemRecord } from "../../src/core/records/item";
import { TEACHER_PRIVATE_TAG_ID, TEACHERS_FOLDERS } from "../../src/core/records/item";
import type { Database } from "../database/database";
import { DAY } from "../days";
import type { ApiRequest } from "../http/api";
import { overtaken, refused } from "../http/errors";
import { idsIn } from "../http/json_values";
import { allow, type Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { isStudentOf } from "../people/rights";
import { classRow } from "../people/rows";
import { changeItem, itemRow, permittedItem, taggedPeople } from "./items";
import { waitForBlog } from "./on_blog";
import { presentItem } from "./presenters";
import { teachersFolder } from "./teachers_folders";

/** The earliest date that the page offers for a post: 2010. */
const EARLIEST = Date.UTC(2010, 0, 1) / 1000;

/** Whom a post belongs to. People who have left the class stay tagged unless they are removed. */
export function tagWithPeople(db: Database, itemId: string, added: string[], removed: string[]): void {
  for (const personId of removed) {
    db.remove("item_person", { item_id: itemId, person_id: personId });
  }
  for (const person_id of added) db.put("item_person", { item_id: itemId, person_id });
  // Runs after both loops, as it counts their result. The LEFT JOIN gives a row for each student
  // of the class, with a null where the post lacks the tag: with 3 students and 3 tags 3 = 3
  // holds, with 2 tags it doesn't. A class of one never counts as everyone, and tagged people
  // outside the class don't matter.
  db.run(
    `UPDATE item SET is_for_everyone = (
       SELECT count(*) > 1 AND count(*) = count(item_person.person_id) FROM class_student
       LEFT JOIN item_person ON item_person.person_id = class_student.person_id AND item_person.item_id = @itemId
       WHERE class_id = item.class_id)
     WHERE item_id = @itemId`,
    { itemId },
  );
}

/** Folders of the post's own class; any other id changes nothing. */
export function tagWithFolders(db: Database, itemId: string, added: string[], removed: string[]): void {
  for (const tagId of removed) {
    db.remove("item_tag", { item_id: itemId, tag_id: tagId });
  }
  for (const tagId of added) {
    // Selecting the pair from the join, instead of inserting the ids as they came, yields no row
    // for a folder of another class. OR IGNORE lets a folder pass that is on the post already.
    db.run(
      `INSERT OR IGNORE INTO item_tag (item_id, tag_id)
       SELECT item_id, tag_id FROM item JOIN class_tag USING (class_id) WHERE item_id = @itemId AND tag_id = @tagId`,
      { itemId, tagId },
    );
  }
  const { class_id, is_on_blog } = itemRow(db, itemId)!;
  // A post on the blog can't go into the private folder while the class has its blog enabled. The
  // tags are already written at this point, so the refusal relies on the caller's transaction to
  // undo them.
  if (added.includes(TEACHER_PRIVATE_TAG_ID) && is_on_blog) {
    // Once it is off, nobody can take a post from it any more.
    if (classSettings(classRow(db, class_id)!.settings).blog_enabled) {
      throw refused(
        "Cannot Add Blog Items to Private Folder",
        "Please remove this item from the blog and then add to the Private (Teacher Only) folder.",
      );
    }
    // With the blog disabled the post is taken off it here, so that it isn't on the blog and
    // private at once.
    changeItem(db, itemId, { is_on_blog: 0 });
  }
  // Each teachers' folder also has a column on the item, which must follow the tag. An id in both
  // lists ends up as added, just as the insertion above comes after the removal.
  for (const { tag_id, mark } of TEACHERS_FOLDERS) {
    if (added.includes(tag_id)) changeItem(db, itemId, { [mark]: 1 });
    else if (removed.includes(tag_id)) changeItem(db, itemId, { [mark]: 0 });
  }
}

interface ChangedItem {
  item: ItemRecord;
}

export function updateFolders(request: ApiRequest<Session>): ChangedItem {
  const { service, db } = request;
  const { item, viewer } = permittedItem(request, "can_edit_folder");
  const [added, removed] = [chosen(request, "added_tag_id_list"), chosen(request, "removed_tag_id_list")];
  // A single teachers' folder in either list makes the whole request one for managers; other
  // folders are open to whoever passed permittedItem.
  allow(viewer.relation === "manager" || ![...added, ...removed].some(teachersFolder));
  db.transaction(() => tagWithFolders(db, item.item_id, added, removed));
  return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
}

export function updatePeople(request: ApiRequest<Session>): ChangedItem {
  const { service, db } = request;
  const { item, viewer } = permittedItem(request, "can_edit_people");
  // Ids that aren't students of the post's class are dropped without an error.
  const added = chosen(request, "tagged_person_id_list").filter((id) =>
    isStudentOf(db, id, item.class_id ?? ""),
  );
  // Students can't give their work away: nothing would bring it back to them.
  const keptId = viewer.relation === "student" ? viewer.personId : undefined;
  const removed = chosen(request, "remove_tagged_person_id_list").filter((id) => id !== keptId);
  const tagged = taggedPeople(db, item.item_id);
  // Only people who are new to the post can bring new readers or names, so repeating a tag neither
  // warns nor sends the post back to waiting.
  const joining = added.filter((id) => !tagged.includes(id));
  // Has to come before the transaction, as it may throw to ask first, with nothing written yet.
  warnOfOtherFamilies(request, item.item_id, joining);
  // One name less on a post of everyone names all others.
  const namesMore = item.is_for_everyone || joining.length > 0;
  // Tagging and waiting for the blog belong together: otherwise a student's post could stay on the
  // blog with names that were just added.
  db.transaction(() => {
    tagWithPeople(db, item.item_id, added, removed);
    if (item.is_on_blog && namesMore && viewer.relation === "student") waitForBlog(db, item.item_id);
  });
  return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
}

/** What a family has written to its own child, that of the next one reads, too. */
function warnOfOtherFamilies(
  { db, parameters }: ApiRequest<Session>,
  itemId: string,
  joining: string[],
): void {
  // A request without the flag is checked. It has to send false to go ahead in spite of the
  // warning.
  if (!(parameters.optionalFlag("check_warnings") ?? true)) return;
  // Pairs each comment with each joining student and looks for one approved comment, not on the
  // blog, by a present or former family member who isn't connected to that student and doesn't
  // teach the class. Nobody joining means no pairs, and so no warning.
  const isReadByOthers = db.has(
    `SELECT 1 FROM item_comment JOIN json_each(@joining) AS student
     WHERE item_id = @itemId AND is_approved = 1 AND is_blog_comment = 0
       AND (EXISTS (SELECT 1 FROM family WHERE parent_id = author_id)
         OR EXISTS (SELECT 1 FROM removed_family WHERE parent_id = author_id))
       AND NOT EXISTS (SELECT 1 FROM connected_family WHERE parent_id = author_id AND child_id = student.value)
       AND NOT EXISTS (SELECT 1 FROM class_member WHERE class_member.class_id = item_comment.class_id
         AND person_id = author_id AND role = 'teacher')`,
    { itemId, joining: JSON.stringify(joining) },
  );
  if (!isReadByOthers) return;
  throw overtaken(
    "Show a Family's Comments to Others?",
    "A family has written below this post. The families of the students whom you add will read that, too.",
    { is_warning: true, error_alert_button: { title: "Add Students", action: "continue" } },
  );
}

export function updateCreateDate(request: ApiRequest<Session>): ChangedItem {
  const { service, db, parameters } = request;
  const { item, viewer } = permittedItem(request, "can_edit_date");
  // In seconds, like EARLIEST. The DAY of room before it lets 1 January 2010 pass in time zones
  // ahead of UTC, where that day begins earlier.
  const date = parameters.number("create_date");
  // The time of the day isn't limited, so a date may lie a few hours ahead.
  if (date === undefined || date < EARLIEST - DAY || date > service.now() + DAY) {
    throw refused("A post can't have this date.");
  }
  changeItem(db, item.item_id, { create_date: date });
  return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
}

function chosen({ parameters }: ApiRequest<Session>, name: string): string[] {
  return idsIn(parameters.list(name));
}
