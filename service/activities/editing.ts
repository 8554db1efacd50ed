/*
 * Carries out what teachers do to activities: making, editing, archiving, pinning, copying, filing
 * in folders and deleting them. Adding and editing first check the words, posts and keywords of
 * the request, then wait for a recording, and then open a transaction in which the right to write
 * is asked for again. Inside it, `save` gathers the column changes in one object, writes the link
 * tables as it goes and stores the row last. The shorter actions get their row from
 * `permittedActivity` and write a few columns. What goes back to the screen is read from the
 * database again after the write.
 */
import type { Activity } from "../../src/core/records/activity";
import { longestWords, WRITTEN_FIELDS, type WordField } from "../../src/core/records/activity_fields";
import { CREATION_LIMITS, LONGEST_INSTRUCTIONS } from "../../src/core/records/creation_limits";
import { GradeLevel } from "../../src/core/records/enums";
import { withChanges } from "../../src/core/shared/with_changes";
import { activityRow, IS_IN_FEEDS, isEducator, type ActivityRow } from "../access/activities";
import { viewerOfItem } from "../access/posts";
import { featureFlags } from "../core/feature_flags";
import type { Values } from "../database/database";
import { fileNameIn } from "../files/stored_files";
import { daysOf, type Days } from "../days";
import type { ApiRequest } from "../http/api";
import { gone, refused, ServiceError } from "../http/errors";
import { overwriting, refuseToOverwrite } from "../http/overwriting";
import type { Parameters } from "../http/parameters";
import { idsIn } from "../http/json_values";
import { keepFilesAfter } from "../journal/item_files";
import { itemRow } from "../journal/items";
import { receiveVoice } from "../journal/upload/voice";
import { allow, type PersonSession } from "../rights";
import { OLDEST_PINS, warnOfOldestPin } from "../people/pins";
import { list } from "../http/record_list";
import { managedClass } from "../people/requested_class";
import type { Service } from "../service";
import { changeActivity, insertActivity, permittedActivity, type SeenActivity } from "./activities";
import {
  chosenStudents,
  copyActivity,
  copyToLibrary,
  foldersOfClass,
  skillsOfActivity,
  usableThere,
} from "./copies";
import { presentActivities, presentActivity } from "./presenters";
import { offerAgain } from "./submissions";

/** One editor takes fewer instructions than the other; stored are those of both. */
const LONGEST = { ...longestWords(CREATION_LIMITS), text: LONGEST_INSTRUCTIONS };
const LONGEST_VOICE = 121;

/**
 * A missing key means that the request didn't name the field, so it stays as stored. An empty text
 * is a value and empties the field.
 */
type Words = Partial<Pick<ActivityRow, WordField>>;

interface ActivityReply {
  prompt: Activity;
}

/** A new activity: in the feed of a class where one is named, else in the author's own library. */
export async function addActivity(request: ApiRequest<PersonSession>): Promise<ActivityReply> {
  const { service, db, parameters, session } = request;
  const class_id = parameters.has("class_id") ? managedClass(request).class_id : null;
  // With a class the left side is already true, so `isEducator` decides just for an activity that
  // goes into a library.
  allow(class_id !== null || isEducator(db, session.personId));
  const words = readWords(parameters);
  // A new activity needs a name, so a missing one is refused like an empty one. Editing refuses
  // the empty one alone, since a missing name there means no change.
  if (!words.name) throw noName();
  const changes = { ...words, ...readPosts(request), ...readKeywords(parameters) };
  // The wait has to stay outside the transaction, whose callback is synchronous. It also comes
  // after the checks above, so a text that is too long is refused before the recording is
  // received.
  const voice = await readVoice(request, class_id);
  const promptId = db.transaction(() => {
    // The class may have gone while the recording came.
    if (class_id) managedClass(request);
    // The row must exist first, because `save` links folders, skills, students and the recording
    // to its id. A null `class_id` spreads nothing, so a library activity begins in whatever state
    // `insertActivity` gives it.
    const id = insertActivity(service, {
      class_id,
      author_id: session.personId,
      ...(class_id && { state: parameters.flag("is_draft") ? "draft" : "published" }),
    });
    // The state given above is just a start: a published activity whose request carries a date to
    // come is turned into a scheduled one by `readDate` in here, while a draft stays a draft.
    save(request, activityRow(service, id)!, { ...changes, ...voice });
    return id;
  });
  return presented(request, promptId);
}

/** Sets what the request names; a field that was emptied arrives as an empty text. */
export async function editActivity(request: ApiRequest<PersonSession>): Promise<ActivityReply> {
  const { service, db, parameters } = request;
  // Asked before the upload, so that nobody without the right gets as far as sending a recording.
  // The answer may be out of date after the wait, which is why it is asked again below.
  const { activity } = permittedActivity(request, "can_edit");
  // The stored row goes along because its texts may already be longer than the limit for new ones.
  const words = readWords(parameters, activity);
  if (words.name === "") throw noName();
  const changes = { ...words, ...readPosts(request, activity), ...readKeywords(parameters) };
  const voice = await readVoice(request, activity.class_id);
  db.transaction(() => {
    // It may be another one since the recording came, or gone.
    const { activity: stored } = permittedActivity(request, "can_edit");
    // Compared with the row just read, not with the one from before the wait, and before `save`,
    // so that a refusal comes ahead of the first write.
    refuseToOverwrite(parameters, stored, WRITTEN_FIELDS);
    // The key is there for a new recording and, with null, for a removal, so both are checked.
    // Without the key the recording isn't touched and there is nothing to compare.
    if ("audio" in voice) refuseToOverwriteVoice(parameters, stored);
    save(request, stored, { ...changes, ...voice });
    // `stored` still holds the values from before the edit, since `save` collects its changes in
    // another object.
    offerAgain(service, stored);
  });
  return presented(request, activity.prompt_id);
}

/** Of a recording as of words. */
function refuseToOverwriteVoice(parameters: Parameters, { audio }: ActivityRow): void {
  // A request that doesn't say which recording it began with isn't checked. Where `fileNameIn`
  // finds no name, null is compared, which agrees with an activity that has no recording.
  const heard = parameters.typed("former_audio_instructions_url");
  if (heard !== undefined && (fileNameIn(heard) ?? null) !== audio) throw overwriting();
}

/**
 * Must run inside the caller's transaction: link tables are written along the way and the row at
 * the end, and a refusal in between would otherwise leave half of it. It adds to the `changes` it
 * is given, so callers pass a fresh object.
 */
function save(
  request: ApiRequest<PersonSession>,
  activity: ActivityRow,
  changes: Partial<ActivityRow>,
): void {
  const { service, db, parameters, session } = request;
  const { prompt_id, class_id, teacher_notes } = activity;
  // The mark goes only when the text of the notes really differs. Sending the same notes again, or
  // none, leaves it as it is.
  if ((changes.teacher_notes ?? teacher_notes) !== teacher_notes) changes.has_markdown_notes = 0;
  // Comes before the class part on purpose: a state from `readDate` is assigned later and wins
  // over this one.
  if (activity.state === "new") changes.state = "library";
  if (class_id) {
    // `readDate` only works out columns, whereas `saveStudents` writes its links at once and
    // returns just the flag that belongs to them.
    Object.assign(changes, readDate(request, activity), saveStudents(request, activity));
    // A missing field leaves the folders alone, while an empty one counts as a choice of none.
    if (parameters.typed("folder_ids") !== undefined) {
      const stored = db.column("SELECT tag_id FROM activity_tag WHERE prompt_id = @prompt_id", { prompt_id });
      const folders = foldersOfClass(service, class_id, wantedIds(parameters, "folder_ids", stored));
      db.link("activity_tag", { prompt_id }, "tag_id", folders);
    }
  }
  if (parameters.typed("skill_ids") !== undefined) {
    const stored = skillsOfActivity(service, prompt_id);
    const chosen = wantedIds(parameters, "skill_ids", stored);
    // A co-teacher's own skills stay, though others can't choose them.
    const kept = new Set([
      ...stored,
      ...usableThere(service, chosen, { author_id: session.personId, class_id }),
    ]);
    // `kept` says what is permitted and `chosen` what is wanted, so the result is what both hold.
    // With a and b stored, a and c chosen, and c not usable here, `kept` is a and b, and a alone
    // is linked: b was taken out by the teacher, c wasn't theirs to add.
    const skills = chosen.filter((id) => kept.has(id));
    db.link("activity_skill", { prompt_id }, "skill_id", skills);
  }
  // The same recording named again changes nothing. A different one replaces the row that ties the
  // file to this activity, and null, which stands for a removal, leaves no such row.
  if ("audio" in changes && changes.audio !== activity.audio) {
    db.remove("activity_file", { held_by: prompt_id });
    if (changes.audio) db.put("activity_file", { held_by: prompt_id, name: changes.audio });
  }
  // Last, because the steps above still add columns to `changes`.
  changeActivity(db, prompt_id, changes);
}

/** The page says what it began with: what a colleague has added or removed since stays so. */
export function wantedIds(parameters: Parameters, name: string, stored: string[]): string[] {
  // The ids come back as the request named them, without a check that they exist or may be used.
  // Callers pass them through `foldersOfClass`, `usableThere` or `chosenStudents` for that.
  const [former, after] = [parameters.typed(`former_${name}`), idsIn(parameters.typed(name))];
  // Without the former list the new one simply replaces what is stored. With it, only the
  // difference counts: a and b before, a and c after, and a, b and d stored leaves a, c and d. The
  // colleague's d survives although the page never knew of it.
  return former === undefined ? after : withChanges(stored, { before: idsIn(former), after });
}

function noName(): ServiceError {
  return refused("Activity Name Missing", "Please give this activity a name.");
}

/** What was stored longer, by Kivora's editors for instance, hinders no other change. */
function readWords(parameters: Parameters, activity?: ActivityRow): Words {
  const words: Words = {};
  // The keys of `LONGEST` decide which texts a request can set, so a field without an entry there
  // is never read.
  for (const [field, longest] of Object.entries(LONGEST) as [keyof Words, number][]) {
    const text = parameters.typed(field);
    if (text === undefined) continue;
    // The limit is the larger of the editor's and the present length. With a limit of 100 and 140
    // characters stored, 140 are accepted and 141 refused. A new activity has no present length,
    // so the plain limit holds.
    if (text.length > Math.max(longest, activity?.[field].length ?? 0)) {
      throw refused("This text is too long.", `There is room for ${longest} characters.`);
    }
    words[field] = text;
  }
  return words;
}

/** Screens name the subjects differently. */
export function readKeywords(
  parameters: Parameters,
  subjectsName = "display_keywords",
  activity?: ActivityRow,
): Partial<ActivityRow> {
  // Undefined means that the list isn't to be touched, which is different from an empty list. The
  // stored lists are JSON texts, hence the parsing, and "[]" stands in where no activity was
  // passed.
  const read = (name: string, stored = "[]") =>
    parameters.changed(name) === undefined
      ? undefined
      : wantedIds(parameters, name, JSON.parse(stored) as string[]);
  const [grades, subjects] = [
    read("grade_levels", activity?.grade_levels),
    read(subjectsName, activity?.subjects),
  ];
  const known: string[] = Object.values(GradeLevel);
  // An empty list is truthy, so clearing the choice is written as "[]" and not skipped. Values
  // that don't fit are dropped and not refused: unknown grades go, subjects past the twentieth go,
  // and a longer subject is cut to 100 characters.
  return {
    ...(grades && { grade_levels: JSON.stringify(grades.filter((grade) => known.includes(grade))) }),
    ...(subjects && { subjects: JSON.stringify(subjects.slice(0, 20).map((one) => one.slice(0, 100))) }),
  };
}

/** Only posts that were made for activities, and that the teacher may change: an example is shown to many. */
function readPosts(
  { db, parameters, session }: ApiRequest<PersonSession>,
  activity?: ActivityRow,
): Partial<ActivityRow> {
  const posts: Partial<ActivityRow> = {};
  for (const field of ["example_item_id", "template_item_id"] as const) {
    const itemId = parameters.typed(field);
    // A post that is already attached is passed over before the rights are asked. Otherwise a
    // co-teacher could not save an activity whose example belongs to someone else. A stored null
    // counts as the empty text that the form sends for it.
    if (itemId === undefined || itemId === (activity?.[field] ?? "")) continue;
    const item = itemId && itemRow(db, itemId);
    // An empty id is a removal and needs no post. An id without a row is one that has gone in the
    // meantime.
    if (itemId && !item) throw gone("The example or template no longer exists.");
    if (item) {
      const viewer = viewerOfItem(db, session, item);
      // Being able to see the post isn't enough: the viewer has to be its author or editor, and a
      // listed post is refused even to them.
      allow(!item.is_listed && (viewer?.relation === "author" || viewer?.relation === "editor"));
    }
    posts[field] = itemId || null;
  }
  return posts;
}

/** The recording that comes as a file, or the removal of the one before. */
async function readVoice(
  request: ApiRequest<PersonSession>,
  class_id: string | null,
): Promise<Partial<ActivityRow>> {
  const { parameters, context } = request;
  // A multipart body is taken to bring a recording, and then the flag for deleting isn't looked
  // at: the new one replaces the old anyway.
  if (context.req.header("content-type")?.startsWith("multipart/")) {
    const audio = await receiveVoice(request, { class_id });
    // The duration is the one the request states, capped at `LONGEST_VOICE`: 130 is stored as 121,
    // and a missing one as 0.
    return { audio, audio_duration: Math.min(parameters.number("audio_duration") ?? 0, LONGEST_VOICE) };
  }
  // No change has to be an object without the `audio` key, not one with null. `editActivity` and
  // `save` test for the key, and null means removal to them.
  return parameters.flag("delete_audio_instructions") ? { audio: null, audio_duration: null } : {};
}

/**
 * The date comes along with most edits: one that has passed changes nothing, and an emptied one publishes what was
 * waiting. A new one begins an archived activity again.
 */
function readDate(request: ApiRequest<PersonSession>, activity: ActivityRow): Partial<ActivityRow> {
  const { service, parameters } = request;
  const { state, publish_date } = activity;
  const now = service.now();
  const date = parameters.number("scheduled_publish_date");
  if (state === "draft") {
    // A draft leaves that state only when the request says outright that it is none. Otherwise
    // even a date to come is passed over.
    if (parameters.optionalFlag("is_draft") ?? true) return {};
    // Published at this moment, whatever date the draft carried. With a date to come it falls
    // through and is scheduled instead.
    if (!date || date <= now) return { state: "published", publish_date: now };
  }
  if (date && date > now) {
    // Reached from published and archived as well as from a finished draft. It leaves the top of
    // the feed too, since it isn't shown as begun until its new date.
    return {
      state: "scheduled",
      publish_date: date,
      due_date: dueAfter(daysOf(request), activity, date),
      is_pinned: 0,
      pin_date: null,
    };
  }
  // Only an empty text counts as emptied. A request that doesn't mention the date must not publish
  // what is waiting.
  const isEmptied = parameters.typed("scheduled_publish_date") === "";
  // A start still ahead is drawn back to now, while one that has passed stays: with now at 300, a
  // date of 500 becomes 300 and one of 200 remains 200.
  return state === "scheduled" && isEmptied
    ? { state: "published", publish_date: Math.min(publish_date, now) }
    : {};
}

/** It is put off by as many days as the start. Whoever begins earlier has the more time. */
function dueAfter(days: Days, { publish_date, due_date }: ActivityRow, start: number): number | null {
  if (due_date === null || start <= publish_date) return due_date;
  // If it began on day 10, was due on day 15 and now starts on day 13, it is due on 15 + 13 - 10 =
  // day 18. If start and due date shared day 10, the sum is day 13, and should that hour come
  // before the new start, day 14 is taken.
  const due = days.onDay(due_date, days.dayOf(due_date) + days.dayOf(start) - days.dayOf(publish_date));
  // It was due at an earlier hour of the day on which it began.
  return due > start ? due : days.onDay(due_date, days.dayOf(start) + 1);
}

function saveStudents(
  { service, db, parameters }: ApiRequest<PersonSession>,
  { prompt_id, class_id }: ActivityRow,
): Partial<ActivityRow> {
  const ids = parameters.typed("assignee_ids");
  const isForEveryone = parameters.optionalFlag("assigned_to_entire_class");
  // Neither field is named, so whom it is for stays as it is.
  if (ids === undefined && isForEveryone === undefined) return {};
  // The flag alone can say that it is for everyone. Saying that it isn't, without naming anybody,
  // gives nothing to store.
  if (ids === undefined && !isForEveryone) return {};
  // All whom it was for have left: that makes it nobody else's.
  if (isForEveryone === false && !idsIn(ids).length) return {};
  const stored = db.column("SELECT person_id FROM activity_assignee WHERE prompt_id = @prompt_id", {
    prompt_id,
  });
  // For everyone, the links are emptied and no list is consulted. `class_id` can't be null here,
  // because `save` calls this only for an activity of a class.
  const students = isForEveryone
    ? []
    : chosenStudents(service, class_id!, wantedIds(parameters, "assignee_ids", stored));
  db.link("activity_assignee", { prompt_id }, "person_id", students);
  // The flag is derived from the links so that the two can't disagree: two students give 0, none
  // gives 1.
  return { is_for_everyone: Number(!students.length) };
}

function presented({ service, session }: ApiRequest<PersonSession>, promptId: string): { prompt: Activity } {
  const activity = activityRow(service, promptId)!;
  // Taken from the activity and not from what the viewer was before: someone who copied from a
  // link now owns a library activity and is its author. Callers must have settled the rights
  // already.
  const relation = activity.class_id ? "manager" : "author";
  return { prompt: presentActivity(service, activity, { relation, personId: session.personId }) };
}

/** The answers of students stay in the journal. */
export function deleteActivity(request: ApiRequest<PersonSession>): void {
  const { activity } = permittedActivity(request, "can_delete");
  removeActivity(request, activity);
}

/**
 * Asks for no permission itself, so whoever calls it has to do so first.
 */
export function removeActivity(
  { service, db }: ApiRequest<PersonSession>,
  { prompt_id, template_item_id }: Pick<ActivityRow, "prompt_id" | "template_item_id">,
): void {
  // The removal is handed over as a callback, because `keepFilesAfter` has to have the template's
  // id in hand around the moment the row goes.
  keepFilesAfter(service, template_item_id, () => db.remove("activity", { prompt_id }));
}

/**
 * Takes the result of `permittedActivity` and not a bare id, so the right has been asked for
 * before anything is written.
 */
function changed(
  request: ApiRequest<PersonSession>,
  { activity }: SeenActivity,
  changes: Partial<ActivityRow>,
): { prompt: Activity } {
  changeActivity(request.db, activity.prompt_id, changes);
  return presented(request, activity.prompt_id);
}

/**
 * Shared by archiving one and archiving many, so that neither leaves a pin on an activity that has
 * ended.
 */
const ENDED = { state: "archived", is_pinned: 0, pin_date: null };

export function archiveActivity(request: ApiRequest<PersonSession>): { prompt: Activity } {
  return changed(request, permittedActivity(request, "can_archive", "can_unarchive"), ENDED);
}

/** An activity that would archive itself again at once keeps its due date alone. */
export function unarchiveActivity(request: ApiRequest<PersonSession>): { prompt: Activity } {
  const seen = permittedActivity(request, "can_unarchive", "can_archive");
  // Without a due date the comparison is with infinity, which is never past. With now at 300, a
  // due date of 200 counts as due and one of 400 doesn't.
  const isDue = (seen.activity.due_date ?? Number.POSITIVE_INFINITY) <= request.service.now();
  // The pin that archiving took away isn't given back, and the publish date stays, so it returns
  // to its old place in the feed.
  return changed(request, seen, { state: "published", ...(isDue && { archives_when_due: 0 }) });
}

/** Everything that the class got until a day and its teachers see there, as many as one screen can promise. */
export function archiveUntil(request: ApiRequest<PersonSession>): {
  prompt_ids: string[];
  over_limit: boolean;
} {
  const { service, db, parameters, session } = request;
  const { class_id } = managedClass(request);
  const end = parameters.number("end_date");
  if (end === undefined) throw refused("Please choose a day.");
  // A flag that is missing, zero or not a number falls back to 50.
  const limit = Number(featureFlags(service, session.personId)["approval-feed-page-size"]) || 50;
  const ids = db.transaction(() => {
    // One row more than the limit is read, just to learn whether there are more. With 50, a 51st
    // row sets `over_limit` but is neither archived nor reported. The oldest go first, and those
    // archived no longer match, so the same request sent again takes the next ones.
    const rows = db.all<{ prompt_id: string }>(
      `SELECT prompt_id FROM activity
       WHERE class_id = @class_id AND state = 'published' AND publish_date <= @end AND ${IS_IN_FEEDS}
       ORDER BY publish_date LIMIT @limit`,
      { class_id, end, limit: limit + 1 },
    );
    for (const { prompt_id } of rows.slice(0, limit)) changeActivity(db, prompt_id, ENDED);
    return rows.map(({ prompt_id }) => prompt_id);
  });
  return { prompt_ids: ids.slice(0, limit), over_limit: ids.length > limit };
}

/** Only a few stand on top of the feed: past that, the oldest pin goes. */
export function pinActivity(request: ApiRequest<PersonSession>) {
  const { service, db, parameters } = request;
  const { activity, viewer } = permittedActivity(request, "can_pin", "can_unpin");
  const { prompt_id, class_id } = activity;
  // The activity itself is left out, so pinning one that is already on top doesn't count it twice
  // and push out another.
  const surplus = db.all<ActivityRow>(
    `SELECT * FROM activity WHERE class_id = @class_id AND is_pinned = 1 AND prompt_id != @prompt_id
     ${OLDEST_PINS}`,
    { class_id, prompt_id },
  );
  // Stands before the first write, so a warning that stops the request leaves the pins untouched.
  warnOfOldestPin(parameters, surplus, "Activity");
  db.transaction(() => {
    for (const { prompt_id: id } of surplus) changeActivity(db, id, { is_pinned: 0, pin_date: null });
    // Pinning again renews the date, which makes it the latest pin.
    changeActivity(db, prompt_id, { is_pinned: 1, pin_date: service.now() });
  });
  // The rows in hand date from before the transaction, so each is read again to show its new pin.
  // One viewer serves for all, as they belong to the same class.
  const present = (rows: ActivityRow[]) =>
    presentActivities(
      service,
      rows.map((row) => activityRow(service, row.prompt_id)!),
      () => viewer,
    );
  return { pinned_prompt: present([activity])[0], unpinned_prompts: list(present(surplus)) };
}

export function unpinActivity(request: ApiRequest<PersonSession>): { prompt: Activity } {
  return changed(request, permittedActivity(request, "can_unpin", "can_pin"), {
    is_pinned: 0,
    pin_date: null,
  });
}

/** Another one like it, in the same class or library. Whoever only has the link of a class's activity gets it into their own. */
export function duplicateActivity(request: ApiRequest<PersonSession>): { duplicated_prompt: Activity } {
  const { service, db, parameters, session } = request;
  const { activity, viewer } = permittedActivity(request, "can_edit", "can_copy_edit");
  // Matters for a copy within the class. A copy into a library isn't given it.
  const isDraft = parameters.flag("is_draft");
  const promptId = db.transaction(() =>
    viewer.relation === "manager"
      ? copyInClass(service, activity, session.personId, isDraft ? "draft" : "published")
      : copyToLibrary(service, activity, session.personId),
  );
  return { duplicated_prompt: presented(request, promptId).prompt };
}

function copyInClass(service: Service, activity: ActivityRow, personId: string, state: string): string {
  const { class_id, is_for_everyone } = activity;
  const copyId = copyActivity(service, activity, personId, { class_id, state, is_for_everyone });
  // The copied `is_for_everyone` has to agree with the assignees, so both are taken over in the
  // same transaction. The new id comes after the spread row, or the links would point to the
  // original again.
  for (const table of ["activity_assignee", "activity_tag", "activity_skill"] as const) {
    const rows = service.db.all<Values>(`SELECT * FROM ${table} WHERE prompt_id = @prompt_id`, {
      prompt_id: activity.prompt_id,
    });
    for (const row of rows) service.db.put(table, { ...row, prompt_id: copyId });
  }
  return copyId;
}

/** The folders of a class's copy. */
export function updateFolders(request: ApiRequest<PersonSession>): { prompt: Activity } {
  const { service, db, parameters } = request;
  const { activity } = permittedActivity(request, "can_edit");
  const { prompt_id, class_id } = activity;
  const idsOf = (name: string) => idsIn(parameters.list(name));
  db.transaction(() => {
    // Removing comes first, so a folder named in both lists ends up linked. Removed ids need no
    // check against the class, because the deletion is bound to this activity.
    for (const tag_id of idsOf("removed_tag_id_list")) {
      db.remove("activity_tag", { prompt_id, tag_id });
    }
    for (const tag_id of foldersOfClass(service, class_id ?? "", idsOf("added_tag_id_list"))) {
      db.put("activity_tag", { prompt_id, tag_id });
    }
  });
  return presented(request, prompt_id);
}
