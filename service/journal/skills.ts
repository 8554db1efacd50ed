/*
 * Keeps the skills with which posts are tagged and rated: offers them page by page, creates, edits
 * and archives them, and stores their scores on a post. A skill belongs to a person or to a
 * school, and that owner decides who may edit it and who is offered it. A skill that is already on
 * a post of the class is the exception: it can still be found and rated there. Handlers check
 * rights first, then read or write rows, and presentSkill turns a stored row into what the page
 * gets.
 */
import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import type { ItemRecord, SkillAssessment } from "../../src/core/records/item";
import { NO_SKILL_TAGGED } from "../../src/core/records/progress";
import type { ClassSettings } from "../../src/core/records/class_settings";
import type { SkillRecord, SkillSection, SkillsInfo } from "../../src/core/records/skill";
import { folded } from "../../src/core/shared/search_text";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { recordsIn } from "../http/json_values";
import { refuseToOverwrite } from "../http/overwriting";
import { newId } from "../ids";
import { allow, type PersonSession } from "../rights";
import { administeredSchool } from "../people/administered_school";
import { classSettings, SKILL_COLORS } from "../people/class_settings";
import { rolesOf } from "../people/roles";
import { classRow, orgRow, type ClassRow } from "../people/rows";
import { administersSchool, managesClass, worksAtSchool } from "../people/rights";
import type { Service } from "../service";
import { itemRow, permittedItem, visibleItem } from "./items";
import { presentItem } from "./presenters";

/** On one post. */
export const MOST_SKILLS = CREATION_LIMITS.max_num_assessments_per_item;

/**
 * createSkill fills exactly one of org_id and person_id, so a null org_id means a personal skill.
 * A null person_id is found on a school's skill, but also on a personal one that has lost its
 * owner.
 */
export type SkillRow = Tables["skill"];

/**
 * The display name joins whichever of code and name isn't empty: "M1" and "Adding" give "M1
 * Adding", and without a code "Adding" stands alone, with no space before it. orgName is taken as
 * given, so the caller has to leave it out for a skill of another school.
 */
export function presentSkill(row: SkillRow, orgName?: string): SkillRecord {
  return {
    id: row.skill_id,
    skill_id: row.skill_id,
    name: row.name,
    code: row.code,
    subject: row.subject,
    category: row.category,
    grade_level: row.grade_level,
    description: row.description,
    display_name: [row.code, row.name].filter(Boolean).join(" "),
    is_archived: Boolean(row.is_archived),
    is_org: row.org_id !== null,
    person_id: row.person_id ?? undefined,
    org_name: orgName,
  };
}

/**
 * Lets skillsInfo fix the school's name once and pass the finished function to sectionsOf, which
 * needn't know about schools' names.
 */
type Present = (skill: SkillRow) => SkillRecord;

/** Stands for the posts that show no skill. */
export const UNTAGGED: SkillRecord = {
  id: NO_SKILL_TAGGED,
  skill_id: NO_SKILL_TAGGED,
  name: "Untagged",
  display_name: "",
  grade_level: "All",
  is_archived: false,
  is_org: false,
};

/** A person's own skills and those of the school. */
function skillsFor(db: Database, personId: string | undefined, orgId: string | null | undefined): SkillRow[] {
  // `org_id = NULL` is never true in SQL, so a null orgId leaves the person's own skills alone, as
  // ownSkills needs. `org_id IS NOT NULL` is 0 for personal skills and 1 for the school's, which
  // puts the personal ones first.
  return db.all<SkillRow>(
    `SELECT * FROM skill WHERE person_id = @personId OR org_id = @orgId
     ORDER BY org_id IS NOT NULL, subject, counted(code), folded(name)`,
    { personId, orgId },
  );
}

/**
 * What a post or an activity of the class has already. Whoever teaches there can rate and take it off, also when it is a
 * colleague's, archived, or of a school that the class has left.
 */
function skillsThere({ db, parameters }: ApiRequest, { class_id }: ClassRow): SkillRow[] {
  // Both halves compare class_id too, so the id of a post or an activity in another class finds
  // nothing. A skill that is on both comes back once, since IN only tests membership.
  return db.all<SkillRow>(
    `SELECT * FROM skill WHERE skill_id IN (
       SELECT skill_id FROM item_skill JOIN item USING (item_id)
         WHERE item_id = @itemId AND class_id = @class_id
       UNION SELECT skill_id FROM activity_skill JOIN activity USING (prompt_id)
         WHERE prompt_id = @promptId AND class_id = @class_id)
     ORDER BY subject, counted(code), folded(name)`,
    {
      class_id,
      itemId: parameters.optionalText("item_id"),
      promptId: parameters.optionalText("prompt_id"),
    },
  );
}

/** One of those with which the posts of a class can be found: also a co-teacher's that is on one of them. */
export function skillOfClass(
  db: Database,
  personId: string,
  { class_id, org_id }: ClassRow,
  skillId: string,
): SkillRecord | undefined {
  // This id means that no skill is tagged, so it gets its fixed record before the table is asked.
  if (skillId === NO_SKILL_TAGGED) return UNTAGGED;
  const row = db.get<SkillRow>(
    `SELECT * FROM skill
     WHERE skill_id = @skillId AND (person_id = @personId OR org_id = @org_id OR ${IS_ON_POST})`,
    { skillId, personId, class_id, org_id },
  );
  return row && presentSkill(row);
}

/** The ids of what a teacher may tag posts of the class with. */
export function usableSkills(
  db: Database,
  personId: string | undefined,
  { org_id }: Pick<ClassRow, "org_id">,
): Set<string> {
  // Archived skills aren't offered for new tagging. updateAssessments adds back those that are on
  // the post already, so they can still be rated there.
  const skills = skillsFor(db, personId, org_id).filter(({ is_archived }) => !is_archived);
  return new Set(skills.map(({ skill_id }) => skill_id));
}

/** `scale` is how many stars there were to give: a colleague may have changed that since, and all must stay all. */
export function rateItem(
  { db, now }: Service,
  { skills_rating_scale: most }: ClassSettings,
  place: { item_id: string; skill_id: string },
  { score, scale }: { score?: unknown; scale?: unknown },
): void {
  // A missing score or text that is no number counts as 0, and a negative one is raised to 0.
  const given = Math.max(Number(score) || 0, 0);
  // Converts from the scale that the page showed to the present one: 3 of 5 stars on a scale of 4
  // is 3 * 4 / 5 = 2.4, so 2, and 5 of 5 becomes 4 of 4. A missing or zero scale counts as the
  // present one, which leaves whole scores as they are.
  const stars = Math.round((given * most) / (Number(scale) || most));
  // A score above zero must not round down to none: 1 of 10 on a scale of 3 is 0.3, rounds to 0
  // and is raised to 1. A zero stays zero, because `given &&` stops there, and the result is
  // capped at the present scale.
  db.put("item_skill", {
    ...place,
    score: Math.min(given && Math.max(stars, 1), most),
    share: null,
    score_date: now(),
  });
}

/**
 * Deletes first, then rates, then counts, all in one transaction. A post that is full can
 * therefore swap one skill for another in a single request, and a refusal at any step undoes the
 * deletions as well.
 */
export function updateAssessments(request: ApiRequest<PersonSession>): { item: ItemRecord } {
  const { service, db, parameters, session } = request;
  const { item, viewer } = permittedItem(request, "can_tag_skill");
  const { item_id } = item;
  const change = parameters.record("update_dict") ?? {};
  const idsOf = (list: unknown): Partial<SkillAssessment>[] => recordsIn(list);
  db.transaction(() => {
    for (const { skill_id } of idsOf(change.deletes)) {
      db.remove("item_skill", { item_id, skill_id: String(skill_id) });
    }
    // Read after the deletions, so a skill that was just taken off no longer counts as present. It
    // can come back in the same request only if the teacher may use it anyway.
    const present = db.column("SELECT skill_id FROM item_skill WHERE item_id = @item_id", {
      item_id,
    });
    // A co-teacher's skill that is on the post already can be rated, too.
    const usable = new Set([...usableSkills(db, session.personId, viewer.classRow!), ...present]);
    for (const { skill_id, ...rating } of idsOf(change.updates)) {
      // One id that is missing or not usable ends the whole request, not just this rating.
      if (!skill_id || !usable.has(skill_id)) throw gone("This skill no longer exists.");
      rateItem(service, viewer.settings, { item_id, skill_id }, rating);
    }
    // Counts the stored rows, so the limit holds for the post as it will be and not for the size
    // of the request. Exactly MOST_SKILLS still passes.
    const count = db.count("SELECT count(*) FROM item_skill WHERE item_id = @item_id", { item_id });
    if (count > MOST_SKILLS) {
      throw refused("Max Skills Reached", `An item may have a maximum of ${MOST_SKILLS} skills.`);
    }
  });
  return { item: presentItem(service, itemRow(db, item_id)!, viewer, {}) };
}

/** What a post or an activity can be tagged with, page by page, and what is on the post already. */
export function skillsInfo(request: ApiRequest<PersonSession>): SkillsInfo {
  const { db, parameters, session } = request;
  const { personId } = session;
  const row = parameters.optionalText("class_id") ? classRow(db, parameters.text("class_id")) : undefined;
  // With a class, its own school counts and an org_id in the request is ignored.
  const orgId = row ? row.org_id : parameters.optionalText("org_id");
  // The right that is needed follows from what is asked for: managing the class, working at the
  // school, or, with neither, being a teacher or an admin at all.
  if (row) allow(managesClass(db, personId, row.class_id));
  else allow(orgId ? worksAtSchool(db, personId, orgId) : isTeacherOrAdmin(db, personId));
  // Without a class there are no stored settings, so an empty JSON object is read instead; the
  // grade level, the scale and the colors below are taken from the result.
  const settings = classSettings(row?.settings ?? "{}");
  const orgName = orgRow(db, orgId)?.name;
  // orgName belongs to orgId alone, so a skill of another school, such as one that the class has
  // left, goes without a name.
  const present: Present = (skill) => presentSkill(skill, skill.org_id === orgId ? orgName : undefined);

  const term = folded(parameters.optionalText("search_term") ?? "");
  // Levels are compared in lower case. Skills for "all" or "other" fit a class of whatever grade.
  const isForGrade = ({ grade_level }: SkillRow) =>
    ["all", "other", settings.grade_level.toLowerCase()].includes(grade_level.toLowerCase());
  // Searching lifts the limit to the grade of the class, but not the one on archived skills, which
  // need include_archived.
  const isOffered = (skill: SkillRow) =>
    (!skill.is_archived || parameters.flag("include_archived")) &&
    (term || !parameters.flag("use_class_grade_level") || isForGrade(skill));
  const there = row ? skillsThere(request, row) : [];
  const usual = skillsFor(db, personId, orgId);
  // Compares ids, because the same skill comes from two queries as two different objects.
  const isAmong = (skills: SkillRow[], { skill_id }: SkillRow) =>
    skills.some((one) => one.skill_id === skill_id);
  // Skills on the post that the usual list lacks go in front, and the others stay where they are,
  // so none comes twice and total_count is right. What is on the post is kept even if it is
  // archived or for another grade, but a search term has to match it like the rest.
  const found = [...there.filter((skill) => !isAmong(usual, skill)), ...usual].filter(
    (skill) => (isAmong(there, skill) || isOffered(skill)) && (!term || wordsOf(skill).includes(term)),
  );
  const start = parameters.amount("start", 0);
  // With 45 found, a start of 40 and a count of 20, slice(40, 60) gives the last 5, while
  // total_count stays 45. Without a count, all from start on are shown.
  const shown = found.slice(start, start + parameters.amount("count", found.length));
  // The colors run from score 0 up to the full score, hence one more than there are stars: a scale
  // of 4 takes five. Assessments are read only if a post is named, and assessmentsOf then checks
  // the rights to that post itself.
  return {
    // Who searches among archived ones as well looks for any of them, not for one's own.
    sections:
      term && parameters.flag("include_archived")
        ? [
            {
              name: "All",
              objects: shown.map(present),
            },
          ]
        : sectionsOf(shown, personId, present),
    skills: row && namedSkills(request, row)?.map(present),
    assessments: parameters.optionalText("item_id") ? assessmentsOf(request) : [],
    score_colors: SKILL_COLORS[settings.skills_color_scheme_id]!.slice(0, settings.skills_rating_scale + 1),
    skills_rating_scale: settings.skills_rating_scale,
    total_count: found.length,
    org_name: orgName,
  };
}

const IS_ON_POST = `EXISTS (SELECT 1 FROM item_skill JOIN item USING (item_id)
  WHERE item_skill.skill_id = skill.skill_id AND class_id = @class_id)`;

/** Those of the class, the latest first, or those with the ids that are asked for, as far as one may see them. */
function namedSkills(
  { db, parameters, session }: ApiRequest<PersonSession>,
  { class_id, org_id }: ClassRow,
): SkillRow[] | undefined {
  // If both flags are sent, the recent skills win. With neither, the answer is undefined and not
  // an empty list.
  const isOfClass = parameters.flag("get_class_recent_skills");
  if (!isOfClass && !parameters.flag("get_specific_skills")) return undefined;
  // Grouping leaves one row for each skill, placed by its newest listed post: one used on Monday
  // and Friday ranks by Friday. Ids that are asked for travel as one JSON array, so their number
  // doesn't change the query. Either query gets just the parameters that it names.
  return db.all<SkillRow>(
    isOfClass
      ? `SELECT skill.* FROM item_skill JOIN item USING (item_id) JOIN skill USING (skill_id)
         WHERE class_id = @class_id AND is_listed = 1 GROUP BY skill_id ORDER BY max(item.create_date) DESC`
      : `SELECT * FROM skill WHERE skill_id IN (SELECT value FROM json_each(@ids))
         AND (person_id = @personId OR org_id = @org_id OR ${IS_ON_POST})`,
    {
      class_id,
      ...(!isOfClass && {
        org_id,
        personId: session.personId,
        ids: JSON.stringify((parameters.optionalText("skills_ids") ?? "").split(",")),
      }),
    },
  );
}

/** What people see of a skill, in the order in which they see it. */
function wordsOf({ code, name, subject, category, description }: SkillRow): string {
  // Has to be folded like the search term, or the two wouldn't match. Since the parts are joined
  // by spaces, a term may reach from one into the next: "m1 add" finds the code "m1" with the name
  // "adding".
  return folded([code, name, subject, category, description].join(" "));
}

function assessmentsOf(request: ApiRequest<PersonSession>): SkillAssessment[] {
  const { item, viewer } = visibleItem(request);
  // Seeing the post isn't enough to read its scores; the viewer has to manage it.
  allow(viewer.relation === "manager");
  // nullif turns an empty name into NULL, so that coalesce falls back to the code. The oldest
  // rating comes first.
  return request.db.all<SkillAssessment>(
    `SELECT skill_id, score, coalesce(nullif(name, ''), code) AS name FROM item_skill JOIN skill USING (skill_id)
     WHERE item_id = @itemId ORDER BY score_date`,
    { itemId: item.item_id },
  );
}

/**
 * Divides just the page that is shown, so a section can go on in the next one. A personal skill
 * without an owner falls under the colleagues', because its null person_id differs from the
 * viewer's id. Sections with nothing in them are dropped.
 */
function sectionsOf(skills: SkillRow[], personId: string, present: Present): SkillSection[] {
  const those = (isSo: (skill: SkillRow) => boolean) => skills.filter(isSo).map(present);
  return [
    {
      name: "COLLEAGUES' SKILLS",
      objects: those(({ org_id, person_id }) => !org_id && person_id !== personId),
    },
    { name: "YOUR SKILLS", objects: those(({ person_id }) => person_id === personId) },
    { name: "SCHOOL SKILLS", objects: those(({ org_id }) => org_id !== null) },
  ].filter(({ objects }) => objects.length);
}

/** A teacher's own skills, to be edited. */
export function ownSkills({ db, session }: ApiRequest<PersonSession>): { sections: SkillSection[] } {
  const skills = skillsFor(db, session.personId, null).map((row) => presentSkill(row));
  const sections = [
    { name: "ACTIVE SKILLS", objects: skills.filter(({ is_archived }) => !is_archived) },
    { name: "ARCHIVED SKILLS", objects: skills.filter(({ is_archived }) => is_archived) },
  ];
  // The active section stays even when it is empty; the archived one appears only if it has
  // skills.
  return { sections: sections.filter(({ objects }, index) => index === 0 || objects.length) };
}

/**
 * The texts that skillFields reads and that refuseToOverwrite compares. The grade isn't among
 * them, because it arrives under another name, "grade" for grade_level.
 */
const FIELDS = ["name", "code", "subject", "category", "description"] as const;

export function createSkill(request: ApiRequest<PersonSession>): SkillRecord {
  const { service, db, parameters, session } = request;
  const { personId } = session;
  // Sending org_id asks for a skill of the school and needs the right to administer it. Without it
  // the skill becomes the caller's own.
  const orgId = parameters.has("org_id") ? administeredSchool(request) : undefined;
  allow(orgId !== undefined || isTeacherOrAdmin(db, personId));
  const skill_id = newId("skill");
  const owner = orgId ? { org_id: orgId } : { person_id: personId };
  const fields = skillFields({ parameters });
  // Codes have to be unique within a school only; personal skills may share one.
  if (orgId) refuseTakenCode(db, orgId, fields.code);
  db.put("skill", { skill_id, ...owner, ...fields, create_date: service.now() });
  // Read back from the table, so that columns not given above, such as is_archived, show what was
  // stored.
  return presentSkill(skillRow(db, skill_id));
}

export function updateSkill(request: ApiRequest<PersonSession>): SkillRecord {
  const { db, parameters } = request;
  const row = editableSkill(request);
  // Compares the request with the row as it was read, so it has to come before the new fields are
  // merged and written.
  refuseToOverwrite(parameters, row, FIELDS);
  const fields = skillFields(request, row);
  // The skill's own id is left out of the search. Changing "m1" to "M1" differs here and is looked
  // up, but doesn't collide with itself.
  if (row.org_id && fields.code !== row.code) refuseTakenCode(db, row.org_id, fields.code, row.skill_id);
  db.put("skill", { ...row, ...fields });
  return presentSkill(skillRow(db, row.skill_id));
}

/** Files know a school's skills by their codes. */
function refuseTakenCode(db: Database, orgId: string, code: string, skillId?: string): void {
  // An empty code is never taken, and "ab1" equals "AB1". IS NOT also works when there is no skill
  // to leave out, as on creation: `<>` against NULL would match no row at all.
  const isTaken =
    code &&
    db.has(
      "SELECT 1 FROM skill WHERE org_id = @orgId AND code = @code COLLATE NOCASE AND skill_id IS NOT @skillId",
      { orgId, code, skillId },
    );
  if (isTaken) throw refused("Quick Code Taken", "Another skill of your school has this code.");
}

/**
 * Makes the handler for one direction: true archives, false brings back. Only the flag is written,
 * and the ratings in item_skill aren't touched, so posts keep the skill.
 */
export const archiveSkill =
  (isArchived: boolean) =>
  (request: ApiRequest<PersonSession>): SkillRecord => {
    const { skill_id } = editableSkill(request);
    request.db.change("skill", { skill_id, is_archived: isArchived });
    return presentSkill(skillRow(request.db, skill_id));
  };

/** Of one that is there, what isn't sent stays: a colleague may be at the same skill. */
function skillFields({ parameters }: Pick<ApiRequest, "parameters">, stored?: SkillRow) {
  // Only null or undefined falls through `??` to the stored text, so an empty text that typed
  // returns replaces it. Each text is cut to 1000 characters.
  const fields = Object.fromEntries(
    FIELDS.map((field) => [field, (parameters.typed(field) ?? stored?.[field] ?? "").slice(0, 1000)]),
  ) as Record<(typeof FIELDS)[number], string>;
  // Tested after merging: an update that empties the name passes as long as the stored code
  // remains.
  if (!fields.name && !fields.code) {
    throw refused("Name or Quick Code Required", "Skills require either a name or quick code.");
  }
  // "All" is the level that isForGrade accepts for every class, so a skill without a grade is
  // hidden from none.
  const grade = parameters.optionalText("grade") ?? stored?.grade_level ?? "All";
  return { ...fields, grade_level: grade.slice(0, 20) };
}

/**
 * Throws instead of returning undefined, so callers can use the row at once, both before a change
 * and to read it back afterwards.
 */
function skillRow(db: Database, skillId: string): SkillRow {
  const row = db.get<SkillRow>("SELECT * FROM skill WHERE skill_id = @skillId", { skillId });
  if (!row) throw gone("This skill no longer exists.");
  return row;
}

function editableSkill({ db, parameters, session }: ApiRequest<PersonSession>): SkillRow {
  const row = skillRow(db, parameters.text("skill_id"));
  const { personId } = session;
  // A null person_id alone doesn't open a skill to everyone: isLeftTo has to find a class that
  // uses it and that the caller manages.
  const isOwn = row.person_id === personId || (row.person_id === null && isLeftTo(db, personId, row));
  // For a school's skill isOwn plays no part, although person_id is null there, too. Only
  // administering the school counts.
  allow(row.org_id ? administersSchool(db, personId, row.org_id) : isOwn);
  return row;
}

/** The skill of a colleague who has deleted their account belongs to whoever teaches a class that uses it. */
function isLeftTo(db: Database, personId: string, { skill_id }: SkillRow): boolean {
  // Gathers the classes from both posts and activities. A skill that no class uses gives an empty
  // list, for which `some` is false, so nobody inherits it.
  const classes = db.column(
    `SELECT class_id FROM item_skill JOIN item USING (item_id) WHERE skill_id = @skill_id AND class_id IS NOT NULL
     UNION SELECT class_id FROM activity_skill JOIN activity USING (prompt_id)
       WHERE skill_id = @skill_id AND class_id IS NOT NULL`,
    { skill_id },
  );
  return classes.some((classId) => managesClass(db, personId, classId));
}

function isTeacherOrAdmin(db: Database, personId: string): boolean {
  const roles = rolesOf(db, personId);
  // The cast only satisfies the type of includes; at run time all four role names are compared,
  // and one match is enough.
  return ["teacher", "org_admin", "district_admin", "admin"].some((role) =>
    roles.includes(role as "teacher"),
  );
}
