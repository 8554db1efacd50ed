/*
 * Answers the teacher and family tables of a school, page by page. Each query fetches only person
 * ids in name order, pageOf picks the page, and inTurn builds the costly account details for those
 * few people, one at a time. Totals come from the full list of ids, not from the page.
 */
import type {
  SchoolFamilyPage,
  SchoolTeacherPage,
  SchoolTeacherRow,
} from "../../../src/core/records/school_tables";
import type { SchoolFamilyMember } from "../../../src/core/records/account_settings";
import { presentManagedFamily, presentManagedTeacher } from "../../accounts/present_settings";
import { managedFamilyPermissions, managedTeacherPermissions } from "../../accounts/settings_permissions";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { presentAuthUser } from "../../people/present_account";
import { lastSignIn } from "../../people/present_class";
import { list } from "../../http/record_list";
import { personRow } from "../../people/rows";
import { mayReplaceAddress, schoolsOfStudent } from "../../people/rights";
import { nextTurn } from "../../pauses";
import type { Service } from "../../service";
import { MOST_ROWS, pageOf, searchPattern } from "./table_page";

const IS_FOUND = `(folded(first_name || ' ' || last_name || ' ' || display_name || ' ' || coalesce(email, ''))
    LIKE @pattern ESCAPE '\\'
  OR person_id IN (SELECT owner_id FROM outside_id WHERE outside_id LIKE @pattern ESCAPE '\\'))`;
/**
 * The closing person_id gives people of the same name a fixed order, so that they don't change
 * places between pages.
 */
const BY_NAME = "ORDER BY folded(first_name), folded(last_name), person_id";

interface Row {
  person_id: string;
}

/** Some have had many classes. A whole page of them at once would hold up others, and be refused. */
async function inTurn<Shown>(
  db: Database,
  rows: readonly Row[],
  present: (personId: string) => Shown,
): Promise<Shown[]> {
  // Because accounts are looked up again for each person, the result can be shorter than the page
  // it was given, while the total still counts those who have gone.
  const shown: Shown[] = [];
  for (const { person_id } of rows) {
    // Accounts may end meanwhile.
    if (personRow(db, person_id)) shown.push(present(person_id));
    // Gives way after each person, so other requests can run between two of them.
    await nextTurn();
  }
  return shown;
}

/** The teachers whom the school lists, not those whom co-teachers have brought into a class. */
export async function teacherTable(request: ApiRequest<PersonSession>): Promise<SchoolTeacherPage> {
  const { service, db, session } = request;
  const orgId = administeredSchool(request);
  const rows = db.all<Row>(
    `SELECT person_id FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @orgId AND role = 'teacher' AND ${IS_FOUND} ${BY_NAME}`,
    { orgId, pattern: searchPattern(request) },
  );
  const page = pageOf(request, rows, {
    // Teachers without a sign-in sort as 0, before all others in ascending order. Their row still
    // shows the value as lastSignIn gives it.
    last_seen_time: ({ person_id }) => lastSignIn(db, person_id) ?? 0,
  });
  return {
    teacher_list: await inTurn(db, page, (personId) => presentTeacher(service, personId, session.personId)),
    total_count: rows.length,
    max_count: MOST_ROWS,
    require_admin_password_to_edit_teacher_account: personRow(db, session.personId)!.password_hash !== null,
  };
}

function presentTeacher(service: Service, teacherId: string, adminId: string): SchoolTeacherRow {
  return {
    teacher_info: {
      ...presentManagedTeacher(service, teacherId, adminId),
      last_seen_time: lastSignIn(service.db, teacherId),
    },
    account_settings_config: managedTeacherPermissions(service.db, teacherId),
    keeps_address: !mayReplaceAddress(service.db, adminId, teacherId),
  };
}

/** Those who see the journal of one of the school's students. */
export async function familyTable(request: ApiRequest<PersonSession>): Promise<SchoolFamilyPage> {
  const { service, db } = request;
  const orgId = administeredSchool(request);
  // The IN lists a parent once, however many children they have here. Parents whose only students
  // here are archived are left out.
  const rows = db.all<Row>(
    `SELECT person_id FROM person WHERE person_id IN (
       SELECT parent_id FROM org_student JOIN connected_family ON child_id = person_id
       WHERE org_id = @orgId AND archive_date IS NULL) AND ${IS_FOUND} ${BY_NAME}`,
    { orgId, pattern: searchPattern(request) },
  );
  // No sort keys are passed, so sort_field has no effect here: families come by name, forwards or
  // reversed.
  return {
    families: await inTurn(db, pageOf(request, rows), (personId) =>
      presentFamilyMember(service, orgId, personId),
    ),
    family_count: rows.length,
    max_count: MOST_ROWS,
  };
}

/** With their children at this school only. */
function presentFamilyMember(service: Service, orgId: string, personId: string): SchoolFamilyMember {
  const { db } = service;
  // With one child here and another at a different school, only the first stays. An account
  // without a children list gives an empty one.
  const children = (presentAuthUser(service, personId).children?.objects ?? []).filter(({ person_id }) =>
    schoolsOfStudent(db, person_id).includes(orgId),
  );
  // The filtered children come after the spread so that they replace fields of the same name from
  // it.
  return {
    family_info: {
      ...presentManagedFamily(service, personId),
      children: list(children),
      children_ids: children.map(({ person_id }) => person_id),
    },
    account_settings_config: managedFamilyPermissions(db, personId),
  };
}
