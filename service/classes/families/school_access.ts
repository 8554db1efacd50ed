/*
 * Gives a school a CSV table of its students, their connected family members and a link to invite
 * more. It takes two requests: the first has a link mailed, the second opens that link and gets
 * the table. The table is written by a generator, one piece for each class, so a large school
 * never has to be held in memory as one text here.
 */
import { mailTable, useTableLink } from "../../accounts/mailed_tables";
import { csvLine, csvReply } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { nextTurn } from "../../pauses";
import type { PersonSession } from "../../rights";
import { classCode } from "../../people/class_codes";
import { orgRow, type OrgRow } from "../../people/rows";
import type { Service } from "../../service";
import { familiesOfClass, isConnected } from "./families_of_class";

/** A table of the school's students with the link that connects a family member to each. It comes by mail. */
export function mailInviteLinks(request: ApiRequest<PersonSession>): void {
  // CSV is the only format, and anything else is refused before a mail goes out.
  if (request.parameters.text("format") !== "csv") throw refused("There is no such format.");
  mailTable(request, "family_invites", "/api/org/bulk_family_invite_links/download", {
    subject: "Your families and their invitation links",
    text: "Download the families of all students in your school, and their invitation links, with the link below.",
  });
}

export function downloadInviteLinks(request: ApiRequest<PersonSession>): Response {
  const { service, db } = request;
  // Comes first because it yields the school: the request doesn't choose one. The name
  // "family_invites" has to be the same as in mailInviteLinks.
  const orgId = useTableLink(request, "family_invites");
  const org = orgRow(db, orgId)!;
  return csvReply(`${org.name} Family Invites`, linesOf(service, org));
}

/** Class by class, so that others are answered meanwhile. */
async function* linesOf(service: Service, { org_id, name }: OrgRow): AsyncGenerator<string> {
  const { db, pageOrigin } = service;
  // The first character tells spreadsheets that names may hold any letter.
  yield `\uFEFF${csvLine(["School", "Class", "Student", "Connected Family Members", "Family Invite Link"])}`;
  // Archived classes are left out. A student who is in two classes gets a row in each.
  const classes = db.all<{ class_id: string; class_name: string }>(
    "SELECT class_id, class_name FROM class WHERE org_id = @org_id AND archive_date IS NULL ORDER BY counted(folded(class_name))",
    { org_id },
  );
  for (const { class_id, class_name } of classes) {
    // Waits between the transactions, not within one. So each class is consistent in itself, but a
    // change made meanwhile can show in later classes.
    await nextTurn();
    // Families and students are read in the same transaction, so every student found here has an
    // entry in the map. A class without students adds an empty text and no row.
    yield db.transaction(() => {
      const families = familiesOfClass(db, class_id);
      const students = db.all<{ person_id: string; display_name: string }>(
        `SELECT person_id, display_name FROM class_student JOIN person USING (person_id)
         WHERE class_id = @class_id AND is_sample = 0
         ORDER BY folded(display_name)`,
        { class_id },
      );
      return students
        .map(({ person_id, display_name }) => {
          // Those who wait for approval aren't listed. Two connected members share one cell,
          // parted by a semicolon.
          const members = families.get(person_id)!.members.filter(isConnected);
          // Made for this student in this class, without the giver_id that the printed handouts
          // pass along.
          const { code } = classCode(service, "family", class_id, { person_id });
          return csvLine([
            ...[name, class_name, display_name, members.map((member) => member.display_name).join("; ")],
            `${pageOrigin}/#/family_invite/class_code_signup?data=${code}`,
          ]);
        })
        .join("");
    });
  }
}
