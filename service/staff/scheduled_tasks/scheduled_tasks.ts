/*
 * Lets staff run by hand the jobs that otherwise wait for the clock. `runScheduledTask` picks the
 * job by its typed name and reads the typed JSON into parameters of its own, which replace those
 * of the request. The job therefore sees only what was typed for it, along with the session and
 * database of the caller. It returns one message for each thing done, or none if there was nothing
 * to do.
 */
import { noteDeed } from "../../core/deeds";
import { refused } from "../../http/errors";
import { Parameters } from "../../http/parameters";
import { askTeachers } from "../../people/families/requests";
import { personRow } from "../../people/rows";
import { mailDistrictReport, mailSchoolReport } from "../../schools/district/activity_report";
import { mailVerification } from "../mail_tests/verification_mail";
import type { StaffRequest } from "../rights";

/** Answers what it has done. The parameters of the request are those that were typed. */
type Job = (request: StaffRequest) => string[];

/** What this service does of all that a Kivora for many schools does by the clock. */
const JOBS: Partial<Record<string, Job>> = {
  unapproved_parents({ service, db, parameters }) {
    // The ids travel as one JSON value that `json_each` spreads into rows, so the SQL stays the
    // same for one class or twenty. Each row found is one parent, child and class, so the same
    // parent can turn up several times.
    const waiting = db.all<{ classId: string; parentId: string; studentId: string }>(
      `SELECT class_id AS classId, parent_id AS parentId, child_id AS studentId
       FROM class_student JOIN family ON child_id = person_id
       WHERE class_id IN (SELECT value FROM json_each(@classIds)) AND approved = 0`,
      { classIds: JSON.stringify(parameters.list("class_id")) },
    );
    for (const place of waiting) askTeachers(service, place);
    return waiting.map(({ classId, parentId }) => `Asked the teachers of ${classId} about ${parentId}.`);
  },

  account_verification_emails({ service, db, parameters }) {
    return parameters.list("teacher_ids").map((id) => {
      const row = personRow(db, id);
      // An id without a person ends here too, as the missing row has no address either.
      if (!row?.email) return `${id} has no email address.`;
      if (row.email_verified) return `${id} has confirmed the address already.`;
      mailVerification(service, { ...row, email: row.email }, true);
      return `Asked ${id} to confirm the address.`;
    });
  },

  student_activity_report(request) {
    const id = request.parameters.text("district_or_org_id");
    const isDistrict = id.startsWith("district.");
    // The reports look for different names, so the id is put under the one that fits: "district.x"
    // becomes `district_id`, anything else `org_id`. The dates and addresses that were typed are
    // not passed on.
    const parameters = new Parameters([[isDistrict ? "district_id" : "org_id", id]]);
    (isDistrict ? mailDistrictReport : mailSchoolReport)({ ...request, parameters });
    return [
      `The report of ${id} is in your mail. Its links work for you alone.`,
      "It always comes to you, and tells of the last seven days: other dates and addresses change nothing.",
    ];
  },
};

export function runScheduledTask(request: StaffRequest): { debug_messages: string[] } {
  const { parameters } = request;
  const type = parameters.text("test_type");
  const param = readParam(parameters.text("param"));
  // A plain lookup would also find inherited names such as "constructor", which are no jobs.
  const job = Object.hasOwn(JOBS, type) ? JOBS[type] : undefined;
  if (!job) {
    return {
      debug_messages: [`This service doesn't do "${type}". It does: ${Object.keys(JOBS).join(", ")}.`],
    };
  }
  // The deed is noted after the job has returned. A job that throws leaves no note from here, and
  // neither does an unknown name.
  const done = job({ ...request, parameters: param });
  noteDeed(request, type, "was run");
  return { debug_messages: done.length ? done : ["There was nothing to do."] };
}

function readParam(text: string): Parameters {
  try {
    // Ids are pasted, often with a space.
    const param = JSON.parse(text, (_, value: unknown) => (typeof value === "string" ? value.trim() : value));
    // `Object.entries` throws on null, which the `catch` turns into the same refusal as a fault in
    // the JSON. An empty object is accepted and gives no parameters.
    return new Parameters(Object.entries(param as object));
  } catch (error) {
    throw refused("The parameters are no valid JSON.", (error as Error).message);
  }
}
