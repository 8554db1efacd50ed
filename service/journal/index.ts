/*
 * Joins the journal to the service: its schema, its demo data, its work at the start and its
 * routes. Each route ties a method and an address to a guard from rights and a handler, and the
 * guard has to fit the session that the handler's type asks for. Some handlers are made on the
 * spot by a function that takes a flag or a scope, so that two or more addresses share one piece
 * of code.
 */
import { actor, anyone, person, signedIn } from "../rights";
import type { Subsystem } from "../subsystem";
import { approveEntries, sendBack } from "./approval";
import { calendarCounts, calendarItems } from "./calendar";
import { addComment, deleteComment, editComment } from "./comments";
import { studentsFilter } from "./counts";
import {
  approvalQueue,
  archivedItems,
  childClassFeed,
  classFeed,
  familyFeed,
  newsOfClass,
  newsOfQueue,
  schoolStudentFeed,
  skillsFeed,
} from "./feeds";
import { makeDemoJournal } from "./demo";
import { exportJournal, itemQrCode, printItem, printJournal, scanItemCode } from "./exports";
import { addFolder, childFolders, editFolder, folderSections, removeFolder } from "./folders";
import { publishToBlog } from "./on_blog";
import { deleteItem, duplicateItem, loadItem, pinItem, unpinItem } from "./posts";
import { readOlderPages } from "./page_words";
import { addPrivateNote, editPrivateNote, privateNotes, removePrivateNote } from "./private_notes";
import { like, updateSeenState } from "./reactions";
import { archivedScope, classScope, schoolScope } from "./scopes";
import { archiveSkill, createSkill, ownSkills, skillsInfo, updateAssessments, updateSkill } from "./skills";
import { updateCreateDate, updateFolders, updatePeople } from "./tags";
import { translateComment, translateItem, translatePages } from "./translation";
import { hasLeftClass } from "./upload/moved_students";
import { addItem, hasArrived } from "./upload/posting";

/**
 * The schema is found relative to this module, whatever directory the service is started from. The
 * two functions below it are handed over uncalled; when they run is up to whoever takes the
 * subsystem.
 */
export const journal: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoJournal,
  startWork: readOlderPages,

  addRoutes(api) {
    // Not a route: the function joins a list on `api`, and is reached through that list instead of
    // an address.
    api.scanners.push(scanItemCode);

    // Posts
    api.post("/api/item/add_zip", signedIn, addItem);
    api.get("/api/item/has_arrived", signedIn, hasArrived);
    api.get("/api/item/has_left_class", signedIn, hasLeftClass);
    // The one route here with `anyone`. visibleItem accepts a session that is null and then goes
    // by the share_token of the request; if that gives no access either, it throws invalidSession.
    api.get("/api/item_v2", anyone, loadItem);
    api.post("/api/item/delete", signedIn, deleteItem);
    api.post("/api/item/duplicate_v2", signedIn, duplicateItem);
    api.post("/api/item/pin", person, pinItem);
    api.post("/api/item/unpin", person, unpinItem);
    // The call happens once, while routes are added, and returns the handler. The flag is thus
    // fixed for each address and can't come from a request; likes and archived skills work the
    // same way.
    api.post("/api/item/add_blog", signedIn, publishToBlog(true));
    api.post("/api/item/remove_blog", signedIn, publishToBlog(false));
    api.post("/api/class/bulk_approve_items_v3", person, approveEntries);
    api.post("/api/class/send_back_as_draft_item", person, sendBack);

    // What people say to them
    api.post("/api/item/add_comment", actor, addComment);
    api.post("/api/item/edit_comment", actor, editComment);
    api.post("/api/item/delete_comment", actor, deleteComment);
    api.post("/api/item/add_like", actor, like(true));
    api.post("/api/item/remove_like", actor, like(false));
    api.post("/api/item/update_seen_state_v2", actor, updateSeenState);
    api.get("/api/item/private_notes", person, privateNotes);
    api.post("/api/item/private_notes/add", person, addPrivateNote);
    api.post("/api/item/private_notes/edit", person, editPrivateNote);
    api.post("/api/item/private_notes/remove", person, removePrivateNote);
    api.get("/api/translate/item", actor, translateItem);
    api.get("/api/translate/item_and_comments", actor, translatePages);
    api.get("/api/translate/comment", actor, translateComment);

    // Where they belong
    api.post("/api/item/update_item_tags", signedIn, updateFolders);
    api.post("/api/item/update_person_tags", signedIn, updatePeople);
    api.post("/api/item/update_create_date", signedIn, updateCreateDate);
    // folderSections takes any Session, so `signedIn` is enough. The handlers after it need a
    // PersonSession, because managesClass looks up rights by session.personId, and so they stand
    // behind `person`.
    api.get("/api/class/tags_v2", signedIn, folderSections);
    api.post("/api/class/tags/add", person, addFolder);
    api.post("/api/class/tags/edit", person, editFolder);
    api.post("/api/class/tags/remove", person, removeFolder);
    api.get("/api/person/parent/child_class_folders", person, childFolders);
    api.get("/api/skills/skills_info", person, skillsInfo);
    api.post("/api/skills/update_item_assessments", person, updateAssessments);
    api.get("/api/person/skill_list", person, ownSkills);
    // Two addresses with one handler: a change to createSkill or to its reply reaches the callers
    // of both.
    api.post("/api/skills/create_skill_v2", person, createSkill);
    api.post("/api/skills/create_skill", person, createSkill);
    api.post("/api/skills/update_skill", person, updateSkill);
    api.post("/api/skills/archive_skill", person, archiveSkill(true));
    api.post("/api/skills/unarchive_skill", person, archiveSkill(false));

    // Feeds
    api.get("/api/class/feed_v2", signedIn, classFeed);
    // Tells by `should_refresh` whether something has come since a timestamp, so a page can ask
    // this before it loads the feed again. The queue has a question of its own, since a waiting
    // post is news there and not in the journal.
    api.get("/api/class/feed/should_refresh_v2", signedIn, newsOfClass);
    api.get("/api/class/feed/students_filter", signedIn, studentsFilter);
    api.get("/api/class/approval_queue_v2", signedIn, approvalQueue);
    api.get("/api/class/approval_queue_v2/should_refresh", signedIn, newsOfQueue);
    api.get("/api/class/skills_feed", person, skillsFeed);
    api.get("/api/person/parent/feed", person, familyFeed);
    api.get("/api/person/parent/class_feed", person, childClassFeed);
    api.get("/api/org/student_feed", person, schoolStudentFeed);
    api.get("/api/person/student/get_archived_items", person, archivedItems);

    // To take along
    api.post("/api/item/to_pdf", signedIn, printItem);
    api.get("/api/item/qr_code", signedIn, itemQrCode);
    api.post("/api/export/items", person, printJournal);
    api.get("/api/export/download_journal_zip", person, exportJournal);

    // Calendars
    api.get("/api/class/calendar/count", signedIn, calendarCounts(classScope));
    api.get("/api/class/calendar/items", signedIn, calendarItems(classScope));
    // Across a school, and for archived students, the guard is `person`, unlike the calendar of a
    // single class above.
    api.get("/api/org/calendar/count", person, calendarCounts(schoolScope));
    api.get("/api/org/calendar/items", person, calendarItems(schoolScope));
    api.get("/api/org/calendar/student_archived/count", person, calendarCounts(archivedScope));
    api.get("/api/org/calendar/student_archived/items", person, calendarItems(archivedScope));
  },
};
