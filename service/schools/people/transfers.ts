/*
 * Decides which existing accounts a school may take in as its teachers, and moves them. Everything
 * turns on `standingOf`, which judges one person against one school: the pending list keeps those
 * who may be moved, the summary sorts typed addresses by the result, and the transfer refuses on
 * it. What the first two have shown binds nobody, since the transfer judges each person again
 * inside its transaction. Mails go out after that, for those who were really added.
 */
import {
  TEACHER_SEPARATOR,
  type OutsideTeacher,
  type PendingTeacher,
  type TransferReply,
  type TransferSummary,
} from "../../../src/core/records/school_people";
import { mailActivationLink } from "../../accounts/passwords";
import { inBackground } from "../../background";
import { orgInfo } from "../present_school";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken } from "../../http/errors";
import { nextTurn } from "../../pauses";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { classSettings } from "../../people/class_settings";
import { list } from "../../http/record_list";
import { personByEmail, orgRow, personRow, type OrgRow, type PersonRow } from "../../people/rows";
import {
  hasProvenAddress,
  isListed,
  isTeacher,
  listingSchools,
  listTeacher,
  presentTeacher,
  taughtClasses,
  UNPROVEN_ADDRESS,
} from "../../people/listed_teachers";
import { changeSchoolSettings, schoolSettings } from "../../people/school_settings";
import { awaitedTeachers } from "./activation_mails";

/**
 * Whoever manages an account can give it another address, and so take it over. So a school gets only the accounts of its
 * own domains, which Kivora's staff enter, and of teachers who have named it as theirs; and none that the school of
 * another district manages.
 */
type Standing =
  | "listed"
  | "first school"
  | "further school"
  | "other district"
  | "foreign address"
  | "unproven address";

/**
 * What a standing is judged by. `domains` must be in lower case, as `hasDomainOf` lowers only the
 * address; `district_id` is null for a school without a district.
 */
interface School extends Pick<OrgRow, "org_id" | "district_id"> {
  domains: string[];
}

/**
 * The school must exist, as its row isn't checked here.
 */
export function schoolOf(db: Database, orgId: string): School {
  const org = orgRow(db, orgId)!;
  const domains = schoolSettings(org).valid_domains.map((domain) => domain.toLowerCase());
  return { org_id: org.org_id, district_id: org.district_id, domains };
}

/** Its own administrator, such as a principal who also teaches; not those of its district or of Kivora. */
export function runsSchool(db: Database, { org_id }: Pick<School, "org_id">, personId: string): boolean {
  return db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = 'org_admin' AND scope_id = @org_id",
    { personId, org_id },
  );
}

/** Nobody else becomes a teacher by what somebody has typed. */
export function mayBeListed(db: Database, school: Pick<School, "org_id">, personId: string): boolean {
  return isTeacher(db, personId) || runsSchool(db, school, personId);
}

/** How somebody becomes a teacher whose account is a family member's or a student's. */
export const FIRST_COTEACHER =
  "Its owner isn't a teacher yet. Please let a teacher invite them to a class as a co-teacher first, or use another address.";

/**
 * The whole part after the last @ must equal a domain. With "willowbrook.test" entered, neither
 * "x.willowbrook.test" nor "notwillowbrook.test" passes, which a comparison of endings would let
 * through.
 */
const hasDomainOf = ({ domains }: School, email: string) =>
  domains.includes(email.slice(email.lastIndexOf("@") + 1).toLowerCase());

/**
 * The first check that applies decides, so their order is part of the rule. A listed teacher stays
 * "listed" even with a private address, and an address is asked for its proof only once the school
 * has some claim to the account.
 */
export function standingOf(db: Database, school: School, teacher: PersonRow): Standing {
  const { org_id, district_id } = school;
  if (isListed(db, org_id, teacher.person_id)) return "listed";
  // Who has named no school has a null here, which equals nothing in SQL, so the answer is false.
  const hasNamedSchool = db.has(
    "SELECT 1 FROM school_record WHERE school_record_id = @id AND org_id = @org_id",
    { id: teacher.school_record_id, org_id },
  );
  if (!hasNamedSchool && !hasDomainOf(school, teacher.email ?? "")) return "foreign address";
  // This holds for both claims: naming the school doesn't replace the proof, and neither does an
  // address of its domain.
  if (!hasProvenAddress(db, teacher)) return "unproven address";
  const others = listingSchools(db, teacher.person_id);
  if (!others.length) return "first school";
  // Two schools without a district would both have null and compare as equal, hence the check for
  // null first. One school elsewhere is enough to block: with one colleague school and one of
  // another district, `every` fails.
  const isOfDistrict = district_id !== null && others.every((other) => other.district_id === district_id);
  return isOfDistrict ? "further school" : "other district";
}

/**
 * These must be the standings without words in `REFUSALS`; otherwise the pending list would offer
 * teachers whom the transfer then refuses.
 */
const MAY_MOVE: readonly Standing[] = ["first school", "further school"];

/**
 * Undefined means that the move may go on. As a record over `Standing`, it doesn't compile until a
 * new standing has its entry here.
 */
const REFUSALS: Record<Standing, [title: string, message: string] | undefined> = {
  listed: ["This teacher is at your school already.", "You find them on the Teachers tab."],
  "other district": [
    "This teacher is associated with another school and cannot be added.",
    "Please contact Kivora Support if a teacher is associated with the wrong school.",
  ],
  "foreign address": [
    "This teacher has an account already, which your school can't manage.",
    "The email domain isn't one of your school or district. Please contact Kivora Support to add it.",
  ],
  "unproven address": [...UNPROVEN_ADDRESS],
  "first school": undefined,
  "further school": undefined,
};

/**
 * Throws for a standing that has words, and simply returns for the two that may move. Inside a
 * transaction the throw undoes what was done before it.
 */
export function refuseMove(standing: Standing): void {
  const words = REFUSALS[standing];
  if (words) throw overtaken(...words);
}

/** No name, as the school may have guessed the address. */
export function presentOutsider(db: Database, { district_id }: School, row: PersonRow): OutsideTeacher {
  const { person_id, email, teaches_ids } = presentTeacher(db, row);
  // Schools of other districts are left out, so a blocked teacher's list can be empty or show just
  // part of their schools.
  const colleagues = listingSchools(db, person_id).filter((school) => school.district_id === district_id);
  return { person_id, email, teaches_ids, org_teaches_orgs_ids: colleagues.map(({ org_id }) => org_id) };
}

/** Those who have chosen the school in the directory of all schools. It gives them no right. */
export async function pendingTeachers(
  request: ApiRequest<PersonSession>,
): Promise<{ teachers: PendingTeacher[] }> {
  const { db } = request;
  const school = schoolOf(db, administeredSchool(request));
  const rows = db.all<PersonRow>(
    `SELECT person.* FROM person JOIN school_record USING (school_record_id) WHERE org_id = @org_id
     ORDER BY folded(first_name), folded(last_name)`,
    { org_id: school.org_id },
  );
  const teachers: PendingTeacher[] = [];
  for (const row of rows) {
    // Other work gets its turn between two people. The rows are from before the loop, while roles
    // and schools are read anew for each person.
    await nextTurn();
    // All of them have named the school, so those dropped here are listed already, managed by
    // another district or without a proven address. An administrator of the school who isn't a
    // teacher isn't offered either, though the transfer would accept them.
    if (!isTeacher(db, row.person_id) || !MAY_MOVE.includes(standingOf(db, school, row))) continue;
    const classes = taughtClasses(db, row.person_id).map(({ class_name, settings }) => ({
      name: class_name,
      grade_level: classSettings(settings).grade_level,
    }));
    teachers.push({ ...presentTeacher(db, row), teaches: list(classes) });
  }
  return { teachers };
}

export async function hidePendingTeachers(request: ApiRequest<PersonSession>): Promise<void> {
  const { db } = request;
  const orgId = administeredSchool(request);
  // Only ids that are pending now are kept; others are dropped without an error.
  const pending = new Set((await pendingTeachers(request)).teachers.map(({ person_id }) => person_id));
  const ids = separated(request, "teacher_ids").filter((id) => pending.has(id));
  db.transaction(() => {
    // Read only now, after the waiting above, so that what a colleague has hidden meanwhile isn't
    // overwritten. The set keeps an id from being stored twice: "a" with "a" and "b" gives "a" and
    // "b".
    const { hidden_pending_teacher_ids: hidden } = schoolSettings(orgRow(db, orgId));
    changeSchoolSettings(db, orgId, { hidden_pending_teacher_ids: [...new Set([...hidden, ...ids])] });
  });
}

export async function transferSummary(request: ApiRequest<PersonSession>): Promise<TransferSummary> {
  const { db } = request;
  const school = schoolOf(db, administeredSchool(request));
  const summary: TransferSummary = {
    teachers_to_be_added_to_first_org: [],
    teachers_to_be_added_to_subsequent_org: [],
    teachers_to_be_added_to_subsequent_org_blocked: [],
    teachers_with_valid_domain_already_in_org: [],
    teachers_without_valid_domain: [],
    teachers_without_valid_domain_with_no_account: [],
    teachers_emails_with_no_account: [],
    emails_of_others: [],
    unconfirmed_emails: [],
  };
  // These are the same arrays as in `summary`, so pushing to them fills the reply. The two
  // standings missing here are handled before the lookup, as their lists hold bare addresses.
  const lists = {
    "first school": summary.teachers_to_be_added_to_first_org,
    "further school": summary.teachers_to_be_added_to_subsequent_org,
    "other district": summary.teachers_to_be_added_to_subsequent_org_blocked,
    listed: summary.teachers_with_valid_domain_already_in_org,
  };
  // Each entry ends up in exactly one list.
  for (const email of separated(request, "teacher_emails")) {
    await nextTurn();
    const row = personByEmail(db, email);
    if (!row) {
      const isOfSchool = hasDomainOf(school, email);
      if (isOfSchool) summary.teachers_emails_with_no_account.push(email);
      else summary.teachers_without_valid_domain_with_no_account.push(email);
      continue;
    }
    // This comes before the standing, which doesn't look at roles: a parent with an address of the
    // school's domain would otherwise be shown as a teacher to add.
    if (!mayBeListed(db, school, row.person_id)) {
      summary.emails_of_others.push(email);
      continue;
    }
    const standing = standingOf(db, school, row);
    if (standing === "foreign address") summary.teachers_without_valid_domain.push(email);
    else if (standing === "unproven address") summary.unconfirmed_emails.push(email);
    else lists[standing].push(presentOutsider(db, school, row));
  }
  return summary;
}

/** All of them or none. Their classes and students stay where they are. */
export function transferTeachers(request: ApiRequest<PersonSession>): TransferReply {
  const { service, db } = request;
  const school = schoolOf(db, administeredSchool(request));
  // Any throw in here rolls back the teachers listed before it. The result has only those who were
  // newly added.
  const moved = db.transaction(() =>
    separated(request, "teacher_ids").flatMap((id) => {
      const teacher = personRow(db, id);
      // An id without an account and the account of somebody who can't become a teacher here get
      // the same answer.
      if (!teacher || !mayBeListed(db, school, id)) throw gone("This teacher no longer exists.");
      // Judged again, as the list the administrator chose from may be out of date.
      const standing = standingOf(db, school, teacher);
      // A colleague was faster.
      if (standing === "listed") return [];
      refuseMove(standing);
      listTeacher(db, school.org_id, id);
      return [teacher];
    }),
  );
  // A list of two hundred would ask more of the database than one request may, and its teachers are added already.
  if (moved.length) {
    // Started after the transaction, so nobody is mailed about a move that was rolled back. If all
    // were listed already, there is nothing to mail.
    inBackground(service, "Mailing about added teachers", () => mailAbout(request, school, moved));
  }
  // Built after the move, so its numbers include the new teachers.
  return { org: orgInfo(request) };
}

function mailAbout(request: ApiRequest<PersonSession>, school: School, moved: PersonRow[]): void {
  const { service, db, session } = request;
  const awaited = new Set(awaitedTeachers(db, school.org_id));
  // Their first link may have ended. Whom another school lists, too, or who runs this one, has a mail about that.
  const invited = moved.filter(
    ({ person_id }) =>
      awaited.has(person_id) &&
      listingSchools(db, person_id).length === 1 &&
      !runsSchool(db, school, person_id),
  );
  // These links go out before the administrator's address is looked at: without one, only the
  // report below is left out.
  for (const { person_id } of invited) mailActivationLink(service, person_id);
  const { email } = personRow(db, session.personId)!;
  if (!email) return;
  const lines = ["These accounts belong to your school now:", ...moved.map(nameWithAddress)];
  if (invited.length) {
    lines.push("", "These teachers have never signed in, and were mailed a link to activate their account:");
    lines.push(...invited.map(nameWithAddress));
  }
  service.outbox.send({
    to: email,
    subject: `Teachers were added to ${orgRow(db, school.org_id)!.name}`,
    text: lines.join("\n"),
  });
}

function nameWithAddress({ display_name, email }: PersonRow): string {
  return `${display_name} (${email})`;
}

/**
 * Trims the entries, drops empty ones and keeps the first of equal ones in their order: " a :::
 * ::: b:::a" gives "a" and "b". Case counts, so two spellings of an address stay two entries.
 */
function separated({ parameters }: ApiRequest<PersonSession>, name: string): string[] {
  const entries = parameters.text(name).split(TEACHER_SEPARATOR);
  return [...new Set(entries.map((entry) => entry.trim()).filter(Boolean))];
}
