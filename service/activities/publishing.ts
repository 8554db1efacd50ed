/*
 * Decides where an activity can be found: in the libraries of schools, in the community's, or
 * among the editors' own lessons. A handler first gets the activity together with its viewer,
 * which is also the check of rights, then writes inside one transaction and answers with the row
 * as it stands afterwards. Staff have a second pair of handlers that read and change editorial
 * settings. Changing these can also rebuild a lesson from other activities, and that has to happen
 * before audiences are set, because a lesson's parts follow the lesson.
 */
import type { Activity, EditorialSettings } from "../../src/core/records/activity";
import { ActivityLibraryAudience } from "../../src/core/records/enums";
import { activityRow, libraryScopes, schoolsOf, type ActivityRow } from "../access/activities";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import { idsIn } from "../http/json_values";
import { allow, type PersonSession } from "../rights";
import { list } from "../http/record_list";
import { isStaff } from "../people/rights";
import type { Service } from "../service";
import {
  audiencesOf,
  changeActivity,
  isShared,
  permittedActivity,
  returnToAuthor,
  visibleActivity,
  type SeenActivity,
} from "./activities";
import { containedActivities, copyActivity } from "./copies";
import { readKeywords, wantedIds } from "./editing";
import { presentActivities, presentActivity } from "./presenters";
import { SUBJECTS } from "./subjects";
import { offerAgain, offerToCommunity, setAudiences } from "./submissions";

const { COMMUNITY_SUBMISSION_QUEUE, COMMUNITY_PROD_V2 } = ActivityLibraryAudience;

/** Where Kivora's own editors may put an activity. */
const EDITORIAL: ActivityLibraryAudience[] = [
  ...[ActivityLibraryAudience.KIVORA_CONTENT, ActivityLibraryAudience.KIVORA_CONTENT_STAGING],
  ...[ActivityLibraryAudience.KIVORA_CONTENT_OBSOLETE, COMMUNITY_PROD_V2, COMMUNITY_SUBMISSION_QUEUE],
];

type Reply = { prompt: Activity };

/** After a change. Whoever may only look at it, as family of a class does, learns nothing else by that. */
function presented({ service }: ApiRequest<PersonSession>, { activity, viewer }: SeenActivity): Reply {
  // The row is read again because the one in hand dates from before the change. The viewer is
  // still the one worked out at the start, and the row must still exist.
  return { prompt: presentActivity(service, activityRow(service, activity.prompt_id)!, viewer) };
}

/** Publishes an activity in the libraries of schools and districts, or changes in which it stands. */
export function publishToSchools(request: ApiRequest<PersonSession>): Reply {
  const { service, db, parameters, session } = request;
  const seen = permittedActivity(request, "can_share_to_org_library");
  const { activity } = seen;
  const { prompt_id } = activity;
  const own = libraryScopes(db, session.personId);
  const held = schoolsOf(db, prompt_id);
  // Schools and districts are handled alike from here on, as one list of scope ids.
  const wanted = ["orgs_shared_with", "districts_shared_with"].flatMap((name) =>
    idsIn(parameters.typed(name)),
  );
  // Where it stands already it may stay, though the author has left the school.
  const scopes = wanted.filter((id) => own.includes(id) || held.includes(id));
  // Ids that are neither the author's own nor held already have been dropped silently. With s1 as
  // the only own scope and none held, a wish for s1 and s9 publishes to s1, and a wish for s9
  // alone is refused.
  if (!scopes.length) throw refused("Please choose a school.");
  const changes = readKeywords(parameters, "subjects");
  // Sending the same keywords again is no change, so it doesn't lead to offerAgain. The cast only
  // satisfies the type checker; the comparison works for whichever columns are in the changes.
  const isOther = Object.entries(changes).some(([column, value]) => activity[column as "subjects"] !== value);
  db.transaction(() => {
    db.link("activity_school", { prompt_id }, "scope_id", scopes);
    changeActivity(db, prompt_id, changes);
    if (isOther) offerAgain(service, activity);
  });
  return presented(request, seen);
}

/** Administrators may name the copy that they have saved from there. */
export function withdrawFromSchools(request: ApiRequest<PersonSession>): Reply {
  const { db } = request;
  const seen = visibleActivity(request);
  const { is_saved, source_id, ...activity } = seen.activity;
  // For a saved copy c2 of a1 this is a1, since a1 is what stands in the library. A copy that
  // isn't marked as saved stands for itself, even if it has a source.
  const prompt_id = (is_saved && source_id) || activity.prompt_id;
  if (schoolsOf(db, prompt_id).length) permittedActivity(request, "can_remove_from_org_library");
  db.transaction(() => {
    db.remove("activity_school", { prompt_id });
    returnToAuthor(db, prompt_id);
  });
  // The answer shows the activity that the request named, so for a saved copy the copy, though the
  // change was made to its source.
  return presented(request, seen);
}

/** The community's editors look at an activity before others find it. */
export function submitToCommunity(
  request: ApiRequest<PersonSession>,
): Reply & { success_title: string; success_message: string } {
  const { service, db, parameters } = request;
  const seen = permittedActivity(request, "can_submit_to_community_library");
  const { prompt_id } = seen.activity;
  // Keywords and offer belong to one transaction, so that a failing offer doesn't leave new
  // keywords behind.
  db.transaction(() => {
    changeActivity(db, prompt_id, readKeywords(parameters, "subjects"));
    offerToCommunity(service, prompt_id);
  });
  return {
    ...presented(request, seen),
    success_title: "Thank you for sharing!",
    success_message:
      "Kivora's editors will look at your activity before it appears in the Community Library.",
  };
}

export function withdrawFromCommunity(request: ApiRequest<PersonSession>): Reply {
  const { service, db } = request;
  const seen = visibleActivity(request);
  allow(seen.viewer.relation === "author");
  // Nothing is added and both community audiences are removed, so this works while the activity
  // still waits for the editors as well as after it has appeared.
  db.transaction(() =>
    setAudiences(service, seen.activity.prompt_id, [], [COMMUNITY_SUBMISSION_QUEUE, COMMUNITY_PROD_V2]),
  );
  return presented(request, seen);
}

/* Kivora's editors */

const WRITABLE_AUDIENCES = ["author", "org", COMMUNITY_SUBMISSION_QUEUE];

/** Where somebody may put activities: the page offers its editorial tools to those who may choose Kivora's lessons. */
export function writableAudiences({ db }: Pick<Service, "db">, personId: string): string[] {
  // The submission queue stands in both lists; the set keeps staff from getting it twice.
  return [...new Set([...WRITABLE_AUDIENCES, ...(isStaff(db, personId) ? EDITORIAL : [])])];
}

/**
 * These texts have no columns of their own. They are kept together as one JSON object in the
 * editorial column, under these names.
 */
const EDITORIAL_TEXTS = [
  ...["search_keywords", "editorial_short_description", "editorial_content_overview"],
  ...["editorial_duration_description", "editorial_standards_description", "editorial_languages_string"],
] as const;

export function editorialSettings(request: ApiRequest<PersonSession>): EditorialSettings {
  const { service, db, session } = request;
  allow(isStaff(db, session.personId));
  const { activity, viewer } = visibleActivity(request);
  const { prompt_id, container_id } = activity;
  // The parts, and below them the containing lesson, are presented with the viewer of this
  // activity instead of one worked out for each.
  const contained = containedActivities(service, prompt_id);
  const prompt = presentActivity(service, activity, viewer);
  const { library_audiences } = prompt;
  // The settings come from the stored columns, with JSON unpacked, so that the form gets what it
  // will send back. The editorial texts are spread in last and become fields beside the others.
  return {
    prompt,
    current_settings: {
      grade_levels: JSON.parse(activity.grade_levels) as string[],
      subject_keywords: JSON.parse(activity.subjects) as string[],
      teacher_notes: activity.teacher_notes,
      audiences: audiencesOf(db, prompt_id) as ActivityLibraryAudience[],
      lesson_type: activity.lesson_type as Activity["lesson_type"],
      contained_prompt_ids: contained.map((one) => one.prompt_id),
      ...(JSON.parse(activity.editorial) as object),
    },
    available_audiences: list(EDITORIAL),
    all_subjects: list(SUBJECTS),
    // They are where the lesson is.
    contained_prompts: list(
      presentActivities(service, contained, () => viewer).map((one) => ({ ...one, library_audiences })),
    ),
    container_prompt: container_id
      ? presentActivity(service, activityRow(service, container_id)!, viewer)
      : undefined,
  };
}

/**
 * The empty string is the editor's choice of no type and is stored as null.
 */
const LESSON_TYPES = ["", "lesson_container", "lesson_activity", "lesson_instruction"];

export function changeEditorialSettings(request: ApiRequest<PersonSession>): Reply {
  const { service, db, parameters, session } = request;
  allow(isStaff(db, session.personId));
  const seen = visibleActivity(request);
  const { activity } = seen;
  const { prompt_id } = activity;
  // An activity that belongs to a class has no editorial settings to change.
  allow(!activity.class_id);
  const editorial = JSON.parse(activity.editorial) as Record<string, string>;
  // A text that wasn't sent keeps its stored value, and one never stored becomes empty. A text
  // sent as empty does replace the old one, because ?? passes over null and undefined only.
  // Starting from the stored object also preserves keys that aren't in this list.
  for (const field of EDITORIAL_TEXTS)
    editorial[field] = (parameters.changed(field) ?? editorial[field] ?? "").slice(0, 5000);
  const [notes, lessonType] = [parameters.changed("teacher_notes"), parameters.changed("lesson_type")];
  // Names outside the editorial audiences are dropped without an error.
  const audiencesIn = (name: string) =>
    idsIn(parameters.typed(name)).filter((audience) =>
      EDITORIAL.includes(audience as ActivityLibraryAudience),
    );
  db.transaction(() => {
    // Spreading false or undefined adds nothing, so a column whose condition fails stays out of
    // the change. A lesson type of "" is written as null, “lesson_activity” as it is, and an
    // unknown word leaves the stored type alone.
    changeActivity(db, prompt_id, {
      ...readKeywords(parameters, "subject_keywords", activity),
      editorial: JSON.stringify(editorial),
      ...(notes !== undefined && { teacher_notes: notes.slice(0, 20_000), has_markdown_notes: 1 }),
      ...(lessonType !== undefined &&
        LESSON_TYPES.includes(lessonType) && { lesson_type: lessonType || null }),
    });
    // This has to come before the next line, which reads the parts back: new parts then get the
    // audiences too, and parts just taken out don't.
    if (parameters.changed("contained_prompt_ids") !== undefined) putIntoLesson(request, activity);
    const lesson = [prompt_id, ...containedActivities(service, prompt_id).map((one) => one.prompt_id)];
    // A lesson and its activities are published together.
    const [added, removed] = [audiencesIn("add_audiences"), audiencesIn("remove_audiences")];
    if (added.length || removed.length) for (const id of lesson) setAudiences(service, id, added, removed);
  });
  return presented(request, seen);
}

/**
 * Makes the lesson consist of exactly the wanted activities in the wanted order. It relies on the
 * caller's transaction, since a refusal for one activity may come after another has been copied.
 */
function putIntoLesson(request: ApiRequest<PersonSession>, lesson: ActivityRow): void {
  const { service, db, parameters } = request;
  const { prompt_id: lessonId } = lesson;
  const stored = containedActivities(service, lessonId).map(({ prompt_id }) => prompt_id);
  const wanted = wantedIds(parameters, "contained_prompt_ids", stored);
  // An id may change here, when a copy takes the place of the activity that was asked for. What
  // follows must therefore use these ids and not the wanted ones.
  const parts = wanted.map((id) => partOfLesson(request, lesson, id));
  // They were published with the lesson alone.
  for (const id of stored) if (!parts.includes(id)) setAudiences(service, id, [], audiencesOf(db, id));
  const ids = JSON.stringify(parts);
  // Dropped parts become activities on their own again. An empty list makes NOT IN true for every
  // part, so the lesson is emptied, and the next statement then matches nothing.
  db.run(
    `UPDATE activity SET container_id = NULL, lesson_type = NULL
     WHERE container_id = @lessonId AND prompt_id NOT IN (SELECT value FROM json_each(@ids))`,
    { lessonId, ids },
  );
  // The key of json_each is the index in the array, so the parts b, a get the positions 0 and 1. A
  // part that already has a lesson type keeps it.
  db.run(
    `UPDATE activity SET container_id = @lessonId, lesson_type = coalesce(lesson_type, 'lesson_activity'),
       position = (SELECT key FROM json_each(@ids) WHERE value = prompt_id)
     WHERE prompt_id IN (SELECT value FROM json_each(@ids))`,
    { lessonId, ids },
  );
}

/** The editor's own activity moves into the lesson. Of one that others find elsewhere, or a colleague's, it gets a copy. */
function partOfLesson(request: ApiRequest<PersonSession>, lesson: ActivityRow, promptId: string): string {
  const { service, db, session } = request;
  const { prompt_id: container_id } = lesson;
  // What is in the lesson already stays as it is, before any question of who wrote it or who may
  // see it.
  if (activityRow(service, promptId)?.container_id === container_id) return promptId;
  const { activity } = visibleActivity(request, promptId);
  // Lessons are one level deep: neither another lesson nor this one itself can become a part.
  if (activity.lesson_type === "lesson_container" || promptId === container_id) {
    throw refused("A lesson can't be part of another", `“${activity.name}” is a whole lesson.`);
  }
  const isOwn = !activity.class_id && activity.author_id === session.personId;
  const isFree = isOwn && !activity.container_id && !isShared(db, promptId);
  // Only the id is returned; putIntoLesson does the moving. An activity of a class, in another
  // lesson or shared elsewhere doesn't get this far, as moving it would take it from its place.
  if (isFree) return promptId;
  // A copy made earlier is used again. If a9 in this lesson has the source a1, asking for a1 gives
  // a9 and not a second copy.
  const copy = db.get<{ prompt_id: string }>(
    "SELECT prompt_id FROM activity WHERE container_id = @container_id AND source_id = @promptId",
    { container_id, promptId },
  );
  return copy?.prompt_id ?? copyActivity(service, activity, session.personId, { container_id });
}
