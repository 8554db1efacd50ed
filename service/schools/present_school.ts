/*
 * Answers a request for one school by its id, gathering its row, settings, administrators, head
 * counts and roster ids into a single reply. Whoever asks must work at the school; administering
 * it, or belonging to the staff, adds further fields to the same object. The reply is put together
 * by spreading parts over one another, so where two of them share a key, the later one wins and
 * their order matters.
 */
import type { OrgInfo } from "../../src/core/records/school";
import { featureFlags } from "../core/feature_flags";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { lockedMessagingSettings, MESSAGING_SETTINGS, messagingSettings } from "../messaging/start_rights";
import { allow, type PersonSession } from "../rights";
import { classesTakenOver } from "../people/membership";
import { presentAdult } from "../people/present_class";
import { list } from "../http/record_list";
import { presentRosterIds } from "../people/roster_ids";
import { districtRow, orgRow, type OrgRow, type PersonRow } from "../people/rows";
import { schoolRecord } from "../people/school_records";
import { administersSchool, isStaff, worksAtSchool } from "../people/rights";
import { presentOrgSummary, schoolSettings } from "../people/school_settings";
import type { Service } from "../service";

export function orgInfo({ service, db, parameters, session }: ApiRequest<PersonSession>): OrgInfo {
  const org = orgRow(db, parameters.text("org_id"));
  if (!org) throw gone("This school no longer exists.");
  return presentOrg(service, session, org);
}

/** For the school's administrators and its teachers, who see no network addresses. */
export function presentOrg(service: Service, { personId }: PersonSession, org: OrgRow): OrgInfo {
  const { db } = service;
  const { org_id } = org;
  // Guards nothing by itself, as the next line does that. It decides below whether trusted_ips is
  // blanked and whether each administrator's classes_taken_over is added.
  const isAdministered = administersSchool(db, personId, org_id);
  allow(worksAtSchool(db, personId, org_id));
  // The order by name also picks the account owner below: owner_dict takes the first row, so
  // another sort would name another owner. Without administrators both owner fields are empty
  // strings.
  const admins = db.all<PersonRow>(
    `SELECT person.* FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @org_id AND role = 'org_admin' ORDER BY display_name`,
    { org_id },
  );
  const record = db.get<{ id: string }>(
    "SELECT school_record_id AS id FROM school_record WHERE org_id = @org_id",
    {
      org_id,
    },
  );
  const school = schoolRecord(db, record?.id ?? null);
  // The defaults come first, so that a key the school's own settings leave out still has a value.
  const messaging = { ...MESSAGING_SETTINGS, ...messagingSettings(db, org_id) };
  const rosterIds = presentRosterIds(db, org_id);
  // The empty trusted_ips has to follow the school settings to overwrite theirs. In teacher_count,
  // UNION drops repeats: three people with the role and two class teachers, one of them in both
  // groups, make four. A student in three classes counts once in student_count, and one in no
  // class not at all.
  return {
    ...schoolSettings(org),
    ...messaging,
    locked_settings: lockedMessagingSettings(db, org_id),
    ...(!isAdministered && { trusted_ips: [] }),
    ...presentOrgSummary(org),
    country: school?.normalized_country ?? "",
    school_record: school ?? undefined,
    admins: list(
      admins.map((admin) => ({
        ...presentAdult(service, admin, true),
        ...(isAdministered && {
          // With each teacher who leaves come all their earlier classes, too: nobody misses those.
          classes_taken_over: classesTakenOver(db, { orgId: org_id, adminId: admin.person_id })
            .filter(({ archive_date }) => archive_date === null)
            .map(({ class_name }) => class_name),
        }),
      })),
    ),
    admin_ids: admins.map(({ person_id }) => person_id),
    teacher_count: db.count(
      `SELECT count(*) FROM (
         SELECT person_id FROM person_role WHERE scope_id = @org_id AND role = 'teacher'
         UNION SELECT person_id FROM class_teacher JOIN class USING (class_id)
           WHERE org_id = @org_id)`,
      { org_id },
    ),
    student_count: db.count(
      `SELECT count(DISTINCT person_id) FROM class_student JOIN class USING (class_id)
       WHERE org_id = @org_id`,
      { org_id },
    ),
    create_date_timestamp: org.create_date,
    owner_dict: {
      account_owner_name: admins[0]?.display_name ?? "",
      account_owner_email: admins[0]?.email ?? "",
    },
    ...rosterIds,
    feature_flags: featureFlags(service, personId, org_id),
    ...(isStaff(db, personId) && { ...staffFields(db, org), classlink_sourced_ids: rosterIds.classlink_ids }),
  };
}

/** What only Kivora's staff know of a school, or need for their form. */
function staffFields(db: Database, { org_id, district_id }: OrgRow): Partial<OrgInfo> {
  const note = db.get<{ internal_note: string; is_high_value: number; salesforce_id: string | null }>(
    "SELECT * FROM org_note WHERE org_id = @org_id",
    { org_id },
  );
  // A school without a note gets no internal note and a high_value of false. A null salesforce_id
  // becomes undefined.
  return {
    internal_note: note?.internal_note,
    high_value: Boolean(note?.is_high_value),
    salesforce_id: note?.salesforce_id ?? undefined,
    district_name: districtRow(db, district_id)?.name,
  };
}
