import type { ActivityPermissions } from "../../src/core/records/activity";
import { meaningOf, statesWhere, type StateMeaning } from "../../src/core/records/activity_states";
import { ClassSignInMode } from "../../src/core/records/enums";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { gone, overtaken } from "../http/errors";
import { allow, type Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";
import { classRow } from "../people/rows";
import { administersDistrict, administersSchool, isStaff, isStudentOf, managesClass } from "../people/rights";
import type { Service } from "../service";

/**
 * Who may see activities, and what they may do with them.
 *
 * |          | is                                                | sees                            | changes |
 * |----------|---------------------------------------------------|---------------------------------|---------|
 * | manager  | teaches the class or administers its school       | all of the class                | all     |
 * | student  | in the class                                      | published ones assigned to them | nothing |
 * | device   | shared by a class, so nobody there is known       | all published ones of the class | nothing |
 * | family   | of a student of the class                         | what their child sees           | nothing |
 * | author   | wrote or saved one in their own library           | it                              | it      |
 * | reader   | finds it in a library, or has its link            | it                              | nothing |
 */
type ActivityRelation = "manager" | "student" | "device" | "family" | "author" | "reader";

export interface ActivityViewer {
  relation: ActivityRelation;
  personId?: string;
}

export type ActivityRow = Tables["activity"];

/** That its state is one of which something is so. */
export const isInState = (isSo: (meaning: StateMeaning) => boolean): string =>
  `activity.state IN ('${statesWhere(isSo).join("', '")}')`;

/** Students see nothing before its time. */
export const IS_SHOWN = isInState(({ isShown }) => isShown);

/** To the person @viewerId. */
export const IS_ASSIGNED = `(activity.is_for_everyone = 1 OR EXISTS (
  SELECT 1 FROM activity_assignee WHERE activity_assignee.prompt_id = activity.prompt_id AND person_id = @viewerId))`;

/** Some districts show what was assigned in their learning platform there alone. */
export const IS_IN_FEEDS =
  "activity.prompt_id NOT IN (SELECT prompt_id FROM lms_assignment WHERE is_hidden = 1)";

export function activityRow({ db }: Pick<Service, "db">, promptId: string): ActivityRow | undefined {
  return db.get<ActivityRow>("SELECT * FROM activity WHERE prompt_id = @promptId", { promptId });
}

/** Before that was noted, the notes of lessons and of all that Kivora's editors described were theirs. */
export function hasMarkdownNotes({ has_markdown_notes, lesson_type, editorial }: ActivityRow): boolean {
  return Boolean(has_markdown_notes ?? (lesson_type !== null || editorial !== "{}"));
}

/** It is the example or the template of one. */
export function isPartOfActivity(db: Database, itemId: string): boolean {
  return db.has("SELECT 1 FROM activity WHERE example_item_id = @itemId OR template_item_id = @itemId", {
    itemId,
  });
}

/** What somebody is to the activities of a class; nothing for strangers. */
export function viewerInClass(
  db: Database,
  session: Session | null,
  classId: string,
): ActivityViewer | undefined {
  const row = classRow(db, classId);
  if (!session || !row) return undefined;
  const { personId } = session;
  if (session.kind === "class") {
    if (session.classId !== classId) return undefined;
    const { student_sign_in_mode_v2 } = classSettings(row.settings);
    const isShared = student_sign_in_mode_v2 === ClassSignInMode.CLASS_CODE_SHARED_DEVICE;
    return personId && !isShared ? { relation: "student", personId } : { relation: "device", personId };
  }
  if (managesClass(db, personId, classId)) return { relation: "manager", personId };
  if (isStudentOf(db, personId, classId)) return { relation: "student", personId };
  return undefined;
}

/** As whom somebody sees an activity; nothing if they don't. A link counts for those who have no right of their own. */
export function viewerOfActivity(
  db: Database,
  session: Session | null,
  activity: ActivityRow,
  shareToken?: string,
): ActivityViewer | undefined {
  // Adults learn in classes, too. On the device of one nobody can prove to be who they are elsewhere.
  const personId = session?.kind === "person" ? session.personId : undefined;
  if (activity.class_id) {
    const viewer = viewerInClass(db, session, activity.class_id);
    const { isShown } = meaningOf(activity.state);
    if (viewer?.relation === "manager") return viewer;
    if (viewer?.relation === "device" && isShown) return viewer;
    if (viewer?.relation === "student" && isShown && isAssigned(db, activity, viewer.personId)) return viewer;
    if (isShown && isFamilyOfAssignee(db, activity, personId)) return { relation: "family", personId };
  } else if (personId && activity.author_id === personId) {
    return { relation: "author", personId };
  } else if (isInOpenLibrary(db, personId, activity)) {
    return { relation: "reader", personId };
  }
  return shareToken && shareToken === activity.share_token ? { relation: "reader", personId } : undefined;
}

function isAssigned(
  db: Database,
  { prompt_id, class_id, is_for_everyone }: ActivityRow,
  personId: string | undefined,
): boolean {
  if (!class_id || !isStudentOf(db, personId, class_id)) return false;
  return (
    Boolean(is_for_everyone) ||
    db.has("SELECT 1 FROM activity_assignee WHERE prompt_id = @prompt_id AND person_id = @personId", {
      prompt_id,
      personId,
    })
  );
}

/** A child whom the school has archived had those of their time in the class. */
function isFamilyOfAssignee(db: Database, { prompt_id }: ActivityRow, personId: string | undefined): boolean {
  return db.has(
    `SELECT 1 FROM activity JOIN class USING (class_id) JOIN family_class USING (class_id)
     WHERE activity.prompt_id = @prompt_id AND parent_id = @personId AND ${IS_OPEN_TO_FAMILIES}
       AND activity.create_date < ifnull(leave_date, 9e99)
       AND (is_for_everyone = 1 OR EXISTS (
         SELECT 1 FROM activity_assignee WHERE activity_assignee.prompt_id = activity.prompt_id
           AND activity_assignee.person_id = child_id))`,
    { prompt_id, personId },
  );
}

/** The activities of a lesson are where the lesson is. */
function isInOpenLibrary(db: Database, personId: string | undefined, activity: ActivityRow): boolean {
  const promptId = activity.container_id ?? activity.prompt_id;
  const audiences = db.column("SELECT audience FROM activity_audience WHERE prompt_id = @promptId", {
    promptId,
  });
  if (audiences.some((audience) => OPEN_AUDIENCES.includes(audience))) return true;
  if (!personId) return false;
  // Also what they have rejected, to look at it again.
  const isOffered = audiences.length > 0 || activity.submission_status !== "not_submitted";
  if (isOffered && isStaff(db, personId)) return true;
  return db.has(
    `SELECT 1 FROM activity_school WHERE prompt_id = @promptId
       AND scope_id IN (SELECT value FROM json_each(@scopes))`,
    { promptId, scopes: JSON.stringify(libraryScopes(db, personId)) },
  );
}

/** Anybody may read what stands there. */
const OPEN_AUDIENCES = ["community_prod_v2", "kivora_content"];

/** The schools and districts in whose libraries it stands. */
export function schoolsOf(db: Database, promptId: string): string[] {
  return db.column("SELECT scope_id FROM activity_school WHERE prompt_id = @promptId", {
    promptId,
  });
}

/** The schools whose libraries somebody may open, and the districts of these. */
export function libraryScopes(db: Database, personId: string): string[] {
  const { schools, districts } = schoolLibraries(db, personId);
  return [...schools.map(({ org_id }) => org_id), ...districts.map(({ district_id }) => district_id)];
}

/** Of those to which somebody belongs. Whom a colleague has invited to teach a class there finds nothing else of the school. */
export function schoolLibraries(db: Database, personId: string) {
  const schools = db.all<{ org_id: string; name: string; district_id: string | null }>(
    `SELECT org_id, name, district_id FROM org WHERE org_id IN (
       SELECT scope_id FROM person_role WHERE person_id = @personId AND role IN ('teacher', 'org_admin'))
     OR district_id IN (SELECT scope_id FROM person_role WHERE person_id = @personId AND role = 'district_admin')
     ORDER BY name`,
    { personId },
  );
  const districts = db.all<{ district_id: string; name: string }>(
    "SELECT district_id, name FROM district WHERE district_id IN (SELECT value FROM json_each(@ids)) ORDER BY name",
    { ids: JSON.stringify(schools.map(({ district_id }) => district_id)) },
  );
  return { schools, districts };
}

/** Writes for the library, as somebody who teaches or leads a school. */
export function isEducator(db: Database, personId: string): boolean {
  return db.has(
    `SELECT 1 FROM person_role WHERE person_id = @personId AND role IN ('teacher', 'org_admin', 'district_admin')
     UNION ALL SELECT 1 FROM class_teacher WHERE person_id = @personId`,
    { personId },
  );
}

/** What a viewer may do with an activity that they see. `schools` are those in whose libraries it stands. */
export function activityPermissions(
  db: Database,
  { relation, personId }: ActivityViewer,
  activity: ActivityRow,
  schools: string[],
): ActivityPermissions {
  if (relation === "manager") {
    const isPublished = activity.state === "published";
    return {
      can_edit: true,
      can_delete: true,
      can_print: true,
      can_get_share_link: true,
      can_archive: isPublished,
      can_unarchive: activity.state === "archived",
      can_pin: isPublished && !activity.is_pinned,
      can_unpin: Boolean(activity.is_pinned),
    };
  }
  const leadsOne = (scopes: string[]) =>
    personId !== undefined &&
    scopes.some((id) => administersSchool(db, personId, id) || administersDistrict(db, personId, id));
  if (relation === "author") {
    const isSaved = Boolean(activity.is_saved);
    return {
      can_edit: true,
      can_copy_edit: true,
      can_print: true,
      can_get_share_link: true,
      can_add_to_collection: !activity.container_id,
      // Somebody else's stays where it was found, and one's own would be gone.
      can_delete: !isSaved,
      can_remove_from_personal_library: isSaved,
      can_share_to_org_library: !isSaved && libraryScopes(db, personId!).length > 0,
      // Who looks after a school's library finds their own copy in place of what they have saved there.
      can_remove_from_org_library:
        schools.length > 0 || (isSaved && leadsOne(schoolsOf(db, activity.source_id ?? ""))),
      // Also once it is there: the same dialog takes it back.
      can_submit_to_community_library: !isSaved,
    };
  }
  if (relation === "reader" && personId && isEducator(db, personId)) {
    return {
      can_copy_edit: true,
      can_print: true,
      can_get_share_link: true,
      can_remove_from_org_library: leadsOne(schools),
    };
  }
  return {};
}

/**
 * Whether somebody sees the post as the example or template of an activity, and whether they may change it. Such posts
 * stand in no journal.
 */
export function roleInActivityPost(
  db: Database,
  session: Session | null,
  item: { item_id: string; class_id: string | null },
): "editor" | "reader" | undefined {
  if (item.class_id && session?.kind === "person" && managesClass(db, session.personId, item.class_id)) {
    return "editor";
  }
  const activities = db.all<ActivityRow>(
    "SELECT * FROM activity WHERE example_item_id = @itemId OR template_item_id = @itemId",
    { itemId: item.item_id },
  );
  return activities.some((activity) => viewerOfActivity(db, session, activity)) ? "reader" : undefined;
}

/** An activity that a student could answer until their teacher took it back: its class, and what became of it. */
export function closedActivity(
  { db }: Pick<Service, "db">,
  session: Session,
  promptId: string,
): { class_id: string; outcome: string } | undefined {
  const activity = activityRow({ db }, promptId);
  if (!activity) {
    const deleted = db.get<{ class_id: string }>(
      "SELECT class_id FROM deleted_activity WHERE prompt_id = @promptId",
      { promptId },
    );
    return deleted && { ...deleted, outcome: "This activity no longer exists" };
  }
  const { class_id, state } = activity;
  if (!class_id) return undefined;
  if (state === "archived") return { class_id, outcome: "This activity is archived" };
  // It is for others now, or for a later day.
  const isOpen = meaningOf(state).isOpen && viewerOfActivity(db, session, activity);
  return isOpen ? undefined : { class_id, outcome: "This activity isn't open to you any more" };
}

/**
 * The activity that a new post answers, if it may: students answer what is assigned to them while it is open, and
 * teachers for them at any time. A draft can still be finished when the activity has ended.
 */
export function answeredActivity(
  service: Pick<Service, "db" | "now">,
  session: Session,
  promptId: string,
): ActivityRow {
  const activity = activityRow(service, promptId);
  if (!activity?.class_id) throw gone("This activity no longer exists.", "Your teacher has removed it.");
  const viewer = viewerOfActivity(service.db, session, activity);
  if (viewer?.relation === "manager") return activity;
  if (!meaningOf(activity.state).isOpen) {
    throw overtaken("This activity is archived", "It takes no new responses.");
  }
  allow(viewer?.relation === "student" || viewer?.relation === "device");
  // On a shared device everybody sees all of them, and picks a name first.
  if (viewer.personId && !isAssigned(service.db, activity, viewer.personId)) {
    throw overtaken("This activity is for other students.", "Please pick another name.");
  }
  return activity;
}
