import { Readable } from "node:stream";
import { setImmediate } from "node:timers/promises";
import { startTask } from "../../core/tasks";
import { csvLine } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { offerFile } from "../../journal/item_files";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../school/administered_school";
import { classCode } from "../../school/class_codes";
import type { OrgRow } from "../../school/presenters";
import type { Service } from "../../service";
import { familiesOfClass, isConnected } from "./families_of_class";

/** A table of the school's students with the link that connects a family member to each. It comes by mail. */
export function mailInviteLinks({ service, db, parameters, session }: ApiRequest<PersonSession>): void {
  const orgId = administeredSchool({ db, parameters, session });
  const org = db.get<OrgRow>("SELECT * FROM org WHERE org_id = @orgId", { orgId });
  if (!org) throw new ServiceError(404, "This school no longer exists.");
  if (parameters.text("format") !== "csv") throw new ServiceError(400, "There is no such format.");
  startTask(service, {
    personId: session.personId,
    pollingInterval: 1,
    isMailed: true,
    param: { org_id: org.org_id },
    work: async () => ({
      download_url: await offerFile(service, session, "csv", Readable.from(linesOf(service, org))),
    }),
  });
}

/** Class by class, so that others are answered meanwhile. */
async function* linesOf(service: Service, { org_id, name }: OrgRow): AsyncGenerator<string> {
  const { db, pageOrigin } = service;
  // The first character tells spreadsheets that names may hold any letter.
  yield `\uFEFF${csvLine(["School", "Class", "Student", "Connected Family Members", "Family Invite Link"])}`;
  const classes = db.all<{ class_id: string; class_name: string }>(
    "SELECT class_id, class_name FROM class WHERE org_id = @org_id AND archive_date IS NULL ORDER BY class_name",
    { org_id },
  );
  for (const { class_id, class_name } of classes) {
    await setImmediate();
    yield db.transaction(() => {
      const families = familiesOfClass(db, class_id);
      const students = db.all<{ person_id: string; display_name: string }>(
        `SELECT person_id, display_name FROM class_member JOIN person USING (person_id)
         WHERE class_id = @class_id AND role = 'student' AND leave_date IS NULL AND is_sample = 0
         ORDER BY display_name COLLATE NOCASE`,
        { class_id },
      );
      return students
        .map(({ person_id, display_name }) => {
          const members = families.get(person_id)!.members.filter(isConnected);
          const { code } = classCode(service, "family", class_id, person_id);
          return csvLine([
            ...[name, class_name, display_name, members.map((member) => member.display_name).join("; ")],
            `${pageOrigin}/#/family_invite/class_code_signup?data=${code}`,
          ]);
        })
        .join("");
    });
  }
}
