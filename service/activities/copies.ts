import { randomUUID } from "node:crypto";
import type { RecordList } from "../../src/core/records/account";
import type { Activity } from "../../src/core/records/activity";
import type { WrittenField } from "../../src/core/records/activity_fields";
import { activityRow, hasMarkdownNotes, isEducator, type ActivityRow } from "../access/activities";
import type { ApiRequest } from "../http/api";
import { gone, overtaken, refused } from "../http/errors";
import { idsIn } from "../http/json_values";
import { copyItem } from "../journal/copy_item";
import { itemRow } from "../journal/items";
import { usableSkills, type SkillRow } from "../journal/skills";
import { allow, type PersonSession } from "../rights";
import { list } from "../http/record_list";
import { classRow } from "../people/rows";
import { managesClass, worksAtSchool } from "../people/rights";
import type { Service } from "../service";
import { changeActivity, copiableActivity, insertActivity } from "./activities";
import { presentActivities } from "./presenters";

/** The activity once more, for somebody's library or for a class, with an example and a template of its own. */
export function copyActivity(
  service: Service,
  source: ActivityRow,
  authorId: string,
  changes: Partial<ActivityRow> = {},
): string {
  const { prompt_id: source_id } = source;
  const place = { author_id: authorId, class_id: changes.class_id ?? null };
  const promptId = insertActivity(service, {
    source_id,
    ...copyContent(service, source, place),
    // Whoever keeps an activity hasn't written it.
    received_from_id: changes.is_saved ? (source.received_from_id ?? source.author_id) : null,
    ...place,
    ...changes,
  });
  const skills = usableThere(service, skillsOfActivity(service, source_id), place);
  service.db.link("activity_skill", { prompt_id: promptId }, "skill_id", skills);
  return promptId;
}

/** Grows with each change by its owner, and with what a copy takes over: others may have copied that. */
const stateOf = ({ version, source_version }: ActivityRow): number => version + (source_version ?? 0);

/** What the activity says now. */
function copyContent(
  service: Service,
  source: ActivityRow,
  place: Pick<ActivityRow, "class_id" | "author_id">,
): Partial<ActivityRow> {
  const { name, text, teacher_notes } = source;
  const { audio, audio_duration, grade_levels, subjects, lesson_type } = source;
  const written: Pick<ActivityRow, WrittenField> = {
    name,
    text,
    teacher_notes,
    example_item_id: copyPost(service, source.example_item_id, place),
    template_item_id: copyPost(service, source.template_item_id, place),
  };
  return {
    ...written,
    source_version: stateOf(source),
    has_markdown_notes: Number(hasMarkdownNotes(source)),
    audio,
    audio_duration,
    grade_levels,
    subjects,
    lesson_type,
  };
}

export function skillsOfActivity({ db }: Pick<Service, "db">, promptId: string): string[] {
  return db.column("SELECT skill_id FROM activity_skill WHERE prompt_id = @promptId", { promptId });
}

/** Those of the skills that an activity's owner can use, in the class or in their own library. */
export function usableThere(
  { db }: Pick<Service, "db">,
  ids: readonly string[],
  { author_id, class_id }: Pick<ActivityRow, "class_id"> & { author_id: string },
): string[] {
  const skills = db.all<SkillRow>(
    "SELECT * FROM skill WHERE skill_id IN (SELECT value FROM json_each(@ids))",
    {
      ids: JSON.stringify(ids),
    },
  );
  const place = class_id ? classRow(db, class_id) : undefined;
  const isOfPlace = (orgId: string) => (place ? place.org_id === orgId : worksAtSchool(db, author_id, orgId));
  return skills
    .filter(({ is_archived }) => !is_archived)
    .filter(({ person_id, org_id }) => (org_id ? isOfPlace(org_id) : person_id === author_id))
    .map(({ skill_id }) => skill_id);
}

function copyPost(
  { db, now }: Service,
  itemId: string | null,
  place: Pick<ActivityRow, "class_id" | "author_id">,
): string | null {
  const item = itemId && itemRow(db, itemId);
  if (!item) return null;
  const copyId = `item.${randomUUID()}`;
  copyItem(db, item, copyId, {
    ...place,
    create_date: now(),
    approval_status: item.approval_status,
    is_listed: 0,
    attachment_target_type: "prompt",
  });
  return copyId;
}

/** The activities of a lesson, in order. */
export function containedActivities({ db }: Pick<Service, "db">, promptId: string): ActivityRow[] {
  return db.all<ActivityRow>("SELECT * FROM activity WHERE container_id = @promptId ORDER BY position", {
    promptId,
  });
}

/** A copy for somebody's own library; that of a lesson holds copies of its activities. */
export function copyToLibrary(
  service: Service,
  source: ActivityRow,
  personId: string,
  changes: Partial<ActivityRow> = {},
): string {
  const container_id = copyActivity(service, source, personId, changes);
  for (const { position, ...activity } of containedActivities(service, source.prompt_id)) {
    const is_saved = changes.is_saved ?? 0;
    copyActivity(service, { ...activity, position }, personId, { container_id, position, is_saved });
  }
  return container_id;
}

interface Assignment {
  classId: string;
  /** Nobody in particular: the whole class, later students too. */
  students: string[];
  folders: string[];
  /** Nothing where the teacher leaves those of the activity. */
  skills: string[] | undefined;
  publishDate: number;
  dueDate?: number;
  archivesWhenDue: boolean;
}

interface AssignedReply {
  prompts: RecordList<Activity>;
}

/** Assigns an activity, or all of a lesson, to classes: each gets a copy. All classes have it afterwards, or none. */
export function assignToClasses(request: ApiRequest<PersonSession>): AssignedReply {
  const { service, db, session } = request;
  const { activity } = copiableActivity(request);
  const assignments = readAssignments(request);
  if (!assignments.length) throw refused("Please choose a class.");
  const viewer = { relation: "manager", personId: session.personId } as const;
  const ids = db.transaction(() => {
    const contained = containedActivities(service, activity.prompt_id);
    return assignments.flatMap((assignment) => {
      if (!contained.length) return assign(service, activity, assignment, viewer.personId);
      return contained.map((one, place) => {
        // Every screen shows the newest first, so the first of a lesson is the last to arrive. None comes before the
        // start that was chosen, which may be the first moment of a day.
        const isLater = assignment.publishDate > service.now();
        const offset = isLater ? contained.length - 1 - place : -place;
        const publishDate = assignment.publishDate + offset / 1000;
        return assign(service, one, { ...assignment, publishDate }, viewer.personId, activity.prompt_id);
      });
    });
  });
  const rows = ids.map((id) => activityRow(service, id)!);
  return { prompts: list(presentActivities(service, rows, () => viewer)) };
}

function assign(
  service: Service,
  source: ActivityRow,
  { classId, students, folders, skills, publishDate, dueDate, archivesWhenDue }: Assignment,
  personId: string,
  source_lesson_id?: string,
): string {
  const { db, now } = service;
  const prompt_id = copyActivity(service, source, personId, {
    source_lesson_id,
    class_id: classId,
    publish_date: publishDate,
    due_date: dueDate ?? null,
    archives_when_due: Number(archivesWhenDue),
    state: publishDate > now() ? "scheduled" : "published",
    is_for_everyone: Number(!students.length),
  });
  db.link("activity_assignee", { prompt_id }, "person_id", students);
  db.link("activity_tag", { prompt_id }, "tag_id", folders);
  if (skills) db.link("activity_skill", { prompt_id }, "skill_id", skills);
  return prompt_id;
}

/** What each class of the request gets; classes that stand only in the other maps were taken back by the teacher. */
function readAssignments({ service, db, parameters, session }: ApiRequest<PersonSession>): Assignment[] {
  const maps = (name: string) => parameters.record(name) ?? {};
  const [folders, skills] = [maps("tag_ids_map"), maps("skill_ids_map")];
  const [starts, dues, archives] = ["schedule_date_map", "due_date_map", "auto_archive_map"].map(maps);
  const start = parameters.number("scheduled_publish_date");
  return Object.entries(maps("assignee_ids_map")).map(([classId, students]) => {
    const row = classRow(db, classId);
    if (!row) throw gone("This class no longer exists.", "Please refresh the page.");
    allow(managesClass(db, session.personId, classId));
    if (row.archive_date) throw overtaken(`${row.class_name} is archived`, "It takes no new activities.");
    const usable = usableSkills(db, session.personId, row);
    const publishDate = Math.max(dateIn(starts![classId]) ?? start ?? 0, service.now());
    const dueDate = dateIn(dues![classId]);
    if (dueDate !== undefined && dueDate <= publishDate) {
      throw refused("The due date has passed", "Please choose a day after the start date.");
    }
    return {
      classId,
      publishDate,
      dueDate,
      students: chosenStudents(service, classId, idsIn(students)),
      folders: foldersOfClass(service, classId, idsIn(folders[classId])),
      skills:
        skills![classId] === undefined ? undefined : idsIn(skills![classId]).filter((id) => usable.has(id)),
      archivesWhenDue: dueDate !== undefined && [true, "true"].includes(archives![classId] as string),
    };
  });
}

function dateIn(value: unknown): number | undefined {
  const date = Number(value);
  return value === null || value === undefined || value === "" || !Number.isFinite(date) ? undefined : date;
}

/** Whom an activity is for. Nobody or all of them means the whole class. */
export function chosenStudents({ db }: Pick<Service, "db">, classId: string, chosen: string[]): string[] {
  const students = db.column(
    "SELECT person_id FROM class_student WHERE class_id = @classId AND person_id IN (SELECT value FROM json_each(@chosen))",
    { classId, chosen: JSON.stringify(chosen) },
  );
  if (chosen.length && !students.length) {
    throw refused("These students have left the class.", "Please choose others.");
  }
  const count = db.count("SELECT count(*) FROM class_student WHERE class_id = @classId", { classId });
  return students.length === count ? [] : students;
}

export function foldersOfClass({ db }: Pick<Service, "db">, classId: string, folders: string[]): string[] {
  return db.column(
    "SELECT tag_id FROM class_tag WHERE class_id = @classId AND tag_id IN (SELECT value FROM json_each(@folders))",
    { classId, folders: JSON.stringify(folders) },
  );
}

/** The person's own activity, or the copy that they hold already; lessons and activities are saved once. */
export function heldCopy(service: Service, activity: ActivityRow, personId: string): ActivityRow | undefined {
  if (!activity.class_id && activity.author_id === personId) return activity;
  return service.db.get<ActivityRow>(
    `SELECT * FROM activity WHERE source_id = @promptId AND author_id = @personId AND class_id IS NULL AND is_saved = 1
     ORDER BY create_date DESC`,
    { promptId: activity.prompt_id, personId },
  );
}

/** Its owner has written something else there since it was copied. */
export const isChangedCopy = ({ version }: Pick<ActivityRow, "version">): boolean => version > 1;

/** Saves an activity in the person's own library. What they have there already follows it. */
export function saveToLibrary(service: Service, activity: ActivityRow, personId: string): ActivityRow {
  allow(isEducator(service.db, personId));
  return service.db.transaction(() => {
    const held = heldCopy(service, activity, personId);
    if (held?.state === "shared") changeActivity(service.db, held.prompt_id, { state: "library" });
    if (held && held.prompt_id !== activity.prompt_id) renewCopy(service, activity, held, personId);
    const promptId = held?.prompt_id ?? copyToLibrary(service, activity, personId, { is_saved: 1 });
    return activityRow(service, promptId)!;
  });
}

/**
 * That of a lesson holds what the lesson does, in its order. What has left the lesson stands on its own from then on, unless
 * its owner has put their lesson together themselves.
 */
function renewCopy(service: Service, source: ActivityRow, copy: ActivityRow, personId: string): void {
  const { db } = service;
  const { prompt_id: container_id } = copy;
  takeCorrections(service, source, copy);
  const left = new Map(
    containedActivities(service, container_id).map((activity) => [activity.source_id, activity]),
  );
  for (const [position, activity] of containedActivities(service, source.prompt_id).entries()) {
    const own = left.get(activity.prompt_id);
    if (own) {
      takeCorrections(service, activity, own);
      db.change("activity", { prompt_id: own.prompt_id, position });
    } else copyActivity(service, activity, personId, { container_id, position, is_saved: 1 });
    left.delete(activity.prompt_id);
  }
  if (isChangedCopy(copy)) return;
  for (const { prompt_id } of left.values()) {
    db.change("activity", { prompt_id, container_id: null, lesson_type: null });
  }
}

/** What its owner has changed stays theirs. */
function takeCorrections(service: Service, source: ActivityRow, copy: ActivityRow): void {
  if (isChangedCopy(copy) || copy.source_version === stateOf(source)) return;
  const { db } = service;
  const { prompt_id, author_id, class_id, example_item_id, template_item_id } = copy;
  // Not a change of its owner's, so it counts as none.
  db.change("activity", { ...copyContent(service, source, { author_id, class_id }), prompt_id });
  for (const item_id of [example_item_id, template_item_id]) if (item_id) db.remove("item", { item_id });
  db.remove("activity_file", { held_by: prompt_id });
  if (source.audio) db.put("activity_file", { held_by: prompt_id, name: source.audio });
}
