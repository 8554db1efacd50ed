/*
 * Tries the data tools through their HTTP routes against one test service with demo data. Exports,
 * uploads and moves end in a mail, so the helpers send a request, wait for the running jobs and
 * then read the newest mail or fetch the file it links to. The tests share one database and outbox
 * and leave their changes behind, so a new test has to reckon with what earlier ones wrote.
 */
import { unzipSync } from "fflate";
import { expect, test } from "vitest";
import type { AssetReply, DataToolReply, ObjectAssets } from "../../../../src/core/records/staff_data";
import { DEMO } from "../../../people/demo";
import { startTestService } from "../../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const staff = kivora.as(DEMO.staff);

/** The newest mail to the staff, once all jobs have ended. */
async function mail() {
  // Without this wait the mail of an earlier job could be taken for the new one.
  await Promise.all(service.running);
  return service.outbox.to("staff@kivora.test")!;
}

/**
 * A byte order mark that is still in the text is dropped, so that it can't stick to the first
 * header cell when the text is uploaded again.
 */
const fetchText = async (link: string) => (await (await fetch(link)).text()).replace("\uFEFF", "");

/**
 * Gives the text of the file, or the error if the export was refused, so a test can match either
 * one.
 */
async function exported(params: Record<string, string>): Promise<string> {
  const address = "/api/admin/tool/bulk_updater/get_export_data";
  const { response } = await staff.post<DataToolReply>(address, params);
  return response.success ? fetchText((await mail()).link!) : response.error!;
}

/**
 * Gives the text of the mail that reports on the import, or the error when the upload itself is
 * turned down.
 */
async function upload(text: string): Promise<string> {
  const body = new FormData();
  body.set("file", new Blob([text]));
  const reply = await staff.fetch("/api/admin/tool/bulk_updater/upload_data", { method: "POST", body });
  const { response } = (await reply.json()) as { response: DataToolReply };
  return response.success ? (await mail()).text : response.error!;
}

test("records come out as a file, and go in again as it was changed", async () => {
  const query = `${DEMO.school}:::students`;
  expect(await exported({ query: "nonsense" })).toContain("students, teachers");
  const table = await exported({ query });
  expect(table).toContain("person.noor,Noor,van der Velde,");
  // Only one cell differs from the export, so just one row may count as updated, although the
  // whole table goes in.
  const told = await upload(table.replace("Noor,van der Velde", "=Noor,van der Velde"));
  expect(told).toMatch(/^Updated: 1\. Created: 0\. Archived: 0\.\nRaw/);
  // What looks like a formula is marked on the way out, and comes back as it was.
  const again = await exported({ query });
  expect(again).toContain("person.noor,'=Noor,");
  // The apostrophe is taken off on the way in, which leaves "=Noor" equal to what is stored, and
  // so nothing is updated.
  expect(await upload(again)).toMatch(/^Updated: 0/);
  expect(db.has("SELECT 1 FROM person WHERE person_id = 'person.noor' AND first_name = '=Noor'")).toBe(true);
});

test("each kind of record has its queries and its list", async () => {
  const lines = async (params: Record<string, string>) => (await exported(params)).trim().split("\r\n");
  // The ids before ":::" are of a district, a class, a person and a school, so the different ways
  // to widen an id are each used.
  const cases: [query: string, id: string][] = [
    [`${DEMO.district}:::schools`, DEMO.school2],
    [`${DEMO.room12}:::families`, DEMO.family],
    [`${DEMO.teacher}:::classes`, DEMO.room12],
    [`${DEMO.district}:::admins`, DEMO.districtAdmin],
    [`${DEMO.school}:::teachers`, DEMO.twoSchools],
  ];
  for (const [query, id] of cases) {
    // The id is the first column. Other rows may stand beside the expected one, so this looks for
    // it among the lines and doesn't compare the whole.
    expect((await lines({ query })).map((line) => line.split(",")[0])).toContain(id);
  }
  const list = (identifier_list: string) => ({ query: "bulk_download_objects", identifier_list });
  // The address and the id are the same teacher and the last address is nobody's, so one row is
  // left, which makes two lines with the header.
  expect(await lines(list(`teacher@kivora.test,${DEMO.teacher}, nobody@kivora.test`))).toHaveLength(2);
  expect(await exported(list(`${DEMO.teacher},${DEMO.room12}`))).toMatch(/same type/);
});

test("a row without an id makes a school with its administrator, and only sound rows count", async () => {
  const header = "org_id,School Name,District ID,Domains,Admin Email,Admin First Name";
  // Fern Hill goes in although the two rows after it are turned down: rows are judged one by one.
  const told = await upload(
    [
      header,
      `,Fern Hill,${DEMO.district},fern.test,head@fern.test,Ada`,
      ",The Stupid School,,x.test,x@x.test,X",
      "org.lost,Lost,,,,",
    ].join("\n"),
  );
  expect(told).toMatch(/Created: 1/);
  expect(told).toMatch(/New: Fern Hill, org\.\w+, its administrator person\./);
  expect(told).toMatch(/Not imported, 2/);
  expect(service.outbox.to("head@fern.test")).toBeDefined();
  // Here the row has the id of a school that exists, so an administrator is added to it and no
  // school is made.
  const joined = await upload(`org_id,Admin Email,Admin First Name\n${DEMO.school},new@kivora.test,Bo`);
  expect(joined).toMatch(/Willowbrook Primary, .*, its administrator person\./);
  // The header has to hold an id column, and the answer names those that would do.
  expect(await upload("Name\nx")).toMatch(/person_id/);
  expect(await upload('person_id,"First Name" x')).toMatch(/quotation mark/);
  // The open quotation mark in the last line makes the whole file unreadable, so the sound row
  // before it must not be written either, which the next check proves.
  expect(await upload(`person_id,First Name\n${DEMO.teacher},Nobody\n"`)).toMatch(/can't be read/);
  expect(db.has("SELECT 1 FROM person WHERE first_name = 'Nobody'")).toBe(false);
  // Not all went in, so the file is there for whoever looks into it.
  const csv_key = /csv_bulk\S+/.exec(told)![0];
  const kept = (key: string) =>
    staff.post<DataToolReply>("/api/admin/tool/bulk_updater/fetch_input_file", {
      csv_key: key,
      troubleshoot_file_type: "input",
    });
  // A key that leads to no kept file is answered without success. The right one brings a mail with
  // a link to the file as it was uploaded.
  expect((await kept("../../key")).response.success).toBe(false);
  expect((await kept(csv_key)).response.success).toBe(true);
  expect(await fetchText((await mail()).link!)).toContain("Fern Hill");
});

test("staff can't take over one of their own accounts by file", async () => {
  // The address is one that could be given, so the refusal comes from whose account it is.
  const told = await upload(`person_id,Email\n${DEMO.staffManager},mine@kivora.test`);
  expect(told).toMatch(/what you don't administer/);
});

test("two students of a school never share a number, and a new address closes the way in by the former", async () => {
  const head = "person_id,Email,Student ID\n";
  // The number is set straight in the database, so that it is taken before the file for the other
  // student comes in.
  db.run("UPDATE person SET org_person_id = '77' WHERE person_id = 'person.felix'");
  expect(await upload(`${head}person.noor,,77\n`)).toContain("has this ID already");
  // Numbers that stand beside the wrong names go first.
  expect(await upload(`${head}person.felix,,\n`)).toMatch(/^Updated: 1/);
  // The same row that was refused goes in now, because the empty cell for person.felix has freed
  // the number 77.
  expect(await upload(`${head}person.noor,,77\n`)).toMatch(/^Updated: 1/);
  // Stands for a sign-in through an outside provider, which has to be gone once the address
  // changes.
  db.put("outside_id", { provider: "google", outside_id: "google.noor", owner_id: "person.noor" });
  db.run("UPDATE person SET email = 'noor@old.test' WHERE person_id = 'person.noor'");
  await upload(`${head}person.noor,noor@new.test,\n`);
  expect(db.has("SELECT 1 FROM outside_id WHERE owner_id = 'person.noor'")).toBe(false);
  // The notice goes to the former address, so its owner learns of the change.
  expect(service.outbox.to("noor@old.test")!.subject).toContain("was changed");
  // Unlike a student's number, a school's domains can't be emptied.
  expect(await upload(`org_id,Domains\n${DEMO.school},\n`)).toContain("at least one valid domain");
});

test("an empty cell takes nobody's address, and no child out of a class", async () => {
  // In both cases an empty cell is reported and not taken as a wish to clear the value. The header
  // counts as row 1, hence "Row 2".
  for (const [idColumn, id, column] of [
    ["person_id", DEMO.teacher, "Email"],
    ["class_id", DEMO.room12, "Students"],
  ]) {
    const told = await upload(`${idColumn},${column}\n${id},\n`);
    expect(told).toMatch(/^Updated: 0/);
    expect(told).toContain(`Row 2: "${column}" is empty.`);
  }
});

test("a school's data moves once", async () => {
  const move = async (data_region: string) => {
    const params = { org_id: DEMO.school, data_region };
    return (await staff.get("/api/admin/tool/set_org_data_region", params)).response.success as boolean;
  };
  // An unknown region is refused before anything is marked, so the move to "uk" after it still
  // goes through.
  expect(await move("mars")).toBe(false);
  expect(await move("uk")).toBe(true);
  // Waiting for the mail also lets the job end. Thus the second move to "uk" is refused because
  // the data is there, not because it is still moving.
  expect((await mail()).text).toContain("United Kingdom");
  expect(await move("uk")).toBe(false);
  const { response } = await staff.get("/api/org/info", { org_id: DEMO.school });
  expect(response).toMatchObject({ data_region: "uk", data_region_migration_status: "completed" });
});

test("a parent gets what they see of their own child", async () => {
  // The class and the parent stay the same, so the child alone makes the difference between the
  // two calls.
  const load = (parent_id_or_email: string, child_id = "person.felix") =>
    staff.get("/api/admin/util/download_student_data", {
      parent_id_or_email,
      child_id,
      class_id: DEMO.room12,
    });
  const { response } = await load("family@kivora.test");
  const reply = await fetch(response.redirect_url as string);
  expect(reply.headers.get("content-disposition")).toMatch(/^attachment/);
  expect(Object.keys(unzipSync(new Uint8Array(await reply.arrayBuffer())))).not.toHaveLength(0);
  // person.amara isn't a child of this account, so the answer is the same as for somebody who
  // doesn't exist.
  expect((await load("family@kivora.test", "person.amara")).outcome).toBe(404);
});

test("an asset tells who shows it, and is blank once it is overwritten", async () => {
  const info = async (objectOrAssetId: string) =>
    (await staff.get<AssetReply>("/api/admin/tool/get_item_reference_info", { objectOrAssetId })).response;
  // Picks a file that is held by something other than the item itself, as the references are
  // sorted by holder and then by file name.
  const { item_id, held_by, name } = db.get<Record<string, string>>(
    "SELECT * FROM item_file WHERE held_by != item_id AND name LIKE '%.jpg' LIMIT 1",
  )!;
  const { item_page_references } = (await info(item_id!)).data as ObjectAssets;
  const { asset_url, field_name } = item_page_references[held_by!]![name!]!;
  expect(field_name).toBe("image");
  // Puts the same file into a person's photo, so that there is a reference outside the item to be
  // found.
  db.run("UPDATE person SET photo = @name WHERE person_id = @id", { name, id: DEMO.family });
  const asset = (await info(name!)).data as { reference_data: { all_other_references: unknown[] } };
  expect(asset.reference_data.all_other_references).toContainEqual({ obj_id: DEMO.family, field: "photo" });
  // Fetches the file anew at each call. The address stays the same after overwriting, and only the
  // content behind it changes.
  const size = async () => (await (await fetch(asset_url)).arrayBuffer()).byteLength;
  const before = await size();
  await staff.post("/api/admin/tool/overwrite_s3_asset", { assetId: name });
  expect(await size()).not.toBe(before);
  expect((await info("../secrets")).error).toBeDefined();
});
