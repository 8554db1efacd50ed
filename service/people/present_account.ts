/*
 * Gathers what an account is and belongs to into the one record that its holder receives.
 * presentAuthUser first reads the person, their settings and their memberships, then builds the
 * reply from those rows, so the lists of ids and the lists of summaries beside them agree. A
 * session of kind "class" narrows this: the class query keeps to that class, and the lookups
 * wrapped in beyondClass give empty lists. Children and districts need queries of their own per
 * entry, which presentChildren and presentDistricts make.
 */
import type { AuthUser, ChildSummary } from "../../src/core/records/account";
import type { Database } from "../database/database";
import type { Session } from "../rights";
import type { Service } from "../service";
import { IS_OPEN_TO_FAMILIES, isOpenToFamilies } from "./families/access";
import { seenHints } from "./hints";
import { photoUrl } from "./icons";
import { personSettings } from "./person_settings";
import { parentsOf, presentClassSummary, classesOfStudent } from "./present_class";
import { list } from "../http/record_list";
import { rolesOf, taughtSchools } from "./roles";
import { outsideIds } from "./roster_ids";
import { personRow, type PersonRow, type ClassRow, type OrgRow } from "./rows";
import { presentOrgSummary } from "./school_settings";
import { themeOf } from "./themes";

/**
 * The signed-in person as they see themselves, with everything they belong to. Whoever holds the device of a class can
 * pick anybody's name: there they are a student of that class, and nothing else.
 */
export function presentAuthUser(service: Service, personId: string, session?: Session): AuthUser {
  const { db } = service;
  // The id must belong to a stored person: with no row, personSettings on the next line would
  // throw while taking the settings out of undefined.
  const person = personRow(db, personId)!;
  const { theme_id, push_notification_enabled, community_status, became_community_status } =
    personSettings(person);
  const isAmbassador = community_status === "ambassador";
  // Stays undefined for a personal session and for a call without a session. Both then count as
  // unrestricted, in beyondClass as well as in the query for classes.
  const deviceClassId = session?.kind === "class" ? session.classId : undefined;
  // Takes a function instead of rows, so that on the device of a class the query isn't run at all.
  // The empty list then flows on into the ids: no schools means that org_admin_org_ids is empty,
  // too.
  const beyondClass = <Row>(find: () => Row[]): Row[] => (deviceClassId === undefined ? find() : []);
  // Fetches running and archived classes of both roles at once; the filters below part them.
  // Filtering keeps the order, so the lists made from it run from the oldest class to the newest.
  const classes = db.all<ClassRow & { role: string }>(
    `SELECT class.*, role FROM present_member JOIN class USING (class_id)
     WHERE person_id = @personId AND (@deviceClassId IS NULL OR class_id = @deviceClassId)
     ORDER BY class.create_date`,
    { personId, deviceClassId },
  );
  const teaches = classes.filter(({ role, archive_date }) => role === "teacher" && !archive_date);
  const attends = classes.filter(({ role, archive_date }) => role === "student" && !archive_date);
  // Archived classes leave as bare ids, while running ones get a summary as well.
  const archived = (wanted: string) =>
    classes
      .filter(({ role, archive_date }) => role === wanted && archive_date)
      .map(({ class_id }) => class_id);
  const children = beyondClass(() => presentChildren(service, personId));
  // DISTINCT is needed because the join gives a row per child: two siblings in one class would
  // otherwise list that class twice.
  const familyClasses = beyondClass(() =>
    db.all<ClassRow>(
      `SELECT DISTINCT class.* FROM connected_family
       JOIN class_student ON person_id = child_id
       JOIN class USING (class_id)
       WHERE parent_id = @personId AND archive_date IS NULL
         AND ${IS_OPEN_TO_FAMILIES}
       ORDER BY class.create_date`,
      { personId },
    ),
  );
  // What scope_id points to depends on the role, here a school and in presentDistricts a district,
  // so the test of the role must stay beside the join. Schools that somebody administers through
  // their district aren't in this list; they come as school_ids of the district.
  const schools = beyondClass(() =>
    db.all<OrgRow>(
      `SELECT org.* FROM person_role JOIN org ON org_id = scope_id
       WHERE person_id = @personId AND role = 'org_admin' ORDER BY name`,
      { personId },
    ),
  );
  const districts = beyondClass(() => presentDistricts(db, personId));
  // Classes without a school drop out, since flatMap swallows the empty list, and the Set removes
  // repeats: "a", null, "a", "b" become "a", "b".
  const schoolsOf = (rows: Pick<ClassRow, "org_id">[]) => [
    ...new Set(rows.flatMap(({ org_id }) => org_id ?? [])),
  ];
  // Schools list their students in the holidays, too, when all classes have ended.
  const listedAt = beyondClass(() =>
    db.all<{ org_id: string }>(
      "SELECT org_id FROM org_student WHERE person_id = @personId AND archive_date IS NULL",
      { personId },
    ),
  );
  // On the device of a class the e-mail address is left out and the role is fixed as student,
  // whatever roles the account holds. The date of becoming an ambassador is tied to the present
  // status, because the settings keep the date under a name that serves other statuses, too.
  return {
    person_id: personId,
    former_ids: db.column("SELECT former_id FROM merged_person WHERE person_id = @personId", { personId }),
    display_name: person.display_name,
    first_name: person.first_name,
    last_name: person.last_name,
    email: deviceClassId === undefined ? (person.email ?? undefined) : undefined,
    profile_photo_url: photoUrl(service, person.photo),
    roles: deviceClassId === undefined ? rolesOf(db, personId) : ["student"],
    language: person.language,
    last_seen_country: person.last_seen_country ?? undefined,
    theme: themeOf(theme_id),
    push_notification_enabled,
    create_date: person.create_date,
    seen_feature_nux: seenHints(db, personId),
    is_ambassador: isAmbassador,
    became_ambassador_on: isAmbassador ? became_community_status : undefined,
    ambassador_application_received_date: db.get<{ create_date: number }>(
      "SELECT create_date FROM ambassador_application WHERE person_id = @personId",
      { personId },
    )?.create_date,
    account_type: person.account_type ?? undefined,
    has_third_party_roster_ids: outsideIds(db, personId, "clever", "classlink").length > 0,
    is_home_learning_session: session?.method === "home_learning",
    current_session_type: session?.isLti ? "session/lti_user" : "session/user",
    teaches: list(
      teaches.map((row) => ({
        ...presentClassSummary(service, row),
        google_course_id: row.google_course_id ?? undefined,
        num_students: db.count("SELECT count(*) FROM class_student WHERE class_id = @class_id", {
          class_id: row.class_id,
        }),
      })),
    ),
    teaches_ids: teaches.map(({ class_id }) => class_id),
    archived_teaches_ids: archived("teacher"),
    attends: list(attends.map((row) => presentClassSummary(service, row))),
    attends_ids: attends.map(({ class_id }) => class_id),
    archived_attends_ids: archived("student"),
    children: list(children),
    children_ids: children.map(({ person_id }) => person_id),
    access_to_classes: list(familyClasses.map((row) => presentClassSummary(service, row))),
    access_to_classes_ids: familyClasses.map(({ class_id }) => class_id),
    org_admin_orgs: list(schools.map(presentOrgSummary)),
    org_admin_org_ids: schools.map(({ org_id }) => org_id),
    org_teaches_orgs_ids: beyondClass(() => taughtSchools(db, personId)).map(({ org_id }) => org_id),
    org_family_org_ids: schoolsOf(familyClasses),
    student_active_org_ids: schoolsOf([...attends, ...listedAt]),
    district_admin_districts: list(districts),
    district_admin_district_ids: districts.map(({ district_id }) => district_id),
  };
}

/** Without those whom a teacher has taken out and then added once more, under the same name. */
function presentChildren(service: Service, parentId: string): ChildSummary[] {
  const { db } = service;
  // A child is placed when family_class has them for this parent. An unplaced one is dropped if a
  // placed one has the same folded name: of an old "Mia" without a class and a new "Mia" with one,
  // the new one stays. If neither is placed, both stay. The date of the connection needs its own
  // alias, as person.* brings a create_date as well.
  return db
    .all<PersonRow>(
      `WITH child AS (
         SELECT person.*, connected_family.create_date AS connect_date,
           EXISTS (SELECT 1 FROM family_class AS own WHERE own.parent_id = @parentId
             AND own.child_id = connected_family.child_id) AS is_placed
         FROM connected_family JOIN person ON person_id = child_id WHERE parent_id = @parentId)
       SELECT * FROM child WHERE is_placed OR NOT EXISTS (
         SELECT 1 FROM child AS other WHERE other.is_placed AND folded(other.display_name) = folded(child.display_name))
       ORDER BY connect_date, display_name`,
      { parentId },
    )
    .map((child) => {
      // Read once for both lists below: a running class that is closed to families gives its id
      // but not its name.
      const classes = classesOfStudent(db, child.person_id);
      return {
        person_id: child.person_id,
        display_name: child.display_name,
        first_name: child.first_name,
        last_name: child.last_name,
        profile_photo_url: photoUrl(service, child.photo),
        // Who teaches the child is known by the ids of the others, too.
        attends: list(
          classes
            .filter(({ class_id }) => isOpenToFamilies(db, class_id))
            .map(({ class_id, class_name }) => ({ class_id, name: class_name })),
        ),
        attends_ids: classes.map(({ class_id }) => class_id),
        parent_ids: parentsOf(db, child.person_id),
      };
    });
}

/**
 * Runs one query for the districts and another per district for its schools. A district without
 * schools still appears, with an empty school_ids.
 */
function presentDistricts(db: Database, personId: string) {
  return db
    .all<{ district_id: string; name: string }>(
      `SELECT district_id, name FROM person_role JOIN district ON district_id = scope_id
       WHERE person_id = @personId AND role = 'district_admin' ORDER BY name`,
      { personId },
    )
    .map((district) => ({
      ...district,
      school_ids: db.column("SELECT org_id FROM org WHERE district_id = @district_id ORDER BY name", {
        district_id: district.district_id,
      }),
    }));
}
