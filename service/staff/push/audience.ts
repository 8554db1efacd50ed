/*
 * Turns either a set of filters or an uploaded list of addresses into the recorded audience of a
 * push. The request half checks the payload and the filters or file, then starts a background task
 * whose only input is a JSON param. The task half reads that param back, looks up the people,
 * keeps those with the payload's role and writes a `push_recipient` row for each under its own
 * task id. That id is what the statistics and the sending later ask for, and the same people are
 * offered as a CSV file.
 */
import { readFile } from "node:fs/promises";
import { Readable } from "node:stream";
import { decodeCsv } from "../../../src/core/shared/csv/read_csv";
import type { PushAudience, PushPayload, PushPerson } from "../../../src/core/records/staff_push";
import type { TaskInfo } from "../../../src/core/records/tasks";
import { inSlices, writeInSlices } from "../../core/slices";
import { startTask, taskKind } from "../../core/tasks";
import { csvLine } from "../../files/csv";
import { pathOf } from "../../files/stored_files";
import { refused } from "../../http/errors";
import { fileIn, readForm } from "../../http/form_file";
import { keepBytes, offerFile } from "../../files/unused_files";
import type { RoleName } from "../../../src/core/records/account";
import { rolesOf } from "../../people/roles";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { readConstraints } from "./constraints";
import { requestedPayload } from "./payload";

const MOST_BYTES = 30_000_000;
const MOST_NAMED = 50;

/** What the task was started with. */
export interface AudienceParam {
  payload: PushPayload;
  constraints?: string;
  /** The stored file of addresses. */
  file?: string;
}

/** Begins to write down who gets a push. */
export async function generateAudience(request: StaffRequest): Promise<TaskInfo> {
  const { service, session, context } = request;
  const payload = requestedPayload(request);
  const form = await readForm(context, MOST_BYTES);
  const constraints = form.get("filters_in_json");
  const param: AudienceParam = { payload };
  if (typeof constraints === "string") {
    // The result is dropped on purpose: this call refuses bad filters while the sender still waits
    // for the reply. The task parses the same text again.
    readConstraints(constraints);
    param.constraints = constraints;
  } else {
    // A file counts only when the form has no filters as text. The param is JSON, so it carries
    // what `keepBytes` returns instead of the bytes.
    const bytes = await fileIn(form, "file");
    if (!bytes) throw refused("This file is empty.", "Please choose another one.");
    param.file = await keepBytes(request, "csv", bytes);
  }
  return startTask(service, {
    personId: session.personId,
    param: { ...param },
    pollingInterval: 1,
    work: AUDIENCE,
  });
}

export const AUDIENCE = taskKind({
  name: "staff.push_audience",

  async work(service, { task_info_id, person_id: personId, param }): Promise<PushAudience> {
    const { db } = service;
    const { payload, constraints, file } = JSON.parse(param) as AudienceParam;
    const messages: string[] = [];
    let people: PushPerson[];
    if (file) {
      const found = await findByEmail(service.db, decodeCsv(await readFile(pathOf(service, file))));
      people = found.people;
      if (found.unknown.length) messages.push(`Nobody has these addresses: ${listed(found.unknown)}`);
    } else {
      // `constraints` is set here, because `generateAudience` fills in one of the two and has
      // refused an empty filter text.
      const { sql, values } = readConstraints(constraints!);
      people = db.all<PushPerson>(
        `SELECT person_id, email, first_name, last_name FROM person WHERE ${sql} ORDER BY person_id`,
        values,
      );
    }
    const lines = [csvLine(["Person ID", "Email", "First Name", "Last Name"])];
    let others = 0;
    const write = ({ person_id, email, first_name, last_name }: PushPerson) => {
      const roles = rolesOf(db, person_id);
      // Holding the role among others is enough. A teacher who is also a parent passes for
      // "teacher" and for "parent", and gets the app "rozoruviv" both times, since not every role
      // is "parent". An empty list of roles would satisfy `every`, but it never gets past this
      // check.
      if (!roles.includes(payload.user_role as RoleName)) {
        others += 1;
        return;
      }
      const app = roles.every((role) => role === "parent") ? "parent" : "rozoruviv";
      db.put("push_recipient", { task_info_id, person_id, app });
      lines.push(csvLine([person_id, email ?? "", first_name, last_name]));
    };
    await writeInSlices(db, people, write);
    if (others) messages.push(`Left out, as they have another role than "${payload.user_role}": ${others}`);
    // The heading is the first line, so 3 lines mean 2 recipients.
    const recipients = lines.length - 1;
    noteDeed({ db, service, session: { personId } }, task_info_id, `was made for a push to ${recipients}`);
    const url = await offerFile({ service }, "csv", Readable.from(lines));
    return { s3_url: `${url}?save_as=Push%20audience`, messages: messages.join("\n") };
  },

  mail: (_service, { task_info_id, status }) => ({
    subject: status === "SUCCEED" ? "Your push can be sent" : "Your push could not be prepared",
    text: `Task Info Id: ${task_info_id}`,
  }),
});

async function findByEmail(db: StaffRequest["db"], text: string) {
  // Keyed by person, so an address listed twice yields one recipient, in the place where it first
  // stood. Unknown addresses are not merged.
  const people = new Map<string, PushPerson>();
  const unknown: string[] = [];
  const find = (email: string) => {
    const person = db.get<PushPerson>(
      "SELECT person_id, email, first_name, last_name FROM person WHERE email = @email",
      { email },
    );
    if (person) people.set(person.person_id, person);
    else unknown.push(email);
  };
  // One address per line, with blank lines and outer spaces dropped. A heading such as "Email" is
  // looked up like the rest and ends among the unknown.
  const addresses = text
    .split(/[\r\n]+/)
    .map((line) => line.trim())
    .filter(Boolean);
  await inSlices(addresses, find);
  return { people: [...people.values()], unknown };
}

function listed(entries: string[]): string {
  // For 53 entries this is 3: fifty are listed, then "and 3 more". Up to 50 entries it is zero or
  // negative, and nothing is added.
  const others = entries.length - MOST_NAMED;
  return entries.slice(0, MOST_NAMED).join(", ") + (others > 0 ? ` and ${others} more` : "");
}
