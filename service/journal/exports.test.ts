/*
 * Checks how posts leave the journal: on paper as PDF, in ZIP archives, and by a QR code that
 * leads to one post. One service serves all tests; its demo posts are deleted first, and a single
 * post with two pages stays throughout. Tests that add posts remove them again, because later ones
 * count pages and files. Large exports run as tasks, and resultOf waits for these before it reads
 * where the finished file is.
 */
import { strFromU8, unzipSync } from "fflate";
import jsQR from "jsqr";
import { PDFDocument } from "pdf-lib";
import sharp from "sharp";
import { expect, test } from "vitest";
import { TEACHER_PRIVATE_TAG_ID } from "../../src/core/records/item";
import type { TaskInfo } from "../../src/core/records/tasks";
import { startTask } from "../core/tasks";
import { Parameters } from "../http/parameters";
import { wordsInPdf } from "../files/test_pdf";
import { DEMO } from "../people/demo";
import { personRow } from "../people/rows";
import { startTestService, type Caller } from "../test_service";
import { presentInTurn } from "./exports/present_in_turn";
import { familyScope } from "./scopes";
import { post, upload } from "./test_posts";

const kivora = await startTestService();
const { service } = kivora;
const teacher = kivora.as(DEMO.teacher);
const room12 = { class_id: DEMO.room12 };
const ofFelix = { tagged_person_id_list: ["person.felix"] };
// Clears out the demo posts, so that the counts below start from the one post made next.
service.db.run("DELETE FROM item");
/**
 * The caption mixes accents, an emoji, markup, a Chinese character, a line break and an invisible
 * direction mark, none of which may stop an export.
 */
const { item_id } = await post(
  teacher,
  DEMO.room12,
  { a: { caption: "Žluťoučká fazole 🌱 <b>豆</b>\n\u200E" }, b: {} },
  ofFelix,
);

/**
 * The status is checked here, so that an error page fails at once and isn't parsed as a PDF or an
 * archive.
 */
async function fetchBytes(url: string): Promise<Uint8Array> {
  const reply = await fetch(url);
  expect(reply.status).toBe(200);
  return new Uint8Array(await reply.arrayBuffer());
}

/**
 * Waits for the running tasks first, so a single poll finds the end result and there is no need to
 * ask repeatedly.
 */
async function resultOf(caller: Caller, { task_info_id }: TaskInfo): Promise<Record<string, string>> {
  await Promise.all(service.running);
  const { response } = await caller.get("/api/task_info/poll", { task_info_id });
  expect(response.status).toBe("SUCCEED");
  return response.result;
}

test("a post and a filtered journal go on paper, whatever letters they hold", async () => {
  // A tablet's clock may be anywhere.
  const { response } = await teacher.post("/api/item/to_pdf", { item_id, _tz_offset: 1e15 });
  // Loading is a check in itself, as it throws on bytes that aren't a PDF. The post has two pages,
  // and so does the paper.
  const pdf = await PDFDocument.load(await fetchBytes(response.url));
  expect([pdf.getTitle(), pdf.getPageCount()]).toEqual(["Kivora Post", 2]);
  const filter = { ...room12, type: "BULK_EXPORT", student_id: "person.felix" };
  const task = (await teacher.post<TaskInfo>("/api/export/items", filter)).response;
  expect(task.polling_interval).toBe(1);
  await PDFDocument.load(await fetchBytes((await resultOf(teacher, task)).s3_url!));
  // The same request from a family is refused, although it asks for its own child.
  expect((await kivora.as(DEMO.family).post("/api/export/items", filter)).outcome).toBe(403);
});

test.each([
  { what: "the rest of a PDF that is too long for the editor", kind: "collection", count: 22, first: 21 },
  { what: "no PDF whose pages are all in the post", kind: "collection", count: 20, first: 21 },
  { what: "what follows the first page of an older post's PDF", kind: "pdf", count: 2, first: 2 },
  { what: "a word about one that can't be read", kind: "pdf", count: 0, first: 1 },
])("$what is printed after its post", async ({ kind, count, first }) => {
  // Each page of the sample says its number, which lets the printed pages be told apart later. A
  // count of 0 stands for a file that starts like a PDF but can't be read.
  const document = await PDFDocument.create();
  for (let number = 1; number <= count; number++) document.addPage().drawText(`page ${number}`);
  const file = await upload(teacher, "pdf", count ? await document.save() : Buffer.from("%PDF- damaged"));
  const { item_id: id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const attachment = JSON.stringify({ file, num_pages: count });
  // The kind and the attachment are written straight into the row, which gives the new post the
  // shape of an older one without a route that makes such posts.
  service.db.change("item", { item_id: id, primary_item_type: kind, attachment });
  const { response } = await teacher.post("/api/item/to_pdf", { item_id: id });
  // The first sheet is the post itself and the others come from its PDF. With 22 pages and `first`
  // 21, pages 21 and 22 follow; with 20 pages the length is 0 and nothing may follow.
  const [own, ...others] = await wordsInPdf(await fetchBytes(response.url));
  expect(own!.includes("This PDF can't be printed here.")).toBe(!count);
  expect(others).toEqual(
    Array.from({ length: Math.max(0, count - first + 1) }, (_, index) => `page ${first + index}`),
  );
  await teacher.post("/api/item/delete", { item_id: id });
});

// The last number is how often the word may be found as text in the PDF. Up to 23 lines it is
// found nowhere, since the note is in the picture alone; with one line more, all 24 are printed as
// text as well.
test.each([
  ["in its picture alone", "Beans\n".repeat(23), 0],
  ["below its picture, too, which ends before many lines do", "Beans\n".repeat(24), 24],
  ["below its picture, too, which ends before a long line does", "Beans ".repeat(500), 500],
])("a note is printed %s", async (_, text, times) => {
  const { item_id: id } = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  service.db.change("item", { item_id: id, primary_item_type: "text", text });
  const { response } = await teacher.post("/api/item/to_pdf", { item_id: id });
  // A long note may run over several sheets, so their words are joined before counting. `match`
  // gives null, not an empty list, when nothing is found.
  const words = (await wordsInPdf(await fetchBytes(response.url))).join("");
  expect(words.match(/Beans/g)?.length ?? 0).toBe(times);
  await teacher.post("/api/item/delete", { item_id: id });
});

test("more posts than fit are refused with an offer of the most recent ones", async () => {
  const { db } = service;
  // The one post left serves as the pattern for 200 copies, which makes 201 in all.
  const [row] = db.all<Record<string, string>>("SELECT * FROM item");
  // A second later than now, so that the copies are more recent than the post they were made from.
  const create_date = service.now() + 1;
  for (let index = 0; index < 200; index++)
    db.put("item", { ...row, item_id: `item.${index}`, image: null, create_date });
  // The refusal has an outcome of its own, 720, and the same request goes through once it asks for
  // the most recent posts only.
  expect((await teacher.post("/api/export/items", room12)).outcome).toBe(720);
  const { response } = await teacher.post<TaskInfo>("/api/export/items", {
    ...room12,
    most_recent_only: "true",
  });
  const { s3_url } = await resultOf(teacher, response);
  expect((await PDFDocument.load(await fetchBytes(s3_url!))).getPageCount()).toBe(80);
  // Leaves just the first post for the tests that follow.
  db.run("DELETE FROM item WHERE item_id != @item_id", { item_id });
});

test("what was said to a post, and where it leads, comes along", async () => {
  // Half past eleven at night, eight hours behind UTC, is already half past seven the next morning
  // in UTC. The folder name and the file times below come out right only if the time zone of the
  // request is used.
  service.db.put("item", {
    item_id: "item.link",
    share_token: "",
    class_id: DEMO.room12,
    create_date: Date.parse("2026-03-05T23:30-08:00") / 1000,
    primary_item_type: "link",
    approval_status: 1,
    is_listed: 1,
    attachment: JSON.stringify({ url: "https://www.beans.test", description: "How a bean grows" }),
  });
  // Without this tag the export for one student would not find the post.
  service.db.put("item_person", { item_id: "item.link", person_id: "person.felix" });
  // The comment is a recording. The archive has to hold its bytes as a file, and words.txt has to
  // refer to that file by name.
  const body = new FormData();
  body.set("audio_file", new Blob(["voice"]), "voice");
  const said = "/api/item/add_comment?type=audio&item_id=item.link&format=mp3";
  expect((await teacher.fetch(said, { method: "POST", body })).status).toBe(200);
  const { response } = await teacher.get("/api/export/download_zip", {
    ...room12,
    student_id: "person.felix",
    _time_zone: "America/Los_Angeles",
  });
  const archive = await fetchBytes(response.redirect_url as string);
  const files = unzipSync(archive);
  const folder = "2026-03-05 001 Felix Marchetti";
  // The bytes have to arrive unchanged, so the recording can be compared as plain text.
  expect(strFromU8(files[`${folder}/comment-1.mp3`]!)).toBe("voice");
  // What their clock showed: years since 1980, months, days and hours.
  const time = new DataView(archive.buffer).getUint32(10, true);
  // Bytes 10 to 13 of a ZIP's first header hold the time and then the date, low byte first. Read
  // as one number, the date fills the upper half: 7 bits of year, 4 of month and 5 of day,
  // followed by 5 bits of hours.
  expect([time >> 25, (time >> 21) & 15, (time >> 16) & 31, (time >> 11) & 31]).toEqual([46, 3, 5, 23]);
  const words = strFromU8(files[`${folder}/words.txt`]!);
  const link = ["How a bean grows", "https://www.beans.test"];
  expect(words).toContain(link.join("\n"));
  const paper = (await teacher.post("/api/item/to_pdf", { item_id: "item.link" })).response;
  // The title and address stand on separate lines in words.txt but run together in the words read
  // from the PDF, hence the two ways of joining. The list has one entry, so the post takes a
  // single sheet.
  expect(await wordsInPdf(await fetchBytes(paper.url))).toEqual([expect.stringContaining(link.join(""))]);
  expect(words).toContain("Priya Raghunathan: (comment-1)");
  // A teacher may hand all of it to the family.
  service.db.run("UPDATE item SET is_private = 1 WHERE item_id = 'item.link'");
  const marked = (await teacher.post("/api/item/to_pdf", { item_id: "item.link" })).response;
  expect((await wordsInPdf(await fetchBytes(marked.url)))[0]).toContain("Private (Teacher Only)");
  // No time zone is sent this time, so only the end of the folder name is compared and not its
  // date.
  const whole = await teacher.get("/api/export/download_zip", { ...room12, student_id: "person.felix" });
  const names = Object.keys(unzipSync(await fetchBytes(whole.response.redirect_url as string)));
  expect(names.join("\n")).toContain("Felix Marchetti Private (Teacher Only)/words.txt");
  service.db.run("DELETE FROM item WHERE item_id = 'item.link'");
});

test("a family takes its child's journal home, and no other", async () => {
  const family = kivora.as(DEMO.family);
  const wanted = { ...room12, student_id: "person.felix" };
  const task = (await family.get<TaskInfo>("/api/export/download_journal_zip", wanted)).response;
  const files = unzipSync(await fetchBytes((await resultOf(family, task)).download_url!));
  // Cuts off the folder, which leaves the names of the files within it. One post with two pages
  // gives two pictures and its words.
  const names = Object.keys(files).map((name) => name.split("/")[1]);
  expect(names).toEqual(["page-1.jpg", "page-2.jpg", "words.txt"]);
  // An unknown student is answered as not found, unlike the child of another family further down,
  // which is refused.
  const ofNobody = { ...room12, student_id: "person.nobody" };
  expect((await teacher.get("/api/export/download_journal_zip", ofNobody)).outcome).toBe(404);
  const { response } = await family.get("/api/export/download_zip", wanted);
  const { headers } = await fetch(response.redirect_url as string);
  // The names in the header are percent-encoded, so the spaces are expected as %20.
  expect(headers.get("content-disposition")).toContain("Felix%20Marchetti%20-%20Room%2012.zip");
  // What the teacher hands to them holds no comment that still waits for approval.
  const amara = kivora.asClass(DEMO.room12, "person.amara");
  // A student's comment is accepted but waits for approval, which makes it a case for the archive
  // to leave out.
  expect((await amara.post("/api/item/add_comment", { item_id, comment_text: "Psst!" })).outcome).toBe("OK");
  const { redirect_url } = (await teacher.get("/api/export/download_zip", wanted)).response;
  // Joins the words.txt of every post in an archive, so that one search covers them all.
  const wordsIn = async (url: string) => {
    const files = Object.entries(unzipSync(await fetchBytes(url)));
    return files.flatMap(([name, bytes]) => (name.endsWith("words.txt") ? strFromU8(bytes) : [])).join("\n");
  };
  expect(await wordsIn(redirect_url)).not.toContain("Psst!");
  // A post of the whole class names the class, not the classmates.
  const everybody = service.db.all<{ person_id: string }>(
    "SELECT person_id FROM class_student WHERE class_id = @class_id",
    room12,
  );
  const tagged_person_id_list = everybody.map(({ person_id }) => person_id);
  // Tags every student of the class, which is what makes a post count as one of the whole class.
  const ofAll = await post(teacher, DEMO.room12, { c: {} }, { tagged_person_id_list });
  const archived = await wordsIn(
    (await family.get("/api/export/download_zip", wanted)).response.redirect_url,
  );
  expect([archived.includes("Room 12"), archived.includes("Amara")]).toEqual([true, false]);
  await teacher.post("/api/item/delete", { item_id: ofAll.item_id });
  // The list offers just what can be downloaded.
  const offered = async () =>
    (await family.get("/api/person/parent/get_student_class_ids")).response.class_export_items
      .length as number;
  expect(await offered()).toBe(1);
  await teacher.post("/api/class/edit", { ...room12, parent_access: "0" });
  expect(await offered()).toBe(0);
  await teacher.post("/api/class/edit", { ...room12, parent_access: "1" });
  const others = { ...wanted, student_id: "person.amara" };
  expect((await family.get("/api/export/download_zip", others)).outcome).toBe(403);
  // This request isn't refused with an outcome but gets an empty answer, so there is no address to
  // download from.
  const obi = { class_id: DEMO.room3, student_id: "person.obi" };
  expect((await kivora.as(DEMO.family2).get("/api/export/download_zip", obi)).response).toEqual({});
});

test("what a teacher takes back while a family's download is made isn't in it", async () => {
  const session = { kind: "person", personId: DEMO.family, sessionId: "", isLti: false, method: "" } as const;
  // The scope is built by hand here, as no request is made that would bring a session with it.
  const scope = familyScope({ db: service.db, parameters: new Parameters([]), session }, "person.felix");
  const kept = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  const hidden = await post(teacher, DEMO.room12, { a: {} }, ofFelix);
  // Both posts are named before one is made private, and the loop that reads them starts
  // afterwards. That order is the point of the test: being in the list at the start must not be
  // enough.
  const posts = presentInTurn(service, [hidden.item_id, kept.item_id], scope);
  const toPrivate = { item_id: hidden.item_id, added_tag_id_list: TEACHER_PRIVATE_TAG_ID };
  expect((await teacher.post("/api/item/update_item_tags", toPrivate)).outcome).toBe("OK");
  const found: string[] = [];
  for await (const { item_id: id } of posts) found.push(id);
  expect(found).toEqual([kept.item_id]);
  for (const { item_id: id } of [kept, hidden]) await teacher.post("/api/item/delete", { item_id: id });
});

// Each row gives the statement that takes away access: a family loses its approval, a teacher gets
// a date of leaving.
test.each([
  ["a family", DEMO.family, "UPDATE family SET approved = 0 WHERE parent_id = @who"],
  ["a teacher", DEMO.coteacher, "UPDATE class_member SET leave_date = 1 WHERE person_id = @who"],
])("%s who was removed gets no journal that they had ordered before", async (_, who, removal) => {
  const caller = kivora.as(who);
  const wanted = { ...room12, student_id: "person.felix" };
  // Ordered while access still holds, so this task exists and belongs to the caller; only the poll
  // at the end may fail.
  const { task_info_id } = (await caller.get<TaskInfo>("/api/export/download_journal_zip", wanted)).response;
  const work = () => Promise.resolve({ download_url: "/files/journal.zip" });
  // The work is replaced by a finished result, so no archive has to be made. Nothing is awaited
  // between this and the removal, which therefore comes before the task can go on to its mail.
  startTask(service, { personId: who, param: wanted, isMailed: true, work });
  service.db.run(removal, { who });
  await Promise.all(service.running);
  expect((await caller.get("/api/task_info/poll", { task_info_id })).outcome).toBe(403);
  // The mail is still sent, but it gives the reason and carries no link. The removal isn't undone,
  // so tests that need this family or teacher have to come earlier.
  const mail = service.outbox.to(personRow(service.db, who)!.email!)!;
  expect([mail.text, mail.link]).toEqual([expect.stringContaining("no longer have access"), undefined]);
});

test("a post's code leads to it, and the scanner opens it for those who may see it", async () => {
  // Reads the code back from its picture. jsQR expects four bytes for each pixel, which is why an
  // alpha channel is added before the raw pixels are taken.
  const codeOf = async (caller: Caller) => {
    const { response } = await caller.get("/api/item/qr_code", { item_id });
    const { data, info } = await sharp(await fetchBytes(response.s3_url))
      .ensureAlpha()
      .raw()
      .toBuffer({ resolveWithObject: true });
    return jsQR(new Uint8ClampedArray(data), info.width, info.height)!.data;
  };
  const qr_code = await codeOf(teacher);
  expect(qr_code).toContain(`${service.pageOrigin}/pages/shared_item?item_id=${item_id}`);
  // Scans as a visitor who isn't signed in, so what opens the post is the code alone.
  const scan = (code: string) => kivora.visitor.get("/api/qr_code/scan", { qr_code: code });
  expect((await scan(qr_code)).response).toMatchObject({ type: "ITEM", item: { item_id } });
  // Changes the first eight characters of the token and leaves the item id as it was: knowing the
  // id doesn't open the post.
  expect((await scan(qr_code.replace(/share_token=.{8}/, "share_token=xxxxxxxx"))).outcome).toBe(404);

  // A student's leads strangers there only while families may share.
  const ofStudent = await codeOf(kivora.asClass(DEMO.room12, "person.felix"));
  for (const [parent_item_sharing_enabled, outcome] of [
    ["1", "OK"],
    ["0", 404],
  ] as const) {
    await teacher.post("/api/class/edit", { ...room12, parent_item_sharing_enabled });
    // Both codes lead to the same post, yet the setting closes only the one that the student asked
    // for. The teacher's works in both rounds.
    expect([(await scan(ofStudent)).outcome, (await scan(qr_code)).outcome]).toEqual([outcome, "OK"]);
  }
});
