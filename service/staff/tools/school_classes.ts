/*
 * Takes classes out of a school or moves them to another, and settles what becomes of their
 * students' places there. The exported functions check the request and answer at once; the staff
 * jobs then do the writing and return the text that reports on it. Both ways meet in
 * letStudentsGo, which archives places at the school that was left. It has to run after the class
 * row has changed, since it asks which classes the school still has.
 */
import { writeInSlices } from "../../core/slices";
import { gone, overtaken, refused } from "../../http/errors";
import { classRow } from "../../people/rows";
import { noteDeed } from "../../core/deeds";
import type { Service } from "../../service";
import { requestedSchool } from "../people/place_repairs";
import type { StaffRequest } from "../rights";
import { staffJob } from "./jobs";
import { typedList } from "./typed_list";

const removing = staffJob<{ class_id: string; org_id: string; removesStudents: boolean }>({
  name: "remove_class",
  subject: "The class has left its school",
  work(job) {
    const { service, db, param } = job;
    const { class_id, org_id, removesStudents } = param;
    db.transaction(() => {
      // This comes before letStudentsGo: while the class still named the school, it would count as
      // one of the school's classes and keep each of its own students listed there.
      db.run("UPDATE class SET org_id = NULL WHERE class_id = @class_id AND org_id = @org_id", {
        class_id,
        org_id,
      });
      if (removesStudents) letStudentsGo(service, class_id, org_id);
      noteDeed(job, class_id, `left ${org_id}${removesStudents ? " with its students" : ""}`);
    });
    return `${classRow(db, class_id)?.class_name ?? class_id} belongs to no school now.`;
  },
});

export function removeClass(request: StaffRequest): void {
  const { db, parameters } = request;
  const { org_id, name } = requestedSchool(request);
  const row = classRow(db, parameters.text("class_id").trim());
  if (!row) throw gone("There is no class with this id.");
  // A class that exists but is at another school, or at none, is a conflict and not an unknown id.
  if (row.org_id !== org_id) throw overtaken(`${row.class_name} isn't a class of ${name}.`);
  removing(request, { class_id: row.class_id, org_id, removesStudents: parameters.flag("remove_students") });
}

/**
 * The school archives the students of a class that has left it, but for those who are in another of its classes, which hasn't
 * ended before this one. They are as good as new in this one: from now on it looks after them.
 */
function letStudentsGo({ db, now }: Service, class_id: string, org_id: string): void {
  const values = { class_id, org_id, now: now() };
  // 9e99 stands in for the missing archive date of an open class, so that it ranks as the latest.
  // If the class that left was archived at 500, another archived at 400 doesn't keep the student
  // (400 < 500), but an open one does. If the one that left is open, only another open one does.
  db.run(
    `UPDATE org_student SET archive_date = @now
     WHERE org_id = @org_id AND archive_date IS NULL
       AND person_id IN (SELECT person_id FROM class_student WHERE class_id = @class_id)
       AND NOT EXISTS (SELECT 1 FROM class_student JOIN class USING (class_id)
         WHERE class_student.person_id = org_student.person_id AND org_id = @org_id
           AND ifnull(archive_date, 9e99) >= (SELECT ifnull(archive_date, 9e99) FROM class WHERE class_id = @class_id))`,
    values,
  );
  // This renews the date for all current students of the class, whether or not their place was
  // archived above.
  db.run(
    `UPDATE class_member SET join_date = @now
     WHERE class_id = @class_id AND role = 'student' AND leave_date IS NULL`,
    values,
  );
}

const transferring = staffJob<{ ids: string[]; from?: string; to: string; name: string }>({
  name: "transfer_classes",
  subject: "The classes were transferred",
  async work(job) {
    const { service, db, param } = job;
    const lines: string[] = [];
    await writeInSlices(db, param.ids, (id) => {
      // The class is read again here, as it may have changed since the request. One that doesn't
      // fit gets its line in the report, and the others still go on.
      const row = classRow(db, id);
      // A class that is at the target already is reported as being there, but is neither moved nor
      // noted again.
      const isThere = row?.org_id === param.to;
      // Without a from, the comparison is with null: a class of no school passes, and one that
      // belongs to any school but the target is turned down.
      if (!row || (!isThere && row.org_id !== (param.from ?? null))) {
        const reason = row ? `it belongs to ${row.org_id ?? "no school"}` : "there is no such class";
        lines.push(`Not transferred, as ${reason}: ${id}`);
        return;
      }
      if (!isThere) {
        moveClass(service, id, param);
        noteDeed(job, id, `moved from ${param.from ?? "no school"} to ${param.to}`);
      }
      lines.push(`${row.class_name} is at ${param.name} now.`);
    });
    return lines.join("\n");
  },
});

export function transferClasses(request: StaffRequest): void {
  const { parameters } = request;
  const { org_id: to, name } = requestedSchool(request, "to_org_id");
  const from = parameters.has("from_org_id") ? requestedSchool(request, "from_org_id").org_id : undefined;
  const ids = typedList(parameters, "class_ids");
  if (!ids.length) throw refused("Please name the classes.");
  transferring(request, { ids, from, to, name });
}

/**
 * The steps build on each other: the class changes schools, its students get a place at the new
 * one, or their archived place back, and only then does the old school let them go. Sample
 * students get no place. Last, a student's number is cleared if another person with a place at the
 * new school has it, even an archived one.
 */
function moveClass(service: Service, class_id: string, { from, to }: { from?: string; to: string }): void {
  const { db, now } = service;
  db.change("class", { class_id, org_id: to, move_date: now() });
  db.run(
    `INSERT INTO org_student (org_id, person_id, display_name)
       SELECT @to, person_id, display_name FROM class_student JOIN person USING (person_id)
       WHERE class_id = @class_id AND NOT is_sample
       ON CONFLICT DO UPDATE SET archive_date = NULL`,
    { class_id, to },
  );
  if (from) letStudentsGo(service, class_id, from);
  // Numbers are the schools' own: somebody there may have the same.
  db.run(
    `UPDATE person SET org_person_id = NULL
     WHERE person_id IN (SELECT person_id FROM class_student WHERE class_id = @class_id)
       AND EXISTS (SELECT 1 FROM person AS other CROSS JOIN org_student USING (person_id)
         WHERE other.org_person_id = person.org_person_id AND org_id = @to AND other.person_id != person.person_id)`,
    { class_id, to },
  );
}
