/*
 * Takes a school's skills from a CSV file in two stages. An upload checks the file, counts what
 * would change, and keeps the file with a row in skills_upload. The import finds that row, marks
 * it as begun and starts a task, which reads the kept file again and writes the skills. Both
 * stages read through readSkills and skillsIn, so the counts and the writing follow the same
 * rules. Skills are told apart by their codes, without regard to case.
 */
import { readFile } from "node:fs/promises";
import { importRows, normalizeFieldName, type ImportTable } from "../../../src/core/shared/csv/import_table";
import { decodeCsv } from "../../../src/core/shared/csv/read_csv";
import { openSkills, skillFaults } from "../../../src/core/shared/csv/skills";
import type { ImportStarted, SkillsUpload } from "../../../src/core/records/school_imports";
import type { Tables } from "../../database/tables";
import { orgInfo } from "../present_school";
import { inSlices, writeInSlices } from "../../core/slices";
import { startTask, taskKind, WAITS_FOR } from "../../core/tasks";
import { holdFile, pathOf } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { fileIn, readForm } from "../../http/form_file";
import { newId } from "../../ids";
import { keepBytes } from "../../files/unused_files";
import type { SkillRow } from "../../journal/skills";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { GRADE_LEVELS } from "../../people/class_settings";
import type { Service } from "../../service";
import { refuseSecondImport, runImport, setImportStatus } from "../import_status";

const MOST_BYTES = 20_000_000;
const STATUS = "skills_import_status_code";
const LONGEST_TEXT = 1000;

type UploadRow = Tables["skills_upload"];

interface ImportParam {
  csv_s3_id: string;
}

interface Counts {
  created: number;
  updated: number;
}

/** Checks the file, and keeps it until the administrator has decided. */
export async function uploadSkills(request: ApiRequest<PersonSession>): Promise<{ result: SkillsUpload }> {
  const { service, db, session, context } = request;
  const orgId = administeredSchool(request);
  const bytes = await fileIn(await readForm(context, MOST_BYTES), "file");
  if (!bytes) throw refused("This file is empty.", "Please choose another one.");
  const { table, errors } = await readSkills(bytes);
  const csvId = await keepBytes(request, "csv", bytes);
  holdFile(db, csvId);
  // The file may go after the same span in which importSkills accepts it.
  db.put("unused_file", { name: csvId, remove_date: service.now() + WAITS_FOR });
  // A file with errors is recorded, too, but as invalid, and importSkills refuses it.
  db.put("skills_upload", {
    csv_s3_id: csvId,
    org_id: orgId,
    person_id: session.personId,
    create_date: service.now(),
    is_valid: !errors.length,
  });
  const known = skillsByCode(service, orgId);
  // With errors both counts are 0. Otherwise 12 codes of which 5 are known give 7 new and 5
  // updated.
  const codes = table && !errors.length ? skillsIn(table).map(({ code }) => code!.toLowerCase()) : [];
  const num_updated_skills = codes.filter((code) => known.has(code)).length;
  const counts = { num_new_skills: codes.length - num_updated_skills, num_updated_skills };
  return { result: { csv_s3_id: csvId, counts, errors } };
}

/** Begins once for each file: whoever asks again gets the school as it is now. */
export function importSkills(request: ApiRequest<PersonSession>): ImportStarted {
  const { service, db, parameters, session } = request;
  const orgId = administeredSchool(request);
  const upload = db.get<UploadRow>("SELECT * FROM skills_upload WHERE csv_s3_id = @csvId", {
    csvId: parameters.text("csv_s3_id"),
  });
  // Another school, another person, a faulty file or one that is too old: all get the same answer
  // as a file that never was.
  const isTheirs =
    upload?.org_id === orgId &&
    upload.person_id === session.personId &&
    upload.is_valid &&
    upload.create_date > service.now() - WAITS_FOR;
  if (!isTheirs) throw gone("This file isn't there any more.", "Please choose it again.");
  // A date means that the import has begun, so a second request starts nothing.
  if (upload.import_date === null) {
    const { csv_s3_id } = upload;
    // All or nothing: if refuseSecondImport throws, the date stays empty and the same file can be
    // tried again later.
    db.transaction(() => {
      refuseSecondImport(db, orgId, STATUS);
      setImportStatus(service, orgId, STATUS, "updating_skills");
      db.change("skills_upload", { csv_s3_id, import_date: service.now() });
      startTask(service, {
        personId: session.personId,
        param: { csv_s3_id },
        isMailed: true,
        work: writeSkills,
      });
    });
  }
  return { org: orgInfo(request) };
}

/** Finds each skill by its code. So after a restart it writes the same once more, and ends as if nothing had happened. */
const writeSkills = taskKind({
  name: "skills_import",

  async work(service, task): Promise<Counts> {
    const { db, now } = service;
    const { csv_s3_id } = JSON.parse(task.param) as ImportParam;
    const { org_id, import_date } = db.get<UploadRow>(
      "SELECT * FROM skills_upload WHERE csv_s3_id = @csv_s3_id",
      { csv_s3_id },
    )!;
    const counts: Counts = { created: 0, updated: 0 };
    return runImport(service, { orgId: org_id, field: STATUS }, async () => {
      const { table } = await readSkills(await readFile(pathOf(service, csv_s3_id)));
      const known = skillsByCode(service, org_id);
      await writeInSlices(db, skillsIn(table!), (skill) => {
        // With an import begun at 1000, a skill made at 900 counts as updated, but one made at
        // 1005 by a run that broke off still counts as created.
        const present = known.get(skill.code!.toLowerCase());
        // An import that broke off has added it.
        counts[present && present.create_date < import_date! ? "updated" : "created"] += 1;
        // A known skill keeps its id, school and date, and whatever the file has no column for; an
        // archived one comes back.
        db.put("skill", {
          ...(present ?? { skill_id: newId("skill"), org_id, create_date: now() }),
          ...skill,
          is_archived: false,
        });
      });
      return counts;
    });
  },

  mail({ pageOrigin }, { status, result }) {
    // After a failure there may be no result; the undefined counts aren't used in that text.
    const { created, updated } = JSON.parse(result ?? "{}") as Counts;
    return status === "SUCCEED"
      ? {
          subject: "Your skills import is complete",
          text: `New skills: ${created}. Updated skills: ${updated}.`,
          link: `${pageOrigin}/#/`,
        }
      : {
          subject: "Your skills import has failed",
          text: "Please import the same file again: skills that are there already are only updated.",
          link: `${pageOrigin}/#/`,
        };
  },
});

async function readSkills(bytes: Uint8Array): Promise<{ table?: ImportTable; errors: string[] }> {
  const rows: string[][] = [];
  try {
    // Whatever is thrown while decoding or splitting into rows becomes an entry in errors, so an
    // unreadable file gives callers no exception.
    await inSlices(importRows(decodeCsv(bytes)), (cells) => rows.push(cells));
  } catch (error) {
    return { errors: [(error as Error).message] };
  }
  const opened = openSkills(rows);
  if (!opened.table) return opened;
  // Faults come along with the table, so callers have to look at errors, not at whether there is a
  // table.
  const errors: string[] = [];
  await inSlices(skillFaults(opened.table, GRADE_LEVELS), (faults) => errors.push(...faults));
  return { table: opened.table, errors };
}

type SkillTexts = Partial<
  Pick<SkillRow, "name" | "code" | "grade_level" | "subject" | "category" | "description">
>;

/** What the rows say. A column that the file lacks changes nothing. */
function skillsIn({ columns, rows }: ImportTable): SkillTexts[] {
  const fields = columns.map(normalizeFieldName);
  return rows.flatMap((cells) => {
    const skill: Record<string, string> = {};
    // "quick_code" and "code" land in the same place. A cell missing from a short row becomes
    // empty text, and unlike a missing column that does overwrite. Rows without a code are dropped
    // below.
    for (const [place, field] of fields.entries()) {
      if (field)
        skill[field === "quick_code" ? "code" : field] = (cells[place] ?? "").trim().slice(0, LONGEST_TEXT);
    }
    if (!skill.code) return [];
    // Needs a grade_level column, or this throws. Case is evened out: "ALL" becomes "All".
    const grade = skill.grade_level!.toLowerCase();
    return {
      ...skill,
      grade_level: [...GRADE_LEVELS, "All"].find((level) => level.toLowerCase() === grade)!,
    };
  });
}

function skillsByCode({ db }: Service, orgId: string): Map<string, SkillRow> {
  // Archived skills are included, so an import finds them again. If two codes differ in case
  // alone, the later row wins.
  const rows = db.all<SkillRow>("SELECT * FROM skill WHERE org_id = @orgId AND code != ''", { orgId });
  return new Map(rows.map((row) => [row.code.toLowerCase(), row]));
}
