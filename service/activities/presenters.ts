/*
 * Turns database rows of activities into the records that readers get, leaving out what a reader
 * may not see. `presentActivities` first gathers what the whole batch needs from other tables,
 * then works out viewer and permissions row by row and builds each record from them. The record
 * takes one of two forms: activities in a class show students, dates and answers, the others show
 * audiences, schools, collections and a public author. `relatedTo` has to run first, since both
 * forms draw on its lookups.
 */
import type {
  Activity,
  ActivityCollection,
  EditorialTexts,
  PublicProfile,
} from "../../src/core/records/activity";
import type { WrittenField } from "../../src/core/records/activity_fields";
import type {
  ActivityLibraryAudience,
  ActivityLibrarySubmissionStatus,
  ActivityState,
} from "../../src/core/records/enums";
import { APPROVAL_STATUS, ActivityResponseStatus } from "../../src/core/records/enums";
import type { ItemRecord } from "../../src/core/records/item";
import {
  activityPermissions,
  hasMarkdownNotes,
  type ActivityRow,
  type ActivityViewer,
} from "../access/activities";
import type { Viewer } from "../access/posts";
import { featureFlags } from "../core/feature_flags";
import { grouped } from "../database/grouped";
import type { Tables } from "../database/tables";
import { fileUrl } from "../files/stored_files";
import { itemRows } from "../journal/items";
import { presentItems } from "../journal/presenters";
import { classSettings } from "../people/class_settings";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import type { PersonRow } from "../people/rows";
import type { Service } from "../service";
import { answersTo, answerStatus, type AnswerRow } from "./answers";
import { presentProfile } from "./profiles";
import { subjectOf } from "./subjects";

/** The posts of activities are for all who see the activity, and say nothing about any student. */
export const READER: Viewer = { relation: "reader", isKnown: false, settings: classSettings("{}") };

type Collection = Pick<ActivityCollection, "prompt_collection_id" | "name">;

/**
 * What `relatedTo` has gathered for one batch of rows. The lookups know only these rows: an author
 * or post that wasn't found gives undefined, and missing answers give an empty list.
 */
interface Related {
  authorOf(row: ActivityRow): Activity["author"];
  postOf(itemId: string | null): ItemRecord | undefined;
  rowsOf<Row extends { prompt_id: string }>(sql: string): (promptId: string) => Row[];
  studentsOf(row: ActivityRow): string[];
  classOf(row: ActivityRow): Activity["class"];
  isClassArchived(row: ActivityRow): boolean;
  answersTo(promptId: string): AnswerRow[];
}

/** Activities as their viewers may see them. All that they have in other tables is asked for once. */
export function presentActivities(
  service: Service,
  rows: ActivityRow[],
  viewerOf: (row: ActivityRow) => ActivityViewer,
  /** All pages of their posts, not only the picture that stands in a list. */
  isWhole = false,
): Activity[] {
  // Without rows there is nothing to ask the other tables for.
  if (!rows.length) return [];
  const { db } = service;
  const related = relatedTo(service, rows, isWhole);
  // A scope is either a school or a district, so both tables are joined loosely and whichever
  // matches gives the name. The flag later sorts the scopes into the lists for schools and for
  // districts. `chosen` stands for the activities of this batch.
  const schoolsOf = related.rowsOf<{
    prompt_id: string;
    scope_id: string;
    name: string;
    is_district: number;
  }>(
    `SELECT prompt_id, scope_id, coalesce(org.name, district.name) AS name, district.district_id IS NOT NULL AS is_district
     FROM chosen JOIN activity_school USING (prompt_id)
     LEFT JOIN org ON org_id = scope_id LEFT JOIN district ON district.district_id = scope_id`,
  );
  const audiencesOf = related.rowsOf<{ prompt_id: string; audience: ActivityLibraryAudience }>(
    "SELECT prompt_id, audience FROM chosen JOIN activity_audience USING (prompt_id)",
  );
  // The order by position keeps the activities of a lesson in their sequence.
  const containedIn = related.rowsOf<{
    prompt_id: string;
    contained_id: string;
    contained_source: string | null;
  }>(
    `SELECT chosen.prompt_id, activity.prompt_id AS contained_id, activity.source_id AS contained_source FROM chosen
     JOIN activity ON container_id = chosen.prompt_id ORDER BY position`,
  );
  // An empty name counts as none, so that the skill's code takes its place.
  const skillsOf = related.rowsOf<{ prompt_id: string; id: string; name: string; person_id: string | null }>(
    `SELECT prompt_id, skill_id AS id, coalesce(nullif(name, ''), code) AS name, person_id
     FROM chosen JOIN activity_skill USING (prompt_id) JOIN skill USING (skill_id)`,
  );
  // This brings the collections of all people who hold the activity. The reader's own are picked
  // out below by `person_id`, since the viewer is known only row by row.
  const collectionsOf = related.rowsOf<Collection & { prompt_id: string; person_id: string }>(
    `SELECT prompt_id, person_id, prompt_collection_id, name FROM chosen
     JOIN collected_activity USING (prompt_id) JOIN activity_collection USING (prompt_collection_id)`,
  );
  // An activity without copies has no row here, which is why the count falls back to 0 below.
  const copiesOf = related.rowsOf<{ prompt_id: string; count: number }>(
    `SELECT chosen.prompt_id, count(*) AS count FROM chosen
     JOIN activity ON source_id = chosen.prompt_id GROUP BY chosen.prompt_id`,
  );
  const foldersOf = related.rowsOf<{ prompt_id: string; tag_id: string; tag_name: string }>(
    `SELECT prompt_id, tag_id, tag_name FROM chosen JOIN activity_tag USING (prompt_id)
     JOIN class_tag USING (tag_id) ORDER BY folded(tag_name)`,
  );

  // Only whether a row exists matters, not what it holds.
  const fromLms = related.rowsOf<{ prompt_id: string }>(
    "SELECT prompt_id FROM chosen JOIN lms_assignment USING (prompt_id)",
  );

  return rows.map((row): Activity => {
    const viewer = viewerOf(row);
    const schools = schoolsOf(row.prompt_id);
    const example = related.postOf(row.example_item_id);
    const template = related.postOf(row.template_item_id);
    // Has to come before the record is built: the teacher's notes, the skills and the banner for
    // contributing all depend on these permissions.
    const permissions = activityPermissions(
      db,
      viewer,
      row,
      schools.map(({ scope_id }) => scope_id),
    );
    // Students and visitors read libraries, too.
    const isTeachers = permissions.can_edit || permissions.can_copy_edit;
    // The record type asks for every written field, so a new one can't be forgotten here without
    // the type check failing. Notes for teachers reach only those who may edit the activity or a
    // copy of it.
    const written: Record<WrittenField, string | undefined> = {
      name: row.name,
      text: row.text,
      teacher_notes: isTeachers ? row.teacher_notes : undefined,
      example_item_id: row.example_item_id ?? undefined,
      template_item_id: row.template_item_id ?? undefined,
    };
    // Later spreads win over earlier fields, so what `presentInClass` returns can replace `state`.
    // A row with a class takes the class form unless the viewer's relation is "reader"; such a
    // reader gets the library form even for a class's copy. The state "shared" goes out as
    // "library", but without "author" among the audiences. An example post is preferred to a
    // template as preview. The banner needs the permission, a status of not submitted or rejected,
    // a post to show, and the feature flag.
    return {
      ...written,
      prompt_id: row.prompt_id,
      class_id: row.class_id ?? undefined,
      has_markdown_notes: hasMarkdownNotes(row),
      audio_instructions_url: row.audio ? fileUrl(service, row.audio) : undefined,
      audio_instructions_duration: row.audio_duration ?? undefined,
      example_item: example,
      template_item: template,
      preview_item: example ?? template,
      state: (row.state === "shared" ? "library" : row.state) as ActivityState,
      author_id: row.author_id ?? undefined,
      is_from_lms_session: fromLms(row.prompt_id).length > 0,
      lesson_type: (row.lesson_type as Activity["lesson_type"] | null) ?? undefined,
      permissions,
      grade_levels: JSON.parse(row.grade_levels) as string[],
      display_keywords: list(JSON.parse(row.subjects) as string[]),
      subjects: list((JSON.parse(row.subjects) as string[]).map(subjectOf)),
      ...(isTeachers && {
        skills: list(
          skillsOf(row.prompt_id).map(({ id, name, person_id }) => ({
            id,
            name,
            is_of_colleague: (person_id && person_id !== viewer.personId) || undefined,
          })),
        ),
      }),
      // Whoever only has the link of a class's copy learns nothing about the class.
      ...(row.class_id && viewer.relation !== "reader"
        ? presentInClass(row, viewer, related, foldersOf(row.prompt_id))
        : {
            library_audiences: list<ActivityLibraryAudience>([
              ...(row.state === "shared" ? [] : (["author"] as const)),
              ...(schools.length ? (["org"] as const) : []),
              ...audiencesOf(row.prompt_id).map(({ audience }) => audience),
            ]),
            contained_prompt_ids: containedIn(row.prompt_id).map(({ contained_id }) => contained_id),
            // For all others they may be a colleague's own.
            ...(viewer.relation === "author" && {
              contained_source_ids: containedIn(row.prompt_id).map(
                ({ contained_source }) => contained_source,
              ),
            }),
            container_prompt_id: row.container_id ?? undefined,
            orgs_shared_with: schools.filter((one) => !one.is_district).map(({ scope_id }) => scope_id),
            districts_shared_with: schools.filter((one) => one.is_district).map(({ scope_id }) => scope_id),
            shared_org_names: schools.filter((one) => !one.is_district).map(({ name }) => name),
            shared_district_names: schools.filter((one) => one.is_district).map(({ name }) => name),
            community_submission_status: row.submission_status as ActivityLibrarySubmissionStatus,
            can_show_contribute_banner: Boolean(
              permissions.can_submit_to_community_library &&
              ["not_submitted", "rejected"].includes(row.submission_status) &&
              (example ?? template) &&
              featureFlags(service, viewer.personId)["enable-contribute-banner"],
            ),
            duplicate_prompts_approximate_count: copiesOf(row.prompt_id)[0]?.count ?? 0,
            collections: list(
              collectionsOf(row.prompt_id)
                .filter(({ person_id }) => person_id === viewer.personId)
                .map(({ prompt_collection_id, name }) => ({ prompt_collection_id, name })),
            ),
            ...presentAuthor(service, row),
            ...editorialTexts(row),
          }),
    };
  });
}

/**
 * Asks for whole posts, as a single activity is shown in full. One row gives exactly one record,
 * so the first is there.
 */
export function presentActivity(service: Service, row: ActivityRow, viewer: ActivityViewer): Activity {
  return presentActivities(service, [row], () => viewer, true)[0]!;
}

function editorialTexts({ editorial }: ActivityRow): EditorialTexts {
  // The search keywords serve only to find the activity and are taken out. What remains is spread
  // last into the library form, so a text with the name of an earlier field replaces it.
  const { search_keywords: _, ...texts } = JSON.parse(editorial) as Record<string, string>;
  return texts;
}

/** As they appear in the libraries, where some go by another name than with those who know them. */
function presentAuthor(service: Service, { author_id, received_from_id }: ActivityRow): Partial<Activity> {
  // A sender goes before the author in the public fields: if A wrote it and it was received from
  // B, `author` is A, while the public name, photo and page are B's. With neither, no public name
  // is set, and the card decides what to show instead.
  const [author, sender] = [author_id, received_from_id].map((id) => id && presentProfile(service, id));
  const writer = sender || author;
  if (!writer) return {};
  return {
    author: author ? { person_id: author_id!, ...nameAndPhoto(author) } : undefined,
    received_from_person: sender ? nameAndPhoto(sender) : undefined,
    public_display_name: writer.display_name,
    public_profile_photo_url: writer.profile_photo_url,
    public_profile_page_path: `pages/activity_library/profile/${writer.public_profile_id}`,
  };
}

/**
 * Picks two fields, so that the rest of the profile doesn't slip into the activity.
 */
const nameAndPhoto = ({ display_name, profile_photo_url }: PublicProfile) => ({
  display_name,
  profile_photo_url,
});

function presentInClass(
  row: ActivityRow,
  { relation, personId }: ActivityViewer,
  related: Related,
  folders: { tag_id: string; tag_name: string }[],
): Partial<Activity> {
  // All assigned students and all answers, whoever is looking. The lists have to pass through
  // `seen` before they go out; the manager's counts use them whole.
  const students = related.studentsOf(row);
  const answers = related.answersTo(row.prompt_id);
  // Whoever is known on the device finds only themselves among the students.
  const isOwn = relation === "student";
  // The journal takes no more answers. In the course of a learning platform they find the activity all the same.
  const isOver = isOwn && related.isClassArchived(row);
  // Family members get no ids at all, a student at most their own, and others the full list. For
  // students a, b and c, student b sees only b.
  const seen = (ids: string[]) =>
    relation === "family" ? [] : isOwn ? ids.filter((id) => id === personId) : ids;
  // A draft doesn't make anybody a respondent.
  const done = answers.filter(({ approval_status }) => approval_status !== APPROVAL_STATUS.DRAFT);
  // Counts posts, not students: an item that two students made together has two answers but one
  // `item_id`, and the set counts it once.
  const itemsWith = (status: number) =>
    new Set(
      answers.filter(({ approval_status }) => approval_status === status).map(({ item_id }) => item_id),
    );
  // In an archived class the student's copy gets the state "archived", which replaces the one set
  // in `presentActivities`, and the list of begun drafts is left out. A student with several
  // answers appears once among the respondents. The four counts go only to a manager; a student
  // counts as without response when `answerStatus` says so for their own answers, which may be
  // none.
  return {
    ...(isOver && { state: "archived" }),
    author: related.authorOf(row),
    class: related.classOf(row),
    publish_date: row.publish_date,
    scheduled_publish_date: row.state === "scheduled" ? row.publish_date : null,
    due_date: row.due_date,
    is_draft: row.state === "draft",
    is_pinned: Boolean(row.is_pinned),
    pin_date: row.pin_date,
    assigned_to_entire_class: Boolean(row.is_for_everyone),
    assignee_ids: list(seen(students)),
    respondents: list(
      seen([...new Set(done.map(({ person_id }) => person_id))]).map((person_id) => ({ person_id })),
    ),
    tags: list(folders.map(({ tag_id, tag_name }) => ({ tag_id, tag_name }))),
    source_lesson_prompt_id: row.source_lesson_id ?? undefined,
    ...(isOwn &&
      !isOver && {
        draft_response_item_ids: answers
          .filter(({ person_id, is_begun }) => is_begun && person_id === personId)
          .map(({ item_id }) => item_id),
      }),
    ...(relation === "manager" && {
      approved_response_count: itemsWith(APPROVAL_STATUS.APPROVED).size,
      unapproved_response_count: itemsWith(APPROVAL_STATUS.TO_BE_REVIEWED).size,
      draft_response_count: itemsWith(APPROVAL_STATUS.DRAFT).size,
      assignees_without_response_count: students.filter(
        (id) =>
          answerStatus(answers.filter(({ person_id }) => person_id === id)) ===
          ActivityResponseStatus.NO_RESPONSE,
      ).length,
    }),
  };
}

/**
 * Fetches for the whole batch at once and keeps the results by id, so that presenting a row
 * afterwards is mostly looking up. Twenty rows of one class ask for its students once, not twenty
 * times.
 */
function relatedTo(service: Service, rows: ActivityRow[], isWhole: boolean): Related {
  const { db } = service;
  // Leaves out nulls and repeated ids and writes the rest as JSON for `json_each`: "a", null, "a"
  // becomes a list with one "a".
  const ids = (values: (string | null)[]) => JSON.stringify([...new Set(values.filter(Boolean))]);
  const promptIds = rows.map(({ prompt_id }) => prompt_id);
  const classIds = ids(rows.map(({ class_id }) => class_id));

  // The stored photo is swapped for its address here, so the raw value doesn't go out with the
  // author.
  const people = new Map(
    db
      .all<Pick<PersonRow, "person_id" | "display_name" | "first_name" | "last_name" | "photo">>(
        `SELECT person_id, display_name, first_name, last_name, photo FROM person
         WHERE person_id IN (SELECT value FROM json_each(@ids))`,
        { ids: ids(rows.map(({ author_id }) => author_id)) },
      )
      .map(({ photo, ...person }) => [
        person.person_id,
        { ...person, profile_photo_url: photoUrl(service, photo) },
      ]),
  );
  const postRows = itemRows(
    db,
    rows.flatMap((row) => [row.example_item_id, row.template_item_id]),
  );
  // Posts are presented for `READER` whoever asks, so they can be shared by all rows and don't
  // depend on the viewer of one.
  const posts = new Map(
    presentItems(service, postRows, () => READER, { isWhole }).map((item) => [item.item_id, item]),
  );
  // Sorted by name here; the later filters keep that order, so lists of assignees come out sorted
  // too.
  const students = grouped(
    db.all<{ class_id: string; person_id: string }>(
      `SELECT class_id, person_id FROM json_each(@classIds) JOIN class_student ON class_id = value
       JOIN person USING (person_id) ORDER BY folded(display_name)`,
      { classIds },
    ),
    ({ class_id }) => class_id,
  );
  // Brings archived classes as well, since the date of archiving is what `isClassArchived` looks
  // at.
  const classes = new Map(
    db
      .all<Pick<Tables["class"], "class_id" | "class_name" | "archive_date">>(
        `SELECT class_id, class_name, archive_date FROM class
         WHERE class_id IN (SELECT value FROM json_each(@classIds))`,
        { classIds },
      )
      .map((row) => [row.class_id, row]),
  );
  const answers = grouped(answersTo(db, promptIds), ({ prompt_id }) => prompt_id);
  // Ties the queries to the ids of this batch, so callers pass only the SQL and get a lookup by
  // activity.
  const rowsOf: Related["rowsOf"] = (sql) => db.related("prompt_id", promptIds, sql);
  const assigned = rowsOf<{ prompt_id: string; person_id: string }>(
    "SELECT prompt_id, person_id FROM chosen JOIN activity_assignee USING (prompt_id)",
  );
  // No class, or one without students, gives an empty list, so callers needn't check.
  const studentsIn = (classId: string | null) =>
    (students.get(classId ?? "") ?? []).map(({ person_id }) => person_id);

  return {
    authorOf: ({ author_id }) => people.get(author_id ?? ""),
    postOf: (itemId) => posts.get(itemId ?? ""),
    rowsOf,
    answersTo: (promptId) => answers.get(promptId) ?? [],
    isClassArchived: ({ class_id }) => Boolean(classes.get(class_id ?? "")?.archive_date),
    // A class that isn't found gets an empty name and 0 students instead of an error.
    classOf: ({ class_id }) => ({
      name: classes.get(class_id ?? "")?.class_name ?? "",
      num_students: studentsIn(class_id).length,
    }),
    // An assignment counts only while the student is in the class: with a, b and c in the class
    // and c, a and x assigned, the result is a, c. Activities for everyone follow the class as it
    // is now and don't look at single assignments.
    studentsOf(row) {
      const everyone = studentsIn(row.class_id);
      if (row.is_for_everyone) return everyone;
      const chosen = new Set(assigned(row.prompt_id).map(({ person_id }) => person_id));
      return everyone.filter((id) => chosen.has(id));
    },
  };
}
