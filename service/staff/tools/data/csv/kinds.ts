/*
 * Says for each kind of record which columns its CSV has, how a record becomes cells, and how a
 * row is judged and applied. A judge takes the cells from the row, refuses or notes what it finds,
 * and leaves the writing to row.apply. subjectOf binds a kind to the work at hand, so that rows
 * can be compared without knowing about it. People and classes rely on the models for bulk
 * updates, while school records, schools and districts are written here.
 */
import { hasBlockedWord } from "../../../../core/blocked_words";
import { ServiceError } from "../../../../http/errors";
import { rolesOf, type PersonRow, type SchoolRecordRow } from "../../../../school/presenters";
import { managesStaff } from "../../../../school/rights";
import { COLUMNS } from "../../../../schools/bulk_update/columns";
import type { FileSubject } from "../../../../schools/bulk_update/compare";
import type { Cells, FileRow } from "../../../../schools/bulk_update/file_row";
import { MODELS } from "../../../../schools/bulk_update/models";
import { personCells, savePerson, takeEmail, takeNames } from "../../../../schools/bulk_update/models/people";
import { connectRosters } from "../../../../schools/roster_sync/connections";
import { checkedDomain } from "../../../../schools/settings/school_settings";
import { addAdmins, inviteAdmins } from "../../../creation/new_admins";
import type { Job } from "../../jobs";

/** Whoever changes the records, now or when a mail tells what became of them. */
type Work = Pick<Job<unknown>, "service" | "db" | "session">;

export interface DataKind {
  /** For messages, and the beginning of its ids. */
  noun: string;
  /**
   * The same word as the key of the kind in KINDS. It can differ from the noun: a school has
   * "org", and a school record has "school".
   */
  idKind: string;
  /** The first says which record a row is about, and by that what the file holds. */
  columns: readonly [string, ...string[]];
  /**
   * Undefined means that there is no record with this id.
   */
  cells: (work: Work, id: string) => Cells | undefined;
  /**
   * Returns nothing, as its results are left on the row: refusals, notes and apply.
   */
  judge: (work: Work, row: FileRow) => void;
}

/**
 * The noun, the id kind and the columns pass through unchanged; the two functions lose their first
 * parameter.
 */
export const subjectOf = ({ cells, judge, ...kind }: DataKind, work: Work): FileSubject => ({
  ...kind,
  cells: (id) => cells(work, id),
  judge: (row) => judge(work, row),
});

/**
 * takeAdmin unpacks the cells in this order, so a change here has to be made there too.
 */
const ADMIN = ["Admin Email", "Admin First Name", "Admin Last Name"] as const;

function refuseNew(row: FileRow, noun: string): void {
  if (!row.before) row.refuse("", `Only districts and schools can be created here, no ${noun}.`);
}

/** Whoever has an address there gets in, so it is asked for with a new school. They hear of it once all is written. */
function takeAdmin(
  { service }: Work,
  row: FileRow,
  role: "org_admin" | "district_admin",
): { apply: () => void } {
  const [admin_email, admin_first_name, admin_last_name] = ADMIN.map((column) => row.take(column) ?? "");
  // Without an address there is nobody to add, and names typed beside it have no effect.
  if (!admin_email) return { apply: () => {} };
  return {
    apply() {
      const admins = [
        { admin_email, admin_first_name: admin_first_name!, admin_last_name: admin_last_name! },
      ];
      // The administrators are added first, as the invitations are made from what addAdmins
      // returns.
      inviteAdmins(service, addAdmins(service, admins, role, row.id), role);
    },
  };
}

function takeName({ db }: Work, row: FileRow, column: string): string {
  const name = row.take(column);
  // A name of 230 characters is cut to its first 200. The blocked words below are looked for in
  // the whole text as it was taken, before the cut.
  row.name = row.value(column).slice(0, 200);
  if (!row.name) row.refuse(column, "Please enter a name.");
  if (name && hasBlockedWord(db, "default_bad_words", name)) {
    row.refuse(column, "This name has words that don't belong in a classroom.");
  }
  return row.name;
}

const person: DataKind = {
  ...{ noun: "person", idKind: "person" },
  columns: ["person_id", "First Name", "Last Name", "Email", "Student ID"],

  cells({ db }, id) {
    const row = db.get<PersonRow>("SELECT * FROM person WHERE person_id = @id", { id });
    // A missing student ID is shown as an empty cell, and apply turns an empty cell back into
    // null.
    return row && { ...personCells(row), "Student ID": row.org_person_id ?? "" };
  },

  judge({ service, db, session }, row) {
    refuseNew(row, "people");
    // The rest needs an existing account. A new row has just been refused and gets no apply from
    // here.
    if (!row.before) return;
    const names = takeNames({ service }, row);
    const studentId = row.take("Student ID");
    const email = takeEmail(
      { service, adminId: session.personId },
      row,
      "This address belongs to somebody else.",
    );
    // Whoever has the address has the account.
    const isOfStaff = rolesOf(db, row.id).some((role) => role === "admin" || role === "support");
    // This holds back a change of address alone: if takeEmail gives undefined, the row isn't
    // refused here, whoever uploads it.
    if (email !== undefined && isOfStaff && !managesStaff(db, session.personId)) {
      row.refuse("Email", "This account belongs to Kivora's staff.");
    }
    row.apply = () => {
      // Undefined leaves the number as it is, an empty text clears it to null, and "42" is stored
      // as "42".
      const more = studentId === undefined ? {} : { org_person_id: studentId || null };
      savePerson(service, row, names, email, more);
    };
  },
};

/** As schools change them, each within its own school. */
const schoolClass: DataKind = {
  ...{ noun: "class of a school", idKind: "class" },
  columns: ["class_id", ...COLUMNS.class.slice(1)],

  cells: (work, id) => MODELS.class.cells(schoolOfClass(work, id), id),

  judge(work, row) {
    refuseNew(row, "classes");
    if (row.before) MODELS.class.judge(schoolOfClass(work, row.id), row);
  },
};

/**
 * The class itself tells which school the model works in, as one file may hold classes of several
 * schools. The administrator is the member of staff whose session it is.
 */
function schoolOfClass({ service, db, session }: Work, id: string) {
  const row = db.get<{ org_id: string | null }>("SELECT org_id FROM class WHERE class_id = @id", { id });
  return { service, orgId: row?.org_id ?? "", adminId: session.personId };
}

/**
 * Leads from the column headings to the fields of the table. The order here is also the order of
 * the columns in the file.
 */
const RECORD = { Street: "street", City: "city", State: "state", ZIP: "zip", Country: "country" } as const;

const schoolRecord: DataKind = {
  ...{ noun: "school record", idKind: "school" },
  columns: ["school_record_id", "School Name", ...Object.keys(RECORD)],

  cells({ db }, id) {
    const row = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @id", { id });
    // The texts are put together before it is known whether the record exists, hence the "?."; for
    // an unknown id they are thrown away.
    const texts = Object.entries(RECORD).map(([column, field]) => [column, row?.[field] ?? ""]);
    return row && { "School Name": row.name, ...Object.fromEntries(texts) };
  },

  judge(work, row) {
    refuseNew(row, "school records");
    const name = takeName(work, row, "School Name");
    // Called for its effect on the row; the texts themselves are read with value further down.
    for (const column of Object.keys(RECORD)) row.take(column);
    if (!row.value("Country")) row.refuse("Country", "Please enter a country.");
    // Each text is cut to 100 characters. This happens while judging, so apply writes just what
    // was worked out here.
    const texts = Object.entries(RECORD).map(([column, field]) => [field, row.value(column).slice(0, 100)]);
    row.apply = () =>
      work.db.put("school_record", { school_record_id: row.id, name, ...Object.fromEntries(texts) });
  },
};

const school: DataKind = {
  ...{ noun: "school", idKind: "org" },
  columns: ["org_id", "School Name", "District ID", "Domains", ...ADMIN],

  cells({ db }, id) {
    const row = db.get<{ name: string; district_id: string | null; domains: string | null }>(
      `SELECT name, district_id, json_extract(settings, '$.valid_domains') AS domains FROM org
       WHERE org_id = @id`,
      { id },
    );
    // SQLite hands the list over as JSON text, or null if the settings have none, which then
    // counts as an empty list. Two domains a.org and b.org become the cell "a.org b.org", which
    // takeDomains can split again.
    const domains = JSON.parse(row?.domains ?? "[]") as string[];
    return (
      row && {
        ...{ "School Name": row.name, "District ID": row.district_id ?? "", Domains: domains.join(" ") },
      }
    );
  },

  judge(work, row) {
    const { service, db } = work;
    const name = takeName(work, row, "School Name");
    const district_id = row.take("District ID");
    if (district_id && !db.has("SELECT 1 FROM district WHERE district_id = @district_id", { district_id })) {
      row.refuse("District ID", "There is no such district.");
    }
    const valid_domains = takeDomains(row);
    const admin = takeAdmin(work, row, "org_admin");
    // Only a new school has to bring a domain and an administrator with it.
    if (!row.before) {
      row.note("", "New school");
      if (!row.value("Domains")) row.refuse("Domains", "A school needs at least one valid domain.");
      if (!row.value("Admin Email")) row.refuse("Admin Email", "Please add at least 1 admin");
    }
    row.apply = () => {
      // A new school needs its row first, as the update below changes only a row that exists.
      // Rosters and administrators follow once the school is complete.
      if (!row.before) db.put("org", { org_id: row.id, name, create_date: service.now() });
      // json_patch merges the changes into the settings and leaves the other settings alone.
      // JSON.stringify drops an undefined valid_domains, so the patch is then {} and the old
      // domains stay; a list replaces the old one as a whole.
      db.run(
        `UPDATE org SET name = @name, district_id = @district_id, settings = json_patch(settings, @changes)
         WHERE org_id = @id`,
        {
          ...{ id: row.id, name, district_id: row.value("District ID") || null },
          changes: JSON.stringify({ valid_domains }),
        },
      );
      // This goes by what take returned, while the update above reads the cell with value.
      if (district_id) connectRosters(service, district_id);
      admin.apply();
    };
  },
};

function takeDomains(row: FileRow): string[] | undefined {
  const typed = row.take("Domains");
  // Undefined has to stay apart from an empty list, as it is what keeps the domains in apply.
  if (typed === undefined) return undefined;
  try {
    // Spaces, commas and semicolons all separate, so "a.org, b.org;c.org" gives three domains. The
    // filter drops the empty pieces that separators at either end leave behind.
    return typed
      .split(/[\s,;]+/)
      .filter(Boolean)
      .map(checkedDomain);
  } catch (error) {
    // The first domain that is refused ends the list and becomes an error of this row, so the
    // other rows can still be imported.
    if (!(error instanceof ServiceError)) throw error;
    row.refuse("Domains", `${error.errorDict.error_title} ${error.errorDict.error_message}`);
    return undefined;
  }
}

const district: DataKind = {
  ...{ noun: "district", idKind: "district" },
  columns: ["district_id", "District Name", ...ADMIN],

  cells({ db }, id) {
    const row = db.get<{ name: string }>("SELECT name FROM district WHERE district_id = @id", { id });
    return row && { "District Name": row.name };
  },

  judge(work, row) {
    const { service, db } = work;
    const name = takeName(work, row, "District Name");
    const admin = takeAdmin(work, row, "district_admin");
    // Unlike a new school, a new district isn't refused for want of an administrator.
    if (!row.before) row.note("", "New district");
    row.apply = () => {
      // The creation date is set for a new district alone; a rename doesn't touch it.
      if (row.before)
        db.run("UPDATE district SET name = @name WHERE district_id = @id", { id: row.id, name });
      else db.put("district", { district_id: row.id, name, create_date: service.now() });
      admin.apply();
    };
  },
};

/** By the beginning of their ids. */
export const KINDS: Record<string, DataKind> = {
  ...{ person, class: schoolClass, school: schoolRecord, org: school, district },
};
