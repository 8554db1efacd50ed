/*
 * Drives the export, preview and import of a school's CSV files through the HTTP API of one test
 * service. A file goes through two steps: upload stores it and yields a preview, and the import
 * then carries that preview out. Both run in the background, so the helpers wait for
 * service.running before they look at results. The tests share one database and one outbox and
 * depend on their order: the first turns Room 12 into Room 14, for example, and later ones expect
 * that name. A test that takes away a role or archives somebody others need has to put that back.
 */
import { expect, test } from "vitest";
import type {
  BulkUpdateArtifact,
  BulkUpdateDetail,
  BulkUpdateModelType,
} from "../../../src/core/records/bulk_update";
import { DEMO } from "../../people/demo";
import { personRow } from "../../people/rows";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const admin = kivora.as(DEMO.schoolAdmin);
/**
 * A second administrator of the same school, for the tests in which two people work on it at once.
 */
const district = kivora.as(DEMO.districtAdmin);
const org_id = DEMO.school;
// Signs in with Google.
db.run("UPDATE person SET password_hash = NULL WHERE person_id = @id", { id: DEMO.family2 });

/**
 * Once the promises in service.running have settled the task is over, so a single poll is enough.
 * The caller is the one who started the task.
 */
async function ended(task_info_id: string, caller = admin) {
  await Promise.all(service.running);
  return (await caller.get("/api/task_info/poll", { task_info_id })).response;
}

/** The lines of a file as people see it. */
async function download(model_type: BulkUpdateModelType, include_archived = false): Promise<string[]> {
  const params = { org_id, model_type, include_archived };
  const { response } = await admin.get("/api/org/download_bulk_data_csv", params);
  const { download_url } = (await ended(response.task_info_id)).result;
  const text = await (await fetch(download_url)).text();
  // Dropping empty pieces removes what follows a final line break, so the first element is the
  // header and the others are rows.
  return text.replace("\uFEFF", "").split("\r\n").filter(Boolean);
}

/**
 * Takes bytes as well as text, for files that aren't UTF-8. Nothing is imported yet: the result
 * has the preview, the id of its task, and under "file" the parameters with which the import finds
 * the upload again.
 */
async function upload(model_type: BulkUpdateModelType, file: string | Uint8Array, caller = admin) {
  const body = new FormData();
  body.set("file", new Blob([file as BlobPart]), "data.csv");
  const path = `/api/org/upload_bulk_updater_csv?org_id=${org_id}&model_type=${model_type}`;
  const { response, error_dict } = await (await caller.fetch(path, { method: "POST", body })).json();
  // Only a refused request throws. Faults inside the file arrive as errors of the preview.
  if (error_dict) throw new Error(error_dict.error_title);
  const { csv_s3_id, task_info_id } = response.result;
  const { artifact_data } = await ended(task_info_id, caller);
  // The artifacts are keyed by a name that the tests don't need, so the first value is taken.
  const [preview] = Object.values(artifact_data) as [BulkUpdateArtifact];
  return { preview, task_info_id, file: { org_id, model_type, csv_s3_id } };
}

/**
 * Uploads and imports in one go without looking at the preview. Rows with faults are left out by
 * the import, and the reply is "OK" all the same, so a test that cares about faults has to use
 * upload or read the mail.
 */
async function change(model_type: BulkUpdateModelType, file: string, options = {}) {
  const { file: params } = await upload(model_type, file);
  const reply = await admin.post("/api/org/import_bulk_updater_csv", { ...params, ...options });
  expect(reply.outcome).toBe("OK");
  // "OK" only says that the import has been accepted. Without this wait the next query could run
  // before the changes are written.
  await Promise.all(service.running);
}

/**
 * Turns details into text that is easy to compare, such as "2 | Room 12 | Class Name changed to
 * Room 14". The field stands in where there is no object_name. Faults of the whole file have
 * neither row nor field, and join writes these as empty, which gives " |  | Unable to read CSV".
 */
const lines = (details: BulkUpdateDetail[] = []) =>
  details.map(({ row, object_name, field, message }) => [row, object_name ?? field, message].join(" | "));

test("a class is renamed by file, once, and a mail tells when it is done", async () => {
  const [header, ...classes] = await download("class");
  const room12 = classes.find((line) => line.startsWith(DEMO.room12))!;
  // The file holds just one of the classes. Those it leaves out are neither changed nor archived,
  // as the count of 0 deleted shows.
  const { preview, file } = await upload("class", [header, room12.replace("Room 12", "Room 14")].join("\n"));
  expect(preview.counts).toMatchObject({ error: 0, created: 0, updated: 1, deleted: 0 });
  // The header is row 1, so the first class is row 2, as a spreadsheet numbers them.
  expect(lines(preview.updates!.details)).toEqual(["2 | Room 12 | Class Name changed to Room 14"]);
  const name = () => db.get("SELECT class_name FROM class WHERE class_id = @id", { id: DEMO.room12 });
  // The preview has written nothing so far.
  expect(name()).toEqual({ class_name: "Room 12" });

  const { response } = await admin.post("/api/org/import_bulk_updater_csv", file);
  expect(response.org.import_status_code).toBe("csv_updating_classes");
  await Promise.all(service.running);
  expect(name()).toEqual({ class_name: "Room 14" });
  expect(service.outbox.to("schooladmin@kivora.test")).toMatchObject({
    subject: "Your class import is complete",
    text: "Updated: 1. Created: 0. Archived: 0.",
  });
  const mails = service.outbox.mails.length;
  // Sending the same import again, as a second click would, is answered without an error, but it
  // starts no work and sends no mail.
  const again = await admin.post("/api/org/import_bulk_updater_csv", file);
  expect(again.response.org.import_status_code).toBe("activated");
  expect(service.outbox.mails).toHaveLength(mails);
});

test("what comes back as it was downloaded changes nothing", async () => {
  // Two values that spreadsheets like to spoil: a number with leading zeros and a name that looks
  // like a formula.
  db.run("UPDATE person SET org_person_id = '00420', last_name = '=1+1' WHERE person_id = 'person.felix'");
  for (const type of ["class", "teacher", "student", "family", "skill", "lesson_restrictions"] as const) {
    const data = await download(type, true);
    expect(data.length).toBeGreaterThan(1);
    // Imitates what a spreadsheet does when it saves: 00420 becomes 420, and TRUE becomes true.
    // Neither may count as a change.
    const edited = data
      .join("\r\n")
      .replace("00420", "420")
      .replace(/TRUE|FALSE/g, (word) => word.toLowerCase());
    const { errors, warnings, updates } = (await upload(type, edited)).preview;
    // The type is part of the comparison so that a failure tells which of the six files it was.
    expect([type, errors.details, warnings.details, updates!.details]).toEqual([type, [], [], []]);
  }
  // The export puts an apostrophe before the formula so that it stays text. The upload must take
  // it off again, or the loop above would have found a changed last name.
  expect((await download("student")).join()).toContain("'=1+1");
});

test("a spreadsheet that parts cells by semicolons may tear the lists of a class", async () => {
  // The file is written with commas, and the lists inside it with semicolons. A spreadsheet that
  // parts cells by semicolons therefore cuts each row in the middle of its lists. The new name
  // contains a comma, so that quotes are involved too.
  const data = (await download("class")).map((line) =>
    line.replace("Room 3,", '"Room 3, upstairs",').split(";"),
  );
  const width = Math.max(...data.map((cells) => cells.length));
  // Saves the torn cells as such a spreadsheet would. Short rows are filled up to the widest one,
  // and a cell with quotes is quoted once more: a,"b, c" becomes "a,""b, c""".
  const saved = data.map((cells) => {
    const filled = [...cells, ...Array<string>(width - cells.length).fill("")];
    return filled.map((cell) => (cell.includes('"') ? `"${cell.replaceAll('"', '""')}"` : cell)).join(";");
  });
  const { preview } = await upload("class", saved.join("\r\n"));
  expect(lines(preview.errors.details)).toEqual([]);
  expect(lines(preview.warnings.details)).toEqual([]);
  // The rename is the one update, so no teacher or student got lost with the torn lists.
  expect(lines(preview.updates!.details)).toEqual([
    expect.stringContaining("Class Name changed to Room 3, upstairs"),
  ]);
});

test("people who fill in a blank file there have cells of their own", async () => {
  // The header sits in a single cell with its commas, while the rows below use real cells.
  // "García, Ana" is one cell with the last name first, and is read as Ana García.
  const rows = ["First Name,Last Name,Student ID,Email;;;", "Uli;Roth;4711;", "García, Ana;;4712;"];
  const { preview } = await upload("student", rows.join("\r\n"));
  expect(lines(preview.updates!.details)).toEqual([
    "2 | Uli Roth | New student",
    "3 | Ana García | New student",
  ]);
  // The second skill comes from elsewhere. The lines of its description were torn apart.
  const skills = ["Name,Quick Code,Description;", "Zählt bis 1,5 Liter;Z15;", '"Misst,M,""Wasser";'];
  // In row 2 the comma of "1,5" belongs to the name. In row 3 the first cell, once unquoted, reads
  // Misst,M,"Wasser, whose open quote runs on through the next two lines. Three lines of the file
  // thus make one skill.
  const { preview: measures } = await upload(
    "skill",
    [...skills, "bis 1,5 Liter;", '"usw.""";'].join("\r\n"),
  );
  expect(lines(measures.errors.details)).toEqual([]);
  expect(lines(measures.updates!.details)).toEqual([
    "2 | Zählt bis 1,5 Liter | New skill",
    "3 | Misst | New skill",
  ]);
});

test("a new last name leaves the first one its letters, which the spreadsheet couldn't save", async () => {
  db.run("UPDATE person SET first_name = 'Łucja', last_name = 'Sato' WHERE person_id = 'person.hana'");
  // The question mark is what remains of Ł in a file saved without Unicode. As the rest of the
  // first name agrees with the stored one, it isn't taken for a change.
  const file = "Kivora ID,First Name,Last Name\nperson.hana,?ucja,Sato-Berg";
  const { preview } = await upload("student", file);
  expect(lines(preview.updates!.details)).toEqual(["2 | Łucja Sato | Last Name changed to Sato-Berg"]);
  await change("student", file);
  expect(db.get("SELECT first_name, last_name FROM person WHERE person_id = 'person.hana'")).toEqual({
    first_name: "Łucja",
    last_name: "Sato-Berg",
  });
});

// The columns are the stored names, the display name, the names in the file and the display name
// afterwards. A display name follows when a typo is put right (Tmo to Tom) or when it was the
// whole name and that grows (Ben to Ben Ito). It stays when it is a short form or a nickname of
// its own: Liz remains Liz although the file says Elizabeth.
test.each<[BulkUpdateModelType, names: string, called: string, corrected: string, then: string]>([
  ["student", "Tmo,Ash", "Tmo", "Tom,Ash", "Tom"],
  ["student", "Ben,", "Ben", "Ben,Ito", "Ben Ito"],
  ["student", "Ben,Ito", "Ben", "BENJAMIN,Ito", "Ben"],
  ["student", "Liz,Ash", "Liz", "Elizabeth,Ash", "Liz"],
  ["student", "Ana,Garcia", "Annie G.", "Anna,Garcia", "Annie G."],
  ["teacher", "Jon,Lindqvist", "Jon", "Jonas,Lindqvist", "Jon"],
])("a %s, %s, called %s, is as %s called %s", async (type, names, called, corrected, then) => {
  const person_id = type === "teacher" ? DEMO.coteacher : "person.isaac";
  // "Ben," splits into "Ben" and an empty last name, which is the case of somebody with a single
  // name.
  const [first_name, last_name] = names.split(",");
  db.change("person", { person_id, first_name, last_name, display_name: called });
  await change(type, `Kivora ID,First Name,Last Name\n${person_id},${corrected}`);
  expect(personRow(db, person_id)!.display_name).toBe(then);
});

test("a skill that gets its name is called by its code until then", async () => {
  await change("skill", "Quick Code\nR7");
  // The row of a skill without a name has nothing between its first commas, and that is where the
  // name goes in.
  const skills = (await download("skill")).map((line) => line.replace(",,R7,", ",Reads aloud,R7,"));
  const { preview } = await upload("skill", skills.join("\n"));
  // The preview calls a skill what it is called before the import, here R7. The row number is left
  // open because the school has other skills too.
  expect(lines(preview.updates!.details)).toEqual([
    expect.stringMatching(/^\d+ \| R7 \| Name changed to Reads aloud$/),
  ]);
});

test("numbers that were swapped are put right in one file, and nobody shares one when half of it fails", async () => {
  const number = (id: string) => personRow(db, id)!.org_person_id;
  // swap("61", "62") gives 62 to person.felix and 61 to person.hana, the reverse of what
  // give("61", "62") stores.
  const swap = (one: string, other: string) =>
    `Kivora ID,Student ID,Last Name\nperson.felix,${other},Marchetti\nperson.hana,${one},Sato-Berg\n`;
  // Puts the numbers back, and the last name as well, so that the row of person.hana has a second
  // change that can fail.
  const give = (felix: string, hana: string) => {
    db.change("person", { person_id: "person.felix", org_person_id: felix });
    db.change("person", { person_id: "person.hana", org_person_id: hana, last_name: "Sato" });
  };
  give("61", "62");
  const { preview, file } = await upload("student", swap("61", "62"));
  expect(preview.errors.details).toEqual([]);
  await admin.post("/api/org/import_bulk_updater_csv", file);
  await Promise.all(service.running);
  // Each number still belongs to the other student when the import begins, so writing one row
  // after the other with a check for duplicates would refuse the first one.
  expect(["person.felix", "person.hana"].map(number)).toEqual(["62", "61"]);

  give("61", "62");
  const { file: again } = await upload("student", swap("61", "62"));
  // A change after the preview makes the row of person.hana out of date, and the import passes
  // over it.
  db.change("person", { person_id: "person.hana", last_name: "Ito" });
  await admin.post("/api/org/import_bulk_updater_csv", again);
  await Promise.all(service.running);
  // person.felix has received 62. Its former owner ends up without a number, as her own row failed
  // and two students must not share one.
  expect(["person.felix", "person.hana"].map(number)).toEqual(["62", null]);
  const { preview: taken } = await upload("student", "Kivora ID,Student ID\nperson.hana,62");
  expect(lines(taken.errors.details)).toEqual(["2 | Student ID | Felix Marchetti has this ID already."]);
});

test("addresses pass on from one student to the next, in a circle, too", async () => {
  const ids = ["person.felix", "person.hana", "person.isaac"];
  const emails = () => ids.map((id) => personRow(db, id)!.email);
  const [a, b, c] = ["a@home.test", "b@home.test", "c@home.test"] as const;
  for (const [index, email] of [a, b, c].entries()) {
    db.change("person", { person_id: ids[index]!, email, password_hash: "x" });
  }
  // The first address goes to the first id, and so on. Fewer addresses make a shorter file, and
  // the students it doesn't name aren't touched.
  const list = (...next: string[]) =>
    ["Kivora ID,Email", ...next.map((email, index) => `${ids[index]},${email}`)].join("\n");
  expect((await upload("student", list("A@Home.test", b, c))).preview.updates!.details).toEqual([]);
  // Everybody takes the next one's address and the last takes the first's. No order of single
  // steps would work without freeing an address first.
  await change("student", list(b, c, a));
  expect(emails()).toEqual([b, c, a]);
  await change("student", list(c, a, "new@home.test"));
  expect(emails()).toEqual([c, a, "new@home.test"]);

  const { file } = await upload("student", list(a, c));
  // The role comes after the preview, so it is the import itself that has to notice it.
  db.put("person_role", { person_id: "person.hana", role: "parent", scope_id: "" });
  await admin.post("/api/org/import_bulk_updater_csv", file);
  await Promise.all(service.running);
  // The file would have swapped the addresses of the first two. The second account now keeps its
  // own, so the first can't have it either, and nothing changes.
  expect(emails(), "whose account is more than a student's keeps its address").toEqual([
    c,
    a,
    "new@home.test",
  ]);
  // Later tests need this account to be a student's and nothing else.
  db.remove("person_role", { person_id: "person.hana" });
});

test("a list from elsewhere means the school's students by their number or address", async () => {
  db.change("person", {
    person_id: "person.hana",
    first_name: "Hana",
    last_name: "Sato",
    org_person_id: "0063",
  });
  // She has looked in with Google before, and that account has nothing in it.
  db.put("person", {
    person_id: "person.early",
    display_name: "Hana",
    email: "hana@home.test",
    create_date: 0,
  });
  const header = "Student ID;First Name;Last Name;Email";
  // The title above the header is passed over but counted, so the first student is row 3. There 63
  // finds the stored 0063, and the name agrees. Row 5 has the same number under another name,
  // which is a fault and not a rename.
  const { preview } = await upload(
    "student",
    `Willowbrook 2026;;;\n${header}\n63;Hana;Sato;hana@home.test\n;Mateo;;student@kivora.test\n0063;Ida;Bell;\n`,
  );
  // The address belonged to person.early, an account without any connections, and such an account
  // gives it up. That of row 4 belongs to a student and is refused.
  expect(lines(preview.updates!.details)).toEqual(["3 | Hana Sato | Email changed to hana@home.test"]);
  expect(lines(preview.errors.details)).toEqual([
    "4 | Email | Mateo Herrera has this address already.",
    "5 | Student ID | Hana Sato has this ID already.",
  ]);
});

test("whom the school has archived in summer comes back by the autumn's list, or the row says how", async () => {
  // Leaving the class and being archived have the same date here, 1. Only student 900 gets this
  // membership, and so only 900 has a class to come back to.
  const former = { class_id: DEMO.readingClub, role: "student", join_date: 0, leave_date: 1 } as const;
  for (const number of ["900", "901", "902"]) {
    const kim = { person_id: `person.${number}`, display_name: `Kim ${number}` };
    const names = { first_name: "Kim", last_name: number, org_person_id: number };
    db.put("person", { ...kim, ...names, create_date: 0 });
    if (number === "900") db.put("class_member", { ...former, person_id: kim.person_id });
    db.put("org_student", { ...kim, org_id, archive_date: 1 });
  }
  // A row with a number but no name changes the address and leaves the student archived.
  const addresses = await upload("student", "Student ID,Email\n900,kim@home.test");
  expect(lines(addresses.preview.updates!.details)).toEqual(["2 | Kim 900 | Email changed to kim@home.test"]);
  // Three degrees of likeness. Row 2 agrees in name and number and brings the student back. Row 3
  // has the number of 901 but another name, which is an error. Row 4 has just the name of 902, so
  // it adds a new student and warns.
  const list = "First Name,Last Name,Student ID\nKim,900,900\nKim,Other,901\nKim,902,";
  const { preview, file } = await upload("student", list);
  const how = 'If this is the same one, write the Kivora ID in this row, and FALSE under "Archived".';
  expect(lines(preview.updates!.details)).toEqual([
    "2 | Kim 900 | No longer archived",
    "2 | Kim 900 | Comes back to Reading Club",
    "4 | Kim 902 | New student",
  ]);
  expect(lines(preview.errors.details)).toEqual([
    `3 | Student ID | Kim 901, who is archived, has this ID already. ${how}`,
  ]);
  expect(lines(preview.warnings.details)).toEqual([`4 |  | Kim 902 is archived at your school. ${how}`]);
  await admin.post("/api/org/import_bulk_updater_csv", file);
  await Promise.all(service.running);
  // One line means that the archived student came back and no second one was made.
  expect((await download("student")).filter((line) => line.includes("Kim,900"))).toHaveLength(1);
  // Row 3 wasn't imported, and the subject of the mail says so.
  expect(service.outbox.to("schooladmin@kivora.test")!.subject).toBe(
    "Your student import has left out some rows",
  );
});

test("semicolons, letters of Windows, blank rows and new people", async () => {
  const text =
    "First Name;Last Name;Student ID;Email\r\n\r\nJos\xe9;O\x92Neill;77;\r\n;;;\r\nHana;Sato;;\r\nL\xf3pez, Ana;;;\r\n??;;;\r\nWho?;;;";
  // Each character becomes one byte. The byte 0x92 is a curly apostrophe in Windows-1252 but a
  // control character in Latin-1, so the name O’Neill shows which of them the upload reads.
  const { preview } = await upload("student", Buffer.from(text, "latin1"));
  // Row 2 is blank and row 4 has nothing but semicolons. Both are skipped, yet they count, so the
  // numbers agree with what the spreadsheet shows.
  expect(lines(preview.updates!.details)).toEqual([
    "3 | José O’Neill | New student",
    "5 | Hana Sato | New student",
    "6 | Ana López | New student",
    "7 | ?? | New student",
    "8 | Who? | New student",
  ]);
  // A name alone doesn't identify a student already at the school, so row 5 is new and comes with
  // a warning. A name of nothing but question marks looks like lost letters, while "Who?" may be
  // meant.
  expect(lines(preview.warnings.details)).toEqual([
    "5 |  | Hana Sato is at your school already. Check that this is somebody else.",
    '7 |  | Your spreadsheet has lost letters of "??". Please save your list as "CSV UTF-8", and choose that file.',
  ]);
});

// Each case has a type, a file and the faults it must give, in exactly this order. In the first
// one rows with faults still claim their values: row 2 fails for its name, and row 3 is told that
// row 2 has the same ID. Row 5 likewise holds 501 against row 6. Row 7 has a cell too many, and as
// its cells may have shifted, only that is reported, not the 501 or the "perhaps".
test.each<[BulkUpdateModelType, string, string[]]>([
  [
    "student",
    `Kivora ID,First Name,Student ID,Email,Archived
person.felix,,,,
person.felix,Felix,,,
person.priya,Priya,,,
,Ann,501,teacher@kivora.test,
,Bob,501,,
,Cem,501,,perhaps,x`,
    [
      "2 | First Name | Please enter a name.",
      "3 | Kivora ID | Row 2 has the same.",
      "4 | Kivora ID | No student of your school has this ID.",
      "5 | Email | This address belongs to somebody else.",
      "6 | Student ID | Row 5 has the same.",
      "7 |  | This row has more cells than the first one. Does a name with a comma lack its quotes?",
    ],
  ],
  [
    "teacher",
    "Kivora ID,First Name,Last Name,Email\n,Ann,Lee,\n,Rosa,M,family@kivora.test\nperson.aiko,Aiko,Tanaka,no address",
    [
      "2 | Email | A teacher needs an email address.",
      "3 | Email | This address has a Kivora account. Its owner isn't a teacher yet. Please let a teacher invite them to a class as a co-teacher first, or use another address.",
      "4 | Email | This account also opens what you don't administer. Its owner changes the address.",
      "4 | Email | Please enter a valid email address.",
    ],
  ],
  [
    "class",
    `Kivora ID,Class Name,Grade Level,Teachers,Students\n${DEMO.harbour},Mine,,,\n,New,13,,Nobody <person.nobody>\n${DEMO.room3},,,,`,
    [
      "2 | Kivora ID | No class of your school has this ID.",
      "3 | Grade Level | Please write one of these: other, Pre-K, K, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12.",
      '3 | Students | Your school has nobody called "Nobody <person.nobody>". Please add them first.',
      "3 | Teachers | A class needs a teacher.",
      "4 | Class Name | Please enter a name.",
      "4 | Teachers | A class needs a teacher.",
    ],
  ],
  [
    "family",
    `Kivora ID,Email\n${DEMO.family2},mine@kivora.test`,
    ["2 | Email | They sign in with this address, and change it themselves in their settings."],
  ],
  ["student", "Vorname;Student ID\nAna;1", ["2 | First Name | Your file has no column of this name."]],
  ["skill", "Name,Quick Code\n,\n,A\n,a", ["4 | Quick Code | Row 3 has the same."]],
  [
    "student",
    'First Name\nAnn "Annie"',
    [" |  | Unable to read CSV: Row 2, column 1: a quotation mark stands alone."],
  ],
  [
    "student",
    "PK\x03\x04",
    [' |  | Unable to read CSV: It is a workbook. Please save it as "CSV UTF-8", and choose that file.'],
  ],
  ["student", "Who\nAna", [" |  | Unable to read CSV: Its first row doesn't name the columns."]],
])("each fault of a file of type %s is named with its row", async (type, text, faults) => {
  // The cases only upload, so they change nobody's data and can't disturb each other. The family
  // case relies on the password_hash that was set to NULL at the top. A and a count as the same
  // quick code. PK with its two control characters is how a ZIP archive begins, and modern
  // workbooks are such archives.
  const { preview } = await upload(type, text);
  expect(lines(preview.errors.details)).toEqual(faults);
});

test("students move, families connect and teachers leave", async () => {
  const [header, ...classes] = await download("class");
  // Adds the student to the list of Room 3 without taking them out of Room 14, so they end up in
  // both.
  const moved = classes.map((line) =>
    line.startsWith(DEMO.room3) ? line.replace(/(Yusuf)/, "Dylan Nguyen; $1") : line,
  );
  const { preview } = await upload("class", [header, ...moved].join("\n"));
  expect(preview.updates).toMatchObject({ reassigned_students: ["person.dylan"], reassigned_teachers: [] });
  // The new line begins with an empty ID, which makes it a new class. It can name a student who is
  // in other classes.
  await change("class", [header, ...moved, ",Choir,K,coteacher@kivora.test,Dylan Nguyen,"].join("\n"));
  const classesOfDylan = () =>
    db.all(
      `SELECT class_name FROM class JOIN present_member USING (class_id)
       WHERE person_id = 'person.dylan' ORDER BY class_name`,
    );
  expect(classesOfDylan()).toEqual([
    { class_name: "Choir" },
    { class_name: "Room 14" },
    { class_name: "Room 3" },
  ]);

  // A spreadsheet has taken its number for an amount.
  db.change("person", { person_id: "person.dylan", org_person_id: "0815" });
  // 815 finds the student whose number is 0815.
  await change("family", "First Name,Last Name,Email,Students\nMai,Nguyen,mai@kivora.test,815");
  expect(service.outbox.to("mai@kivora.test")?.subject).toBe("Activate your Kivora account");
  expect((await download("family")).join()).toContain("Dylan Nguyen <person.dylan>");

  const newTeacher = "First Name,Last Name,Email\nEva,Roth,eva@kivora.test";
  await change("teacher", newTeacher, { send_teacher_activation_emails: "true" });
  expect(service.outbox.to("eva@kivora.test")?.subject).toBe("Activate your Kivora account");

  // Archiving a student ends their place in each class.
  await change("student", "Kivora ID,Archived\nperson.dylan,TRUE");
  expect(classesOfDylan()).toEqual([]);
  const leaving = `Kivora ID,Archived\n${DEMO.coteacher},TRUE`;
  // Returns the first warning of the preview for the leaving teacher. It only uploads, so it can
  // be asked again after each change below.
  const lossOf = async () => {
    const { warning_message, message } = (await upload("teacher", leaving)).preview.warnings.details![0]!;
    return `${warning_message} ${message}`;
  };
  // What they have shown in Room 14 has run out, and the choir they have only opened.
  const shown = { class_id: DEMO.room12, giver_id: DEMO.coteacher, kind: "text" };
  db.put("class_code", { ...shown, code: "SHOWN", expire_date: service.now() - 1 });
  const [class_id] = db.column("SELECT class_id FROM class WHERE class_name = 'Choir'");
  const { response } = await kivora.as(DEMO.coteacher).get("/api/class/info_v2", { class_id });
  // Room 14 isn't named, since its code has expired, and neither is Choir, since opening the class
  // page alone gives nothing out.
  expect(await lossOf()).toContain("need new ones: Room 3");
  // Loading the picture of the QR code is what counts as giving the code out, and from then on
  // Choir is named too.
  await fetch(response.qr_code_url);
  expect(await lossOf()).toContain("need new ones: Choir, Room 3");
  // What administrators have given out is the school's, in the classes that they teach, too.
  const chief = { person_id: DEMO.coteacher, role: "org_admin", scope_id: org_id };
  db.put("person_role", chief);
  expect(await lossOf()).toBe(
    "Jonas Lindqvist will no longer teach at your school. No class needs new codes or family invitations because of it.",
  );
  // As an administrator the teacher would lose nothing, so the role has to go before the tests
  // that follow.
  db.remove("person_role", chief);
  // Keeps just the warnings about classes left without a teacher, one for each leaving teacher who
  // has such classes.
  const orphans = async (file: string) =>
    (await upload("teacher", file)).preview.warnings.details!.flatMap(({ warning_message, message }) =>
      warning_message === "An administrator takes over." ? message : [],
    );
  const alone = "Nobody else will teach these classes: Choir, Room 3";
  expect(await orphans(leaving)).toEqual([alone]);
  // Two who teach a class together leave by the same file.
  expect(await orphans(`${leaving}\n${DEMO.teacher},TRUE`)).toEqual([
    `${alone}, Room 14`,
    expect.stringContaining("Room 14"),
  ]);
  await change("teacher", leaving);
  // The m flag lets ^ and $ match at a single line of the mail.
  expect(service.outbox.to("schooladmin@kivora.test")!.text).toMatch(
    /^These classes had no other teacher, .*: Room 3, Choir\.$/m,
  );
  expect((await download("teacher")).join()).not.toContain(DEMO.coteacher);
});

test("a list of families has a row for each child", async () => {
  const list = (...rows: string[]) => ["First Name,Last Name,Email,Students", ...rows].join("\n");
  // The same family member twice, with different capitals in name and address. The rows are taken
  // together, and the preview shows them once, under the first row.
  const [felix, hana] = ["Ada,Ito,ada@home.test,person.felix", "ada,Ito,Ada@home.test,person.hana"];
  // The third row has the same address but another first name, so it is somebody else and gets an
  // error.
  const { preview } = await upload("family", list(felix, hana, "Bo,Ito,ada@home.test,person.hana"));
  expect(lines(preview.updates!.details)).toEqual(["2 | Ada Ito | New family member"]);
  expect(lines(preview.errors.details)).toEqual(["4 | Email | Row 2 has the same."]);
  // Rows that are taken together give one error between them, at the first.
  const childless = await upload("family", list("Ada,Ito,ada@home.test,", "Ada,Ito,ada@home.test,"));
  expect(lines(childless.preview.errors.details)).toEqual([
    "2 | Students | Please name a student. To end the connection, write TRUE into the column Archived.",
  ]);
  // One student in the third row can't be found. The family member is added all the same with the
  // two who can, and the mail quotes the cell that was left out.
  await change("family", list(felix, hana, 'Ada,Ito,ada@home.test,"Ito, person.isaac"'));
  const children = db.column(
    `SELECT child_id FROM connected_family JOIN person ON person_id = parent_id
     WHERE email = 'ada@home.test' ORDER BY child_id`,
  );
  expect(children).toEqual(["person.felix", "person.hana"]);
  expect(service.outbox.to("schooladmin@kivora.test")!.text).toContain(
    '"Ito, person.isaac": Your school has nobody called "Ito". Please add them first. Afterwards add these students with "EDIT existing families".',
  );
  // New rows don't extend an existing family member, even when the names agree: that takes the
  // file with the IDs. Row 3 has the address of the teacher archived above, whose account still
  // exists.
  const again = await upload("family", list(felix, "Rosa,M,coteacher@kivora.test,person.felix"));
  expect(lines(again.preview.errors.details)).toEqual([
    '2 | Email | A family member at your school has this address already. Add further students to them with "EDIT existing families".',
    "3 | Email | This address has a Kivora account. Please invite them to the journal from the student's class.",
  ]);
});

test("a family member whose address was mistyped gets the mail at the right one, once", async () => {
  await change("family", "First Name,Last Name,Email,Students\nUma,Roy,uma@hme.test,person.felix");
  // Only the address differs from the download, and the ID in the row tells whose it is.
  const [header, ...families] = (await download("family")).map((line) => line.replace("@hme.", "@home."));
  const mails = () => service.outbox.mails.filter(({ to }) => to === "uma@home.test").length;
  // The first round changes the address and sends the mail. In the second the address is right
  // already, and the count stays at 1.
  for (const _ of ["first", "second"]) {
    await change("family", [header, ...families].join("\n"));
    expect(mails()).toBe(1);
  }
});

test("a list that ends a family's access says which students' codes still open the journal", async () => {
  await change(
    "family",
    "First Name,Last Name,Email,Students\nLia,Roy,lia@home.test,person.felix; person.hana",
  );
  const [header, ...families] = await download("family");
  const lia = families.find((line) => line.includes("lia@home.test"))!;
  const warnings = async (line: string) => {
    const { preview } = await upload("family", `${header}\n${line}`);
    return preview.warnings.details?.map(({ message }) => message) ?? [];
  };
  // Both children lose this reader, but only for person.felix is there a code to warn about.
  expect(await warnings(lia.replace("FALSE", "TRUE"))).toEqual([
    expect.stringContaining("journal: Felix Marchetti."),
  ]);
  // Takes just the other child out of the list. Nothing is said, since no code concerns them.
  expect(await warnings(lia.replace(/Hana [^;",]*/, ""))).toEqual([]);
});

test("a list of families from before a child was archived leaves them that child's journal", async () => {
  await change(
    "family",
    "First Name,Last Name,Email,Students\nNils,Roy,nils@home.test,person.felix; person.hana",
  );
  // Keeps the header, which is at place 0, and the one family. The file dates from before the
  // student is archived.
  const file = (await download("family")).filter((line, place) => !place || line.includes("nils@home.test"));
  await admin.post("/api/org/archive_student", { org_id, student_id: "person.felix" });
  await change("family", file.join("\n"));
  const read = db.column(
    "SELECT child_id FROM family_class JOIN person ON person_id = parent_id WHERE email = 'nils@home.test'",
  );
  // The query above has read what the family sees while the student is archived. Activating comes
  // before the check so that a failure there doesn't leave later tests without this student.
  await admin.post("/api/org/activate_student", { org_id, student_id: "person.felix" });
  // There is a row for each class, so a child can appear several times.
  expect([...new Set(read)].sort()).toEqual(["person.felix", "person.hana"]);
});

test("a list of classes that lacks who has joined since says so first", async () => {
  const [header, ...classes] = await download("class");
  const room12 = classes.find((line) => line.startsWith(DEMO.room12))!;
  // This student joins after the download, so the file can't contain them.
  await admin.post("/api/class/add_student_v2", { class_id: DEMO.room12, student_name: "Zoe Late" });
  // Makes the other missing student's membership older. The warning names the latest to join
  // first, as those are the likeliest to have been overlooked.
  db.run("UPDATE class_member SET join_date = join_date - 60 WHERE person_id = 'person.felix'");
  // Removes the student along with the separator behind the name, if there is one.
  const { preview } = await upload("class", [header, room12.replace(/Felix [^;",]*(; )?/, "")].join("\n"));
  expect(preview.warnings.details?.map(({ warning_message }) => warning_message)).toEqual([
    expect.stringContaining("Zoe Late, Felix Marchetti will leave"),
  ]);
});

test("no two new children of a class get the same picture", async () => {
  const names = Array.from({ length: 40 }, (_, id) => `Mia D${id}`);
  await change(
    "student",
    ["First Name,Last Name", ...names.map((name) => name.replace(" ", ","))].join("\n"),
  );
  await change("class", `Class Name,Teachers,Students\nDwarfs,teacher@kivora.test,${names.join(";")}`);
  const photos = db.column(
    `SELECT photo FROM class JOIN class_student USING (class_id) JOIN person USING (person_id)
     WHERE class_name = 'Dwarfs'`,
  );
  // The number of photos is checked as well, since a class with too few students could pass the
  // test for distinct ones.
  expect([photos.length, new Set(photos).size]).toEqual([40, 40]);
});

test("with a new address the Google account of the former one lets nobody in any more", async () => {
  db.put("outside_id", { provider: "google", outside_id: "google.wanda", owner_id: DEMO.coteacher });
  // The leaving test has ended this teacher's place at the school, and without one the file
  // couldn't change the address.
  db.put("person_role", { person_id: DEMO.coteacher, role: "teacher", scope_id: org_id });
  await change("teacher", `Kivora ID,Email\n${DEMO.coteacher},new.address@kivora.test`);
  // Whoever still holds the Google account of the old address could otherwise go on signing in, so
  // the link must be gone once the address changes.
  const isLeft = db.has("SELECT 1 FROM outside_id WHERE owner_id = @coteacher", DEMO);
  expect([isLeft, service.outbox.to("new.address@kivora.test")?.subject]).toEqual([
    false,
    "Confirm your new email address",
  ]);
});

test("hidden lessons aren't found by the school's teachers", async () => {
  const find = async () => (await kivora.as(DEMO.teacher).fetch("/pages/activity_library/kivora")).text();
  const [header, ...lessons] = await download("lesson_restrictions");
  // The second cell of a row is searched for in the page. The same text must be missing there at
  // the end.
  expect(await find()).toContain(lessons[0]!.split(",")[1]);
  // Written as "False", which a spreadsheet or a person may do. The export gives it back as FALSE.
  await change(
    "lesson_restrictions",
    [header, ...lessons.map((line) => line.replace("TRUE", "False"))].join("\n"),
  );
  expect((await download("lesson_restrictions"))[1]).toContain("FALSE");
  expect(await find()).not.toContain(lessons[0]!.split(",")[1]);
});

test("only its owner imports a file, and only with a preview", async () => {
  const { file, task_info_id } = await upload("skill", "Name\nCounting");
  const refusal = async (caller: typeof admin, params: Record<string, string>) =>
    (await caller.post("/api/org/import_bulk_updater_csv", params)).outcome;
  // The district administrator may import for this school, as a later test does, but not from
  // somebody else's upload.
  expect(await refusal(district, file)).toBe(404);
  // The type has to be the one the file was previewed as.
  expect(await refusal(admin, { ...file, model_type: "class" })).toBe(404);
  expect(await refusal(kivora.as(DEMO.teacher), file)).toBe(403);
  // This file couldn't be read, so there is no preview to carry out, and the import is refused as
  // a conflict.
  expect(await refusal(admin, (await upload("skill", "Nonsense\n1")).file)).toBe(409);

  const leave = { task_info_id, task_mode: "EMAIL_RESULTS" };
  // The preview is finished already when the task is switched to mail, and the mail still goes
  // out.
  await admin.post("/api/task_info/update_task_info_mode", leave);
  expect(service.outbox.to("schooladmin@kivora.test")?.subject).toBe(
    "Your skill bulk update preview is ready",
  );
  const waiting = { associated_obj_id: org_id, task_mode: "EMAIL_RESULTS" };
  const tasks = async () =>
    (await district.get("/api/task_info/get_associated_tasks", waiting)).response.task_infos;
  // Tasks hang on the school, so another administrator sees this one waiting. The comparison also
  // fails if there are more.
  expect(await tasks()).toMatchObject([{ id: task_info_id, status: "SUCCEED" }]);
  expect(await refusal(admin, file)).toBe("OK");
  // Once imported, the preview no longer waits for anybody.
  expect(await tasks()).toEqual([]);
  const downloads = await Promise.all([
    admin.get("/api/org/download_bulk_data_csv", { org_id, model_type: "student" }),
    admin.get("/api/org/download_journal_zip", { org_id, class_id: DEMO.room12 }),
  ]);
  const ids = downloads.map(({ response }) => response.task_info_id);
  for (const id of ids) expect((await ended(id)).status).toBe("SUCCEED");
  // Having started a task isn't enough to read it. The role is checked at each poll, so somebody
  // who no longer administers the school loses its exports as well.
  db.run("DELETE FROM person_role WHERE person_id = @id AND role = 'org_admin'", { id: DEMO.schoolAdmin });
  for (const id of [task_info_id, ...ids])
    expect((await admin.get("/api/task_info/poll", { task_info_id: id })).outcome).toBe(403);
  // The tests below sign in as this administrator again.
  db.put("person_role", { person_id: DEMO.schoolAdmin, role: "org_admin", scope_id: org_id });
});

test("an import does what its preview has shown, and leaves alone what a colleague has changed since", async () => {
  const [header, ...classes] = await download("class");
  // Two changes: a new name for one class, and a grade from K to 1 for another.
  const changed = classes.map((line) =>
    line.replace("Reading Club", "Readers").replace("Room 3,K", "Room 3,1"),
  );
  const { file } = await upload("class", [header, ...changed].join("\n"));
  // The same field that the file changes. The colleague's 2 stays, and the 1 from the file is
  // reported as not imported.
  db.run(
    "UPDATE class SET settings = json_set(settings, '$.grade_level', '2') WHERE class_id = @room3",
    DEMO,
  );
  // Another field of the class that the file renames. Both changes hold, which gives "Readers,6".
  db.run(
    "UPDATE class SET settings = json_set(settings, '$.grade_level', '6') WHERE class_id = @readingClub",
    DEMO,
  );
  await admin.post("/api/org/import_bulk_updater_csv", file);
  await Promise.all(service.running);
  const after = (await download("class")).join("\n");
  expect(after).toContain("Readers,6");
  expect(after).toContain("Room 3,2");
  expect(service.outbox.to("schooladmin@kivora.test")?.text).toContain("Not imported, 1 of the changes:");
});

test("two administrators with the same new students add them once", async () => {
  // The same name twice in one file means two children, so both rows are to be added.
  const text = "First Name,Last Name\nNoor,Haddad\nNoor,Haddad";
  // Both previews are made before either import, so neither can know of the other's students.
  const [mine, theirs] = [await upload("student", text), await upload("student", text, district)];
  for (const [caller, { file }] of [
    [admin, mine],
    [district, theirs],
  ] as const) {
    expect((await caller.post("/api/org/import_bulk_updater_csv", file)).outcome).toBe("OK");
    await Promise.all(service.running);
  }
  // Two, not four: the second import finds that students of this name have come since its preview,
  // and leaves its rows out.
  expect(db.count("SELECT count(*) FROM person WHERE display_name = 'Noor Haddad'")).toBe(2);
  expect(service.outbox.to("districtadmin@kivora.test")!.text).toContain(
    "Row 2: Somebody else has added Noor Haddad since the preview. Please upload the file again.",
  );
  // A fresh preview knows these students and warns once for each row.
  expect((await upload("student", text, district)).preview.counts.warnings).toBe(2);
});
