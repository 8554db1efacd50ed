/*
 * Brings teachers to a school in two steps. transferSummary turns typed addresses into the
 * teachers found, with their present schools and classes, and changes nothing. transferTeachers
 * then takes the ids of those chosen and starts a job, which checks each teacher again, lists them
 * at the school and reports line by line.
 */
import type { TeacherTransfer } from "../../../src/core/records/support_tools";
import { writeInSlices } from "../../core/slices";
import { gone, refused } from "../../http/errors";
import { taughtSchools } from "../../people/roles";
import { personRow } from "../../people/rows";
import { hasProvenAddress, isTeacher, listTeacher, taughtClasses } from "../../people/listed_teachers";
import { schoolOf } from "../../schools/people/transfers";
import { noteDeed } from "../../core/deeds";
import { requestedSchool } from "../people/place_repairs";
import type { StaffRequest } from "../rights";
import { staffJob } from "./jobs";
import { foundByEmail, typedList } from "./typed_list";

export function transferSummary(request: StaffRequest): TeacherTransfer {
  const { db, parameters } = request;
  const { org_id, name } = requestedSchool(request);
  // Somebody who has the address but isn't a teacher drops out here, and so their address ends up
  // among the unknown ones.
  const teachers = foundByEmail(request).filter(({ person_id }) => isTeacher(db, person_id));
  if (!teachers.length) throw gone("No teacher has any of these addresses.");
  const found = new Set(teachers.map(({ email }) => email!.toLowerCase()));
  return {
    unknown_emails: typedList(parameters, "emails").filter((email) => !found.has(email.toLowerCase())),
    org: { org_id, name, valid_domains: schoolOf(db, org_id).domains },
    results: Object.fromEntries(
      teachers.map(({ person_id, email, display_name }) => [
        person_id,
        {
          email: email ?? "",
          name: display_name,
          current_orgs: taughtSchools(db, person_id).map((school) => school.name),
          num_classes: taughtClasses(db, person_id).length,
        },
      ]),
    ),
  };
}

const transferring = staffJob<{ org_id: string; name: string; ids: string[] }>({
  name: "transfer_teachers",
  subject: "The teachers were transferred",
  async work(job) {
    const { db, param } = job;
    const { org_id, name, ids } = param;
    const lines: string[] = [];
    await writeInSlices(db, ids, (id) => {
      const row = personRow(db, id);
      // The ids come from the request and time may have passed since, so the job relies on no
      // earlier check. Whoever fails one gets a line in the report, and the rest go on.
      if (!row || !isTeacher(db, id)) {
        lines.push(`Not transferred, as there is no such teacher: ${id}`);
        return;
      }
      // This has to come before listTeacher: with an unconfirmed address, nobody is placed at the
      // school.
      if (!hasProvenAddress(db, row)) {
        lines.push(`Not transferred, as the address isn't confirmed yet: ${row.email}`);
        return;
      }
      listTeacher(db, org_id, id);
      noteDeed(job, id, `teaches at ${org_id}`);
      lines.push(`${row.display_name} (${row.email}) is at ${name} now.`);
    });
    return lines.join("\n");
  },
});

/**
 * The ids are the keys under which transferSummary gives its results. Addresses aren't accepted
 * here.
 */
export function transferTeachers(request: StaffRequest): void {
  const { org_id, name } = requestedSchool(request);
  const ids = typedList(request.parameters, "teacher_ids");
  if (!ids.length) throw refused("Please choose teachers.");
  transferring(request, { org_id, name, ids });
}
