/*
 * Sends posts as zips with a manifest, as the editor does, and checks what the service keeps,
 * merges, moves or refuses. The helpers pack pages into entries and send them as a given caller,
 * while load and feed read the result back through the API. Much turns on three ids: item_id names
 * the post, edit_id one round of editing and upload_id one upload, so that a repeat after a lost
 * answer can be told from somebody else's change. All tests share one service, so whatever they do
 * to its clock, members or settings holds for those after them unless they put it back.
 */
import { randomUUID } from "node:crypto";
import { strFromU8, strToU8, zipSync } from "fflate";
import { expect, test } from "vitest";
import { TEACHER_PRIVATE_TAG_ID, type ItemRecord, type JournalFeedPage } from "../../src/core/records/item";
import { APPROVAL_STATUS, ClassSignInMode } from "../../src/core/records/enums";
import type { CanvasUploadManifest } from "../../src/core/records/item_upload";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { removeUnusedFiles } from "../files/unused_files";
import { JPEG, manifestZip, packPost, post, sendPost, upload } from "./test_posts";

const kivora = await startTestService();
const { service } = kivora;
const teacher = kivora.as(DEMO.teacher);
const felix = kivora.asClass(DEMO.room12, "person.felix");
const [family, otherFamily] = [kivora.as(DEMO.family), kivora.as(DEMO.family2)];
const asFelix = { user_id: "person.felix" };

const feed = async (caller: Caller, params = {}) => {
  const { response } = await caller.get<JournalFeedPage>("/api/class/feed_v2", {
    class_id: DEMO.room12,
    limit: 100,
    ...params,
  });
  // Entries of other types become an empty list, which flatMap drops.
  return response.items.objects.flatMap((entry) => (entry.type === "item" ? entry.item : []));
};
const load = (caller: Caller, item_id: string, params = {}) =>
  caller.get<{ item: ItemRecord }>("/api/item_v2", { item_id, ...params });
const [tl, br] = [
  { x: 0, y: 0 },
  { x: 10, y: 10 },
];
const CORNERS = { tl, tr: { x: 10, y: 0 }, bl: { x: 0, y: 10 }, br };
/** What a change has replaced stays for others who are changing the same post. */
async function letADayPass(): Promise<void> {
  const { now } = service;
  // The old clock is taken out first, as a function that asked service.now() would call itself
  // without end. The shift of 90000 seconds is an hour more than a day. It is never taken back, so
  // a second call adds another 25 hours.
  service.now = () => now() + 25 * 3600;
  removeUnusedFiles(service);
  // The files are removed in the background; without waiting, the checks that follow could still
  // find them.
  await Promise.all(service.running);
}
const fileStatus = async (url: string) => (await fetch(url)).status;

test("a student's post, from the first stroke to the family and back to nothing", async () => {
  const [photo, voice, film, caption] = await Promise.all([
    ...["jpg", "mp3", "webm", "vtt"].map((type) => upload(felix, type)),
  ]);
  const pages = {
    a: {
      objects: [
        { type: "image", src: "blob:x", src_S3id: photo, clipPath: { src: "https://elsewhere.test/" } },
      ],
      caption: "My bean grows",
      audio_caption_id: voice,
    },
    b: {
      hotspots: [
        {
          coords: CORNERS,
          angle: 0,
          actions: [
            {
              action: "video",
              payload: { videoSrc_S3id: film, captions: [{ languageCode: "en", captionSrc_S3id: caption }] },
            },
          ],
        },
      ],
    },
  };
  // The student's post waits with status 0, and its text and the size of its picture come from the
  // pages. The later version numbers count from the 1 it gets here.
  const posted = await post(felix, DEMO.room12, pages, {}, asFelix);
  const { item_id } = posted;
  expect(posted).toMatchObject({
    approval_status: 0,
    num_pages: 2,
    version: 1,
    text: "My bean grows",
    has_canvas_videos: true,
    primary_item_type: "collection",
    main_image_size: { width: 800, height: 600 },
    people_tags: { objects: [{ person_id: "person.felix" }] },
  });
  expect(item_id).toMatch(/^item\.[0-9a-f-]{36}$/);

  const ids = async (caller: Caller) => (await feed(caller)).map((item) => item.item_id);
  expect(await ids(felix)).toContain(item_id);
  expect(await ids(teacher)).not.toContain(item_id);
  // To the family a waiting post doesn't exist: they get 404, not a refusal that would tell them
  // of it.
  expect((await load(family, item_id)).outcome).toBe(404);

  const { response: queue } = await teacher.get<JournalFeedPage>("/api/class/approval_queue_v2", {
    class_id: DEMO.room12,
  });
  const info = queue.unapproved_item_info!.filter(({ obj_id }) => obj_id === item_id);
  const approve = (caller: Caller) =>
    caller.post("/api/class/bulk_approve_items_v3", {
      class_id: DEMO.room12,
      item_approval_info: { item_approval_info: info },
    });
  expect((await approve(family)).outcome).toBe(403);
  expect((await approve(teacher)).response.updated_item_versions).toEqual({ [item_id]: { version: 2 } });
  // The info was read before the first approval, which has raised the version to 2. Approving
  // again what is already approved is still no error.
  expect((await approve(teacher)).outcome).toBe("OK");
  expect((await load(family, item_id)).response.item.text).toBe("My bean grows");
  expect((await load(otherFamily, item_id)).outcome).toBe(404);

  const { item } = (await load(felix, item_id, { ...asFelix, load_content: "1" })).response;
  const [first, second] = item.pages!.objects;
  const [image] = (first!.canvas_json as { objects: { src: string; clipPath: object }[] }).objects;
  // Pictures are stored by their file id, and the address is made anew on loading. The "blob:x"
  // that was sent has meaning only in the page that made it, and the clip path loses its foreign
  // address altogether.
  expect(image!.src).toBe(`${service.filesOrigin}/files/${photo}`);
  expect(image!.clipPath).toEqual({});
  expect(first).toMatchObject({ link_ref_id: "ref-a", audio_caption_id: voice });
  const { payload } = second!.composite_image_map.compositeImageMap![0]!.actions[0]!;
  expect(payload).toMatchObject({
    videoSrc: `${service.filesOrigin}/files/${film}`,
    captions: [{ captionSrc: `${service.filesOrigin}/files/${caption}` }],
  });

  // "keep" sends no content for a page, which then stays as it is stored. Posting gave version 1
  // and the approval 2, so this change makes 3, and as it is a student's it sends the post back to
  // wait.
  const edited = await sendPost(
    felix,
    packPost(DEMO.room12, { a: "keep", c: { caption: "Day 5" }, b: "delete" }, { item_id }).entries,
    { type: "update_item", ...asFelix },
  );
  expect(edited.response).toMatchObject({ approval_status: 0, num_pages: 2, version: 3 });
  expect(edited.response.pages!.objects.map((page) => page.item_page_id)).toEqual(["a", "c"]);
  // The film belonged to page b, which is now deleted. Its file stays for a day, while the photo
  // on the kept page a stays for good.
  expect(await fileStatus(`${service.filesOrigin}/files/${film}`)).toBe(200);
  await letADayPass();
  expect(await fileStatus(`${service.filesOrigin}/files/${film}`)).toBe(404);
  expect(await fileStatus(image!.src)).toBe(200);

  // The edit has put the post back among those that wait, so the family can't even find it to
  // delete.
  expect((await family.post("/api/item/delete", { item_id })).outcome).toBe(404);
  expect((await teacher.post("/api/item/delete", { item_id })).outcome).toBe("OK");
  // No day has to pass here: once the whole post is deleted, the next sweep takes its files.
  removeUnusedFiles(service);
  await Promise.all(service.running);
  expect(await fileStatus(image!.src)).toBe(404);
  expect((await load(felix, item_id, asFelix)).outcome).toBe(404);
});

test("the same new post sent twice, even at once, is one post; a late page comes along", async () => {
  const { item_id, entries } = packPost(DEMO.room12, { a: {} });
  const params = { type: "new_item", ...asFelix };
  // The id comes from the sender, not the service, which is how two uploads that overlap can end
  // in one post.
  const [one, two] = await Promise.all([sendPost(felix, entries, params), sendPost(felix, entries, params)]);
  expect([one.response.item_id, two.response.item_id]).toEqual([`item.${item_id}`, `item.${item_id}`]);
  const more = packPost(DEMO.room12, { a: {}, b: {} }, { item_id });
  // Sent as a new post under a known id, it is neither refused nor doubled: page b is added to
  // what is there.
  const late = (await sendPost(felix, more.entries, params)).response;
  expect(late.num_pages).toBe(2);
  // Their teacher may be faster. What the child has added since isn't lost, and waits as all their work does.
  const info = { item_approval_info: [{ obj_id: late.item_id, version: late.version }] };
  await teacher.post("/api/class/bulk_approve_items_v3", { class_id: DEMO.room12, item_approval_info: info });
  // The same two pages once more change nothing, so the approval holds. Page c below is new work,
  // and with it the post waits again.
  const again = (await sendPost(felix, more.entries, params)).response;
  expect(again).toMatchObject({ approval_status: 1, num_pages: 2 });
  const most = packPost(DEMO.room12, { a: {}, b: {}, c: {} }, { item_id });
  const last = (await sendPost(felix, most.entries, params)).response;
  expect(last).toMatchObject({ approval_status: 0, num_pages: 3 });
  expect((await feed(felix)).filter((item) => item.item_id === `item.${item_id}`)).toHaveLength(1);
  // Nobody takes another's post over by its id.
  const amara = kivora.asClass(DEMO.room12, "person.amara");
  expect((await sendPost(amara, entries, { ...params, user_id: "person.amara" })).outcome).toBe(403);
});

test("two people change a post at once: both changes are there", async () => {
  const { item_id } = await post(teacher, DEMO.room12, { a: {}, b: {} });
  const edit = (pages: Parameters<typeof packPost>[1]) =>
    sendPost(teacher, packPost(DEMO.room12, pages, { item_id }).entries, { type: "update_item" });
  // Neither says which version it started from, so neither is refused, and the two are merged page
  // by page: the new caption of a, the deletion of b and the new page c all hold.
  await Promise.all([edit({ a: { caption: "one" }, b: "keep" }), edit({ a: "keep", b: "delete", c: {} })]);
  // The page that one had kept was removed by the other.
  const { item } = (await load(teacher, item_id)).response;
  expect(item.pages!.objects.map((page) => [page.item_page_id, page.caption])).toEqual([
    ["a", "one"],
    ["c", undefined],
  ]);
  // Each keeps the page that the other deletes: one of them hears that a post needs a page.
  const deletions = [edit({ a: "keep", c: "delete" }), edit({ a: "delete", c: "keep" })];
  const outcomes = (await Promise.all(deletions)).map(({ outcome }) => outcome);
  // Which of the two is first is left open, so the outcomes are compared without regard to order.
  expect(outcomes).toEqual(expect.arrayContaining([409, "OK"]));
  await teacher.post("/api/item/delete", { item_id });
  // A change that comes after the deletion doesn't bring the post back.
  expect((await edit({ a: {} })).outcome).toBe(404);
});

test("who saves a change of a post that somebody else has changed meanwhile hears of it, and can keep both", async () => {
  const original = await post(
    teacher,
    DEMO.room12,
    { a: { caption: "Beans" }, b: {} },
    { tagged_person_id_list: ["person.felix"] },
  );
  const { item_id, version } = original;
  const save = (caller: Caller, caption: string, editing: Record<string, string>) => {
    const { entries } = packPost(DEMO.room12, { a: { caption }, b: "keep" }, { item_id });
    // The version named is that of the original in each call, however often the post has been
    // saved since. Only the edit_id tells whose changes came in between.
    return sendPost(caller, entries, { type: "update_item", version: String(version), ...editing });
  };
  const [first, second] = [{ edit_id: randomUUID() }, { edit_id: randomUUID() }];
  const schoolAdmin = kivora.as(DEMO.schoolAdmin);
  // The reply to the first try may have got lost.
  for (const caption of ["Seven", "Seven beans"])
    expect((await save(teacher, caption, first)).outcome).toBe("OK");
  // The teacher's second try named the old version too and passed, because the newer one came from
  // their own edit_id. This edit_id is another, so the same old version means that somebody else's
  // work would be lost.
  const late = await save(schoolAdmin, "Eight beans", second);
  expect(late.error).toMatchObject({ error_code: 409, error_alert_button: { action: "continue" } });

  const both = { ...second, keep_both: "1" };
  // With keep_both the late change becomes a post of its own. The second try has the same edit_id
  // and must find that copy instead of making another.
  const copies = [await save(schoolAdmin, "Eight", both), await save(schoolAdmin, "Eight beans", both)];
  expect(new Set(copies.map(({ response }) => response.item_id)).size).toBe(1);
  const copy = copies[1]!.response;
  // Only page a was sent with content, and nobody was tagged. Page b and Felix's name come from
  // the original.
  expect(copy).toMatchObject({ text: "Eight beans", num_pages: 2, approval_status: 1 });
  expect(copy.people_tags.objects).toMatchObject([{ person_id: "person.felix" }]);
  expect((await load(family, item_id)).response.item.text).toBe("Seven beans");
  expect((await feed(teacher)).filter(({ text }) => text?.endsWith("beans"))).toHaveLength(2);
  // The example of an activity stays one, and out of the journal.
  const attached = { is_attachment: true, attachment_target_type: "prompt" } as const;
  const example = await post(teacher, DEMO.room12, { a: {} }, attached);
  const changed = packPost(DEMO.room12, { a: { caption: "Solved" } }, { item_id: example.item_id });
  const beside = { type: "update_item", edit_id: randomUUID(), keep_both: "1" };
  const { response: solution } = await sendPost(teacher, changed.entries, beside);
  expect(solution.attachment_target_type).toBe("prompt");
  expect((await feed(teacher)).map(({ text }) => text)).not.toContain("Solved");
  // An approval changes nothing that a change could hide.
  const waiting = await post(felix, DEMO.room12, { a: {} }, {}, asFelix);
  const info = { item_approval_info: [{ obj_id: waiting.item_id, version: waiting.version }] };
  await teacher.post("/api/class/bulk_approve_items_v3", { class_id: DEMO.room12, item_approval_info: info });
  const { entries } = packPost(DEMO.room12, { a: {} }, { item_id: waiting.item_id });
  // This version dates from before the approval and so is out of date, but with no change of
  // content in between it must not lead to a conflict.
  const params = { type: "update_item", version: String(waiting.version), ...asFelix };
  expect((await sendPost(felix, entries, params)).outcome).toBe("OK");
});

test("a child makes a draft of what is theirs alone, and takes no post from others by it", async () => {
  const { APPROVED, DRAFT, TO_BE_REVIEWED } = APPROVAL_STATUS;
  const together = { tagged_person_id_list: ["person.felix", "person.amara"] };
  const alone = { tagged_person_id_list: ["person.felix"] };
  // What counts is who would lose sight of the post. Tagged with Felix alone it becomes a draft,
  // even if a teacher made it. With Amara on it, too, an approved one is only sent back to be
  // reviewed, though the zip asks for a draft; one that was a draft already stays so.
  const cases: [what: string, original: ItemRecord, becomes: APPROVAL_STATUS][] = [
    ["their own", await post(felix, DEMO.room12, { a: {} }, {}, asFelix), DRAFT],
    ["a teacher's for them", await post(teacher, DEMO.room12, { a: {} }, alone), DRAFT],
    ["a common draft", await post(teacher, DEMO.room12, { a: {} }, { ...together, is_draft: true }), DRAFT],
    ["a common post", await post(teacher, DEMO.room12, { a: {} }, together), TO_BE_REVIEWED],
  ];
  const saveAsDraft = (caller: Caller, item_id: string, as = {}) => {
    const { entries } = packPost(DEMO.room12, { a: { caption: "More" } }, { item_id, is_draft: true });
    return sendPost(caller, entries, { type: "update_item", edit_id: item_id, ...as });
  };
  for (const [what, { item_id }, becomes] of cases) {
    // Once more, as when no answer came.
    for (const _ of [1, 2]) {
      const { response } = await saveAsDraft(felix, item_id, asFelix);
      // The name of the case stands on both sides so that a failure tells which one it was.
      expect([what, response.approval_status, response.text]).toEqual([what, becomes, "More"]);
    }
  }

  // All of them could change it then.
  const everyone = service.db.column("SELECT person_id FROM class_student WHERE class_id = @room12", DEMO);
  const ofAll = await post(teacher, DEMO.room12, { a: {} }, { tagged_person_id_list: everyone });
  // The teacher asks for a draft, but the post stays approved.
  expect((await saveAsDraft(teacher, ofAll.item_id)).response.approval_status).toBe(APPROVED);
});

test("a child who looks at an approved post, and changes nothing, takes it from nobody", async () => {
  const { APPROVED, DRAFT, TO_BE_REVIEWED } = APPROVAL_STATUS;
  const made = { tagged_person_id_list: ["person.felix"] };
  const nothing = { questions_json: {}, question_responses_json: {} };
  const question = { questionId: "q", questionText: "Why?", responseOptions: [] };
  // Page a is only kept in all three. Empty maps of questions and answers count as no change,
  // while a single question is enough to need a new look by the teacher.
  const cases: [what: string, fields: Partial<CanvasUploadManifest>, becomes: APPROVAL_STATUS][] = [
    ["a look", nothing, APPROVED],
    ["a question", { questions_json: { q: question } } as never, TO_BE_REVIEWED],
    ["a draft", { ...nothing, is_draft: true }, DRAFT],
  ];
  for (const [what, fields, becomes] of cases) {
    const { item_id, version } = await post(teacher, DEMO.room12, { a: {} }, made);
    const { entries } = packPost(DEMO.room12, { a: "keep" }, { item_id, ...fields });
    const { response } = await sendPost(felix, entries, { type: "update_item", edit_id: what, ...asFelix });
    expect([what, response.approval_status]).toEqual([what, becomes]);
    // A mere look must leave the version alone as well, or it would turn the next save by somebody
    // else into a conflict.
    expect(response.version === version).toBe(becomes === APPROVED);
  }
});

test("a page that no canvas could show is refused, and a stored one can be edited without what spoils it", async () => {
  const rect = { type: "rect", left: 10, top: 10, width: 5, height: 5 };
  // Each case is valid JSON, so it is the shape or the size of a value that has to be noticed, in
  // groups and paths as much as at the top.
  const cases: [what: string, objects: unknown[]][] = [
    ["nothing for an object", [rect, null]],
    ["a text for an object in a group", [{ type: "group", objects: ["rect"] }]],
    ["a place beyond all measure", [{ ...rect, left: 1e300 }]],
    ["a stroke that never ends", [{ type: "path", path: [["M", 0, 1e12]] }]],
  ];
  for (const [what, objects] of cases) {
    const { outcome } = await sendPost(
      teacher,
      packPost(DEMO.room12, { a: { objects: objects as object[] } }).entries,
    );
    expect([what, outcome]).toEqual([what, 400]);
  }
  const { item_id } = await post(teacher, DEMO.room12, { a: { objects: [rect] } });
  // Written straight into the database, as the upload would refuse such a page. 1e999 is valid
  // JSON but too large for a number, so parsing makes it Infinity. On loading, that object and the
  // null are dropped and the good rectangle stays.
  service.db.run("UPDATE item_page SET canvas = @canvas WHERE item_id = @item_id", {
    item_id,
    canvas: `{"objects":[null,${JSON.stringify(rect)},{"type":"rect","top":1e999}]}`,
  });
  const { item } = (await load(teacher, item_id, { load_content: "1" })).response;
  expect(item.pages!.objects[0]!.canvas_json).toMatchObject({ objects: [rect] });
});

test("links, questions and answers that no page could draw are left out", async () => {
  const link = { action: "link", payload: { type: "external", destination: "https://beans.test" } };
  const sound = { coords: CORNERS, angle: 0, actions: [link] };
  // The one good hotspot. The others are this one with one thing wrong, such as two corners
  // instead of four or an angle given as text. The action "toString" is among them because every
  // plain object has something by that name, which a careless lookup would take for a known
  // action.
  const hotspots = [
    { ...sound, coords: {} },
    { ...sound, coords: { tl, br } },
    { ...sound, angle: "0" },
    { ...sound, actions: [{ ...link, payload: { ...link.payload, destination: {} } }] },
    { ...sound, actions: [{ ...link, payload: { ...link.payload, externalLinkDetails: { title: {} } } }] },
    { ...sound, actions: [{ action: "video", payload: { captions: "en" } }] },
    { ...sound, actions: [{ action: "toString", payload: {} }] },
    sound,
  ];
  const question = { questionText: "Which?", responseOptions: ["A"] };
  // The post as a whole is accepted; only the parts that are wrong go.
  const posted = await post(
    teacher,
    DEMO.room12,
    { a: { hotspots } },
    {
      questions_json: {
        sound: question,
        a: { questionText: "Which?" },
        b: { ...question, questionText: {} },
      },
      question_responses_json: { sound: { response: ["A"] }, a: { response: "A" }, b: ["A"] },
    },
  );
  // Seven of the eight hotspots must be gone. Of the questions, a lacks its options and b has an
  // object for its text; of the answers, a has a text where a list belongs and b is a bare list.
  expect(posted.pages!.objects[0]!.composite_image_map.compositeImageMap).toEqual([sound]);
  expect(posted).toMatchObject({ questions: { sound: question }, question_responses: { sound: {} } });
  expect([posted.questions, posted.question_responses].map((part) => Object.keys(part!))).toEqual([
    ["sound"],
    ["sound"],
  ]);
});

test("uploads that try to do harm", async () => {
  const stranger = kivora.as(DEMO.twoSchools);
  const foreign = await upload(stranger);
  // This asks for a place to upload to, but nothing is ever sent there, so the id is known and has
  // no file.
  const granted = await teacher.post("/api/item/request_asset_upload", { file_extension: "png" });
  const send = async (entries: Record<string, Uint8Array>, caller = teacher) =>
    (await sendPost(caller, entries)).outcome;
  const image = (src_S3id: unknown) => packPost(DEMO.room12, { a: { objects: [{ src_S3id }] } }).entries;
  const withPicture = (bytes: Uint8Array) => ({
    ...packPost(DEMO.room12, { a: {} }).entries,
    "image_a.jpg": bytes,
  });
  // Names an uploaded file in the manifest as the picture of the page, which is another way in
  // than an entry of the zip and needs the same checks of owner and kind.
  const withPhoto = (s3_id: string) => {
    const { entries } = packPost(DEMO.room12, { a: {} });
    const manifest = JSON.parse(strFromU8(entries["item.json"]!)) as CanvasUploadManifest;
    manifest.files.image_a = { s3_id, width: 800, height: 600 };
    return { ...entries, "item.json": strToU8(JSON.stringify(manifest)) };
  };
  // The codes differ by reason: 409 for a file id that this caller can't use or that has no file,
  // 400 for content of the wrong form, and 403 for a caller who may not post there. An extra entry
  // with an odd name is no reason to refuse the rest.
  const cases: [what: string, outcome: unknown, expected: number | string][] = [
    ["a photo that is the page", await send(withPhoto(await upload(teacher))), "OK"],
    ["another's photo", await send(withPhoto(foreign)), 409],
    ["a film for a photo", await send(withPhoto(await upload(teacher, "webm"))), 400],
    ["another's file", await send(image(foreign)), 409],
    ["a file that never came", await send(image(granted.response.asset_s3_id)), 409],
    ["a path for a file", await send(image("../../kivora.sqlite")), 409],
    ["a script for a picture", await send(withPicture(strToU8("<svg onload=alert(1)>"))), 400],
    ["a class of others", await send(packPost(DEMO.harbour, { a: {} }).entries), 403],
    ["no manifest", await send({ a: JPEG }), 400],
    ["an id that is none", await send(packPost(DEMO.room12, { a: {} }, { item_id: "../x" }).entries), 400],
    ["a family in the journal", await send(packPost(DEMO.room12, { a: {} }).entries, family), 403],
    [
      "entry names like paths",
      await send({ ...packPost(DEMO.room12, { a: {} }).entries, "../../x": JPEG }),
      "OK",
    ],
  ];
  for (const [what, outcome, expected] of cases) expect([what, outcome]).toEqual([what, expected]);
  // A zip begins with "PK", and here nothing follows. The answer has to be an ordinary error with
  // a code, not a failure of the service.
  const noZip = await teacher.fetch("/api/item/add_zip", {
    method: "POST",
    body: "PK",
    headers: { "content-type": "application/zip" },
  });
  expect((await noZip.json()).error_dict.error_code).toBe(400);
});

test("what would hold others up is refused: pages far larger than their zip, of endless objects, or very deep", async () => {
  const send = async (canvas: string, caller = teacher) => {
    const { entries } = packPost(DEMO.room12, { a: {} });
    const reply = await caller.fetch("/api/item/add_zip?type=new_item", {
      method: "POST",
      headers: { "content-type": "application/zip" },
      body: new Uint8Array(zipSync({ ...entries, "canvas_a.json": strToU8(canvas) })),
    });
    // A refusal may come as an HTTP status or as a code within a reply of 200. Undefined means
    // that the post was accepted.
    return reply.status === 200 ? (await reply.json()).error_dict?.error_code : reply.status;
  };
  const objects = (count: number) => `{"objects":[${Array.from({ length: count }, () => "{}").join()}]}`;
  // The limit for objects on a page lies somewhere from 10,000 to 20,000.
  expect(await send(objects(10_000))).toBeUndefined();
  expect(await send(objects(20_001))).toBe(413);
  // Eleven million blanks pack into a very small zip, so only the unpacked size can give them
  // away. The family gets 403 for the same upload, as whether they may post matters more than its
  // size.
  const large = " ".repeat(11_000_000);
  expect([await send(large), await send(large, family)]).toEqual([413, 403]);
  // These are only some 10,000 characters with hardly an object, so neither of the other limits
  // would stop them. It is the depth that counts.
  expect(await send(`{"objects":[],"x":${"[".repeat(5000)}${"]".repeat(5000)}}`)).toBe(413);
});

test("a student tags only themselves, unless the class lets them; strangers' ids are left out", async () => {
  // Amara is in room 12 and Obi in room 3, and the third id is no child of either. Each class must
  // keep only its own.
  const tagged = {
    tagged_person_id_list: ["person.amara", "person.obi", DEMO.family],
    tag_id_list: ["tag.teacher_private"],
  };
  const people = (item: ItemRecord) => item.people_tags.objects.map(({ person_id }) => person_id);
  const own = await post(felix, DEMO.room12, { a: {} }, tagged, asFelix);
  // The student asked for Amara and for the teachers' folder and gets neither: the post shows the
  // student alone and isn't private.
  expect([people(own), own.is_teacher_private]).toEqual([["person.felix"], false]);
  expect(people(await post(teacher, DEMO.room12, { a: {} }, tagged))).toEqual(["person.amara"]);
  // Nor do they take a post out of the teachers' folder by sending it again without what they had asked for.
  const edit_id = randomUUID();
  const send = async (tag_id_list: string[]) => {
    const { entries } = packPost(DEMO.room12, { a: {} }, { item_id: edit_id, tag_id_list });
    // Both sends carry the same ids, so the second counts as a repeat of the first. The teacher
    // moves the post in between.
    const params = { type: "new_item", edit_id, upload_id: edit_id, ...asFelix };
    return (await sendPost(felix, entries, params)).response.item_id;
  };
  const item_id = await send(tagged.tag_id_list);
  await teacher.post("/api/item/update_item_tags", { item_id, added_tag_id_list: TEACHER_PRIVATE_TAG_ID });
  expect(await send([])).toBe(item_id);
  expect(service.db.count("SELECT is_private FROM item WHERE item_id = @item_id", { item_id })).toBe(1);
  const shared = kivora.asClass(DEMO.room3);
  expect(people(await post(shared, DEMO.room3, { a: {} }, tagged))).toEqual(["person.obi"]);
  // Whatever earlier tests have left unused is swept out before counting, so that the second sweep
  // can only remove what the refused post brought.
  await letADayPass();
  const countFiles = () => service.db.count("SELECT count(*) FROM stored_file");
  const before = countFiles();
  // On a device that the class shares, nobody is known to be the author, so a post without a name
  // is refused.
  await expect(post(shared, DEMO.room3)).rejects.toThrow("Pick a Student");
  await letADayPass();
  expect(countFiles()).toBe(before);
});

test("a note has words, a picture and a voice, and each can change alone", async () => {
  // This reads item_id only when called, so it may stand before the declaration. Later calls use
  // the id that the service has given the post.
  const note = (fields: object, files = {}) =>
    manifestZip({ item_id, class_id: DEMO.room12, ...fields } as never, files);
  let item_id: string = randomUUID();
  const picture = { file_name: "rear_image.png", width: 868, height: 439, action: "update" };
  const made = await sendPost(
    teacher,
    note(
      {
        item_primary_type: "text",
        metadata: { text: { content: "We counted 7 beans." } },
        files: { rear_image: picture, audio_recording: { file_name: "audio_recording.mp3", length: 3 } },
      },
      { "rear_image.png": JPEG, "audio_recording.mp3": JPEG },
    ),
  );
  // The duration is the length from the manifest; it can't come from the sound, as the bytes sent
  // for it are those of a JPEG.
  expect(made.response).toMatchObject({
    text: "We counted 7 beans.",
    audio_file_duration: 3,
    main_image_size: { width: 868, height: 439 },
  });
  ({ item_id } = made.response);
  // The manifest says for each file what becomes of it. The words change, the picture keeps its
  // address and the voice goes, its file only after a day.
  const kept = { rear_image: { action: "keep" }, audio_recording: { action: "delete" } };
  const edited = await sendPost(teacher, note({ metadata: { text: { content: "8 beans" } }, files: kept }), {
    type: "update_item",
  });
  expect(edited.response).toMatchObject({ text: "8 beans", main_image_url: made.response.main_image_url });
  expect(edited.response.audio_file_url).toBeUndefined();
  await letADayPass();
  expect(await fileStatus(made.response.audio_file_url!)).toBe(404);
  expect(await fileStatus(made.response.main_image_url!)).toBe(200);
});

test("older posts open in the editor, and keep their pictures, words and voice when they become pages", async () => {
  const { item_id } = service.db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE primary_item_type = 'image'",
  )!;
  const { item: photo } = (await load(teacher, item_id, { load_content: "1" })).response;
  const [page] = photo.pages!.objects;
  // A plain picture has to load as a page with that picture on its canvas, since that is what the
  // editor opens.
  expect(page!.canvas_json).toMatchObject({ objects: [{ type: "image", src: photo.main_image_url }] });
  // The id of the page that loading gave must be good for "keep" when it comes back. With a second
  // page the post turns into a collection, and its text and voice become the caption and voice of
  // the first.
  const { entries } = packPost(DEMO.room12, { [page!.item_page_id]: "keep", new: {} }, { item_id });
  expect((await sendPost(teacher, entries, { type: "update_item" })).response).toMatchObject({
    primary_item_type: "collection",
    num_pages: 2,
    main_image_url: photo.main_image_url,
    pages: { objects: [{ caption: photo.text, audio_caption_url: page!.audio_caption_url }, {}] },
  });
  expect(await fileStatus(page!.audio_caption_url!)).toBe(200);
});

test("a post made for a message needs no class, and is seen by its author alone", async () => {
  const attached = { attachment_target_type: "brevolin_message" };
  const { entries } = packPost(undefined, { a: { caption: "For the teacher" } }, attached);
  const { response } = await sendPost(family, entries);
  expect(response).toMatchObject({ approval_status: 1, ...attached, text: "For the teacher" });
  const { item_id } = response;
  const outcomes = [family, otherFamily, teacher].map(
    async (caller) => (await load(caller, item_id)).outcome,
  );
  // The post is approved and yet closed to everybody else, the teacher included, as it belongs to
  // no class.
  expect(await Promise.all(outcomes)).toEqual(["OK", 403, 403]);
  expect((await sendPost(felix, entries)).outcome).toBe(403);
});

test("work that a student has handed in without hearing of it can be sent again, with more on it", async () => {
  // Students of this class can't change what they have handed in.
  const student = kivora.as(DEMO.student);
  const draft = await post(student, DEMO.readingClub, { a: {} }, { is_draft: true });
  // Each call names the version of the draft, even once the work is handed in, as a page would
  // that never got an answer. It returns status and number of pages, or the error code.
  const handIn = async (pages: Parameters<typeof packPost>[1], edit_id: string, more = {}) => {
    const { entries } = packPost(DEMO.readingClub, pages, { item_id: draft.item_id });
    const params = { type: "update_item", edit_id, version: String(draft.version), ...more };
    const { outcome, response } = await sendPost(student, entries, params);
    return outcome === "OK" ? [response.approval_status, response.num_pages] : outcome;
  };
  const editing = randomUUID();
  expect(await handIn({ a: {} }, editing)).toEqual([0, 1]);
  // The first call has handed the draft in, after which this student may not change it. The same
  // edit_id shows that it is the same piece of work, so page b is still taken.
  expect(await handIn({ a: {}, b: {} }, editing)).toEqual([0, 2]);
  // What they did on another device meanwhile becomes a post of its own.
  const other = randomUUID();
  expect(await handIn({ a: {}, c: {}, d: {} }, other)).toBe(409);
  // The new post has the a, c and d that were sent and also b, which the other device had added:
  // four pages. The first post keeps its two.
  expect(await handIn({ a: {}, c: {}, d: {} }, other, { keep_both: "1" })).toEqual([0, 4]);
  const { item } = (await load(student, draft.item_id)).response;
  expect(item.num_pages).toBe(2);
  // Their teacher has given it to another child: to the page it is gone, as after a deletion.
  service.db.run("UPDATE item_person SET person_id = 'person.felix' WHERE item_id = @item_id", {
    item_id: draft.item_id,
  });
  expect(await handIn({ a: {} }, editing)).toBe(404);
});

test("what a child goes on drawing after their class has ended goes into their present one", async () => {
  const { db } = service;
  const student = kivora.as(DEMO.student);
  const lastYear = { class_id: "class.last-year" };
  const place = { person_id: DEMO.student, role: "student", join_date: 0 } as const;
  db.put("class", { ...lastYear, class_name: "Last Year", create_date: 0 });
  db.put("class_member", { ...lastYear, ...place });
  const draft = await post(student, lastYear.class_id, { a: {} }, { is_draft: true });
  expect(draft.permissions?.can_edit_item).toBe(true);
  // The draft had to be made while the class was still open. With an archive date its author can
  // see it but no longer edit it.
  db.change("class", { ...lastYear, archive_date: 1 });
  expect((await load(student, draft.item_id)).response.item.permissions?.can_edit_item).toBe(false);

  // They had it open. To the page the draft is gone, so it makes a new post of all that it has.
  const change = packPost(lastYear.class_id, { a: {} }, { item_id: draft.item_id });
  const late = { type: "update_item", edit_id: randomUUID() };
  expect((await sendPost(student, change.entries, late)).outcome).toBe(404);
  const { entries } = packPost(lastYear.class_id, { a: {} });
  // Sets or clears the date on which the student left their one present class, so that there is
  // first no class to move the work to and then one again.
  const leave = (leave_date: number | null) =>
    db.change("class_member", { class_id: DEMO.readingClub, person_id: DEMO.student, leave_date });
  leave(1);
  // Without one the page leaves, and keeps it until then.
  expect((await sendPost(student, entries)).outcome).toBe(403);
  leave(null);
  // The service doesn't move work into another class unasked: the first answer is an error with a
  // button, and sending again with keep_both agrees to it.
  expect((await sendPost(student, entries)).error?.error_alert_button?.title).toBe("Add to Journal");
  // The zip still names last year's class; the post goes into the present one all the same.
  const { response } = await sendPost(student, entries, { type: "new_item", keep_both: "1" });
  expect(response.class_id).toBe(DEMO.readingClub);
  // They have pressed "Cancel" just before the answer, and send it again.
  expect((await sendPost(student, entries)).response).toMatchObject({
    item_id: response.item_id,
    class_id: DEMO.readingClub,
  });
});

test("a child taken out of the class while they go on with a draft hears so at once, unless they have another one", async () => {
  const { db } = service;
  // Makes a draft, takes the child out of the class, sends a change, lets them in again and sends
  // the very same change once more. The result is the title of the first answer and the pages
  // after the second: 2 shows that the draft was still there to go on with.
  const goOn = async (child: Caller, class_id: string, person_id: string) => {
    const { item_id } = await post(child, class_id, { a: {} }, { is_draft: true }, { user_id: person_id });
    const { entries } = packPost(class_id, { a: {}, b: {} }, { item_id });
    const params = { type: "update_item", edit_id: item_id, user_id: person_id };
    db.change("class_member", { class_id, person_id, leave_date: 1 });
    const { error } = await sendPost(child, entries, params);
    // Their teacher lets them in again.
    db.change("class_member", { class_id, person_id, leave_date: null });
    const { response } = await sendPost(child, entries, params);
    return [error?.error_title, response.num_pages];
  };
  const student = kivora.as(DEMO.student);
  const hasLeft = ["You Aren't in This Class Any More", 2];
  expect(await goOn(felix, DEMO.room12, "person.felix")).toEqual(hasLeft);
  expect(await goOn(student, DEMO.readingClub, DEMO.student)).toEqual(hasLeft);
  const other = { class_id: DEMO.room3, person_id: DEMO.student };
  // With a second class there is somewhere for the work to go, so the answer changes from having
  // left to a post that is gone.
  db.put("class_member", { ...other, role: "student", join_date: 0 });
  // The page makes a post of its own of it, which goes there.
  const isGone = "This post no longer exists.";
  expect(await goOn(student, DEMO.readingClub, DEMO.student)).toEqual([isGone, 2]);
  // Later tests count on this student having only the one class.
  db.remove("class_member", other);

  // A device that the class shares names nobody, and nobody has left.
  const { entries } = packPost(DEMO.room12, { a: {} });
  const { CLASS_CODE_SHARED_DEVICE, CLASS_CODE_SINGLE_DEVICE } = ClassSignInMode;
  for (const [mode, title] of [
    [CLASS_CODE_SHARED_DEVICE, isGone],
    [CLASS_CODE_SINGLE_DEVICE, hasLeft[0]],
  ] as const) {
    // Only this one setting is changed and the others stay. It isn't put back, so the tests below
    // find room 12 in the last mode of this list.
    db.run(
      "UPDATE class SET settings = json_set(settings, '$.student_sign_in_mode_v2', @mode) WHERE class_id = @id",
      { mode, id: DEMO.room12 },
    );
    // The post was never sent before, so there is nothing to update. Where devices belong to
    // single children, the missing post is explained by having left the class; where they are
    // shared, it can't be.
    const { error } = await sendPost(kivora.asClass(DEMO.room12), entries, {
      type: "update_item",
      edit_id: "1",
    });
    expect(error?.error_title).toBe(title);
  }
});

test("a page that ended before the reply can ask whether just that upload has arrived", async () => {
  const { entries } = packPost(DEMO.room12, { a: {} });
  const hasArrived = async (upload_id: string) =>
    (await felix.get<{ has_arrived: boolean }>("/api/item/has_arrived", { upload_id })).response.has_arrived;
  const [first, second] = [randomUUID(), randomUUID()];
  await sendPost(felix, entries, { type: "new_item", ...asFelix, upload_id: first });
  // The answer goes by upload_id, not by the post, so an earlier upload of the same work can't be
  // taken for the latest.
  expect([await hasArrived(first), await hasArrived(second)]).toEqual([true, false]);
});

test("two children who go on with one drawing on a shared device each have a post of their own", async () => {
  const device = kivora.asClass(DEMO.room3);
  // Packed only for its new id, which both children then send, as the drawing is the same to the
  // device.
  const { item_id } = packPost(DEMO.room3, { a: {} });
  const send = async (child: string, pages: Parameters<typeof packPost>[1]) => {
    const { entries } = packPost(DEMO.room3, pages, { item_id, tagged_person_id_list: [child] });
    const { response } = await sendPost(device, entries);
    return [response.item_id, response.num_pages];
  };
  const first = await send("person.obi", { a: {} });
  const second = await send("person.lotte", { a: {}, b: {} });
  expect(second[0]).not.toBe(first[0]);
  // The child's name finds the right post among those made from this id, so Lotte's third page
  // goes into hers. Obi's, sent again below, still has its one page.
  expect(await send("person.lotte", { a: {}, b: {}, c: {} })).toEqual([second[0], 3]);
  expect(await send("person.obi", { a: {} })).toEqual(first);
});

test("a teacher hears when nobody whom they have chosen is left in the class, and may post all the same", async () => {
  const leave = (person_id: string, leave_date: number | null = 1) =>
    service.db.change("class_member", { class_id: DEMO.room12, person_id, leave_date });
  const send = async (names: string[], item_id: string, fields = {}, params = {}) => {
    // The answer of send is the list of those tagged in the end, or the error code if the post was
    // refused.
    const tagged_person_id_list = names.map((name) => `person.${name}`);
    const { entries } = packPost(DEMO.room12, { a: {} }, { item_id, tagged_person_id_list, ...fields });
    const { outcome, response } = await sendPost(teacher, entries, { type: "new_item", ...params });
    return outcome === "OK" ? response.people_tags.objects.map(({ person_id }) => person_id) : outcome;
  };
  const [arrived, next] = [randomUUID(), randomUUID()];
  expect(await send(["hana"], arrived)).toEqual(["person.hana"]);
  leave("person.hana");
  // The answer to that got lost.
  expect(await send(["hana"], arrived)).toEqual(["person.hana"]);
  // A draft for somebody who has left is refused outright, while a finished post gets 409, a
  // question that keep_both answers.
  expect(await send(["hana"], next, { is_draft: true })).toBe(400);
  expect(await send(["hana"], next)).toBe(409);
  expect(await send(["hana"], next, {}, { keep_both: "1" })).toEqual([]);
  // As long as one of those chosen is still there, the others are dropped without a question. Nor
  // is there one below, where nobody was chosen to begin with.
  expect(await send(["hana", "felix"], next)).toEqual(["person.felix"]);
  expect(await send([], next)).toEqual([]);
  // Hana is let in again for the tests that follow.
  leave("person.hana", null);
});

test("who corrects a name, folders or skills after a lost answer finds the post as they want it", async () => {
  const send = async (by: Caller, classId: string, item_id: string, chosen: object) => {
    const { entries } = packPost(classId, { a: {} }, { item_id, ...chosen });
    // All three ids are the same in each send, so the second counts as a correction of the first
    // and not as another piece of work.
    const query = { type: "new_item", edit_id: item_id, upload_id: item_id };
    return (await sendPost(by, entries, query)).response as ItemRecord;
  };
  const [device, drawing] = [kivora.asClass(DEMO.room3), randomUUID()];
  await send(device, DEMO.room3, drawing, { tagged_person_id_list: ["person.obi"] });
  // Unlike the two children who share a drawing above, these sends have an edit_id in common. So
  // Lotte takes Obi's place on the one post instead of getting her own.
  const corrected = await send(device, DEMO.room3, drawing, { tagged_person_id_list: ["person.lotte"] });
  expect(corrected.people_tags.objects.map(({ person_id }) => person_id)).toEqual(["person.lotte"]);

  // Nobody gets what a child throws away, unless a teacher has looked at it.
  const giveUp = (edit_id: string) => device.post("/api/item/delete", { item_id: drawing, edit_id });
  const isThere = () => service.db.has("SELECT 1 FROM item WHERE edit_id = @drawing", { drawing });
  // Whoever doesn't know the edit_id can't throw the post away from the shared device; with the
  // right one it goes.
  await giveUp(randomUUID());
  expect(isThere()).toBe(true);
  await giveUp(drawing);
  expect(isThere()).toBe(false);

  // Nor does anybody hear a voice that was taken away again.
  const spoken = { item_id: randomUUID(), class_id: DEMO.room12, item_primary_type: "text", metadata: {} };
  const audio_recording = { file_name: "voice.mp3", length: 3 };
  for (const files of [{ audio_recording }, {}]) {
    // The zip brings the sound both times, but the second manifest doesn't name it. The manifest
    // decides, and the voice is gone from the post.
    const { response } = await sendPost(
      teacher,
      manifestZip({ ...spoken, files } as never, { "voice.mp3": JPEG }),
    );
    expect(response.audio_file_duration).toBe(files.audio_recording?.length);
  }

  const [skill_id] = service.db.column("SELECT skill_id FROM skill WHERE person_id = 'person.priya'");
  const chosen = {
    tag_id_list: ["tag.1", TEACHER_PRIVATE_TAG_ID],
    tagged_skills: { updates: [{ skill_id, score: 2 }] },
  };
  const note = randomUUID();
  const { item_id } = await send(teacher, DEMO.room12, note, chosen);
  const colleague = kivora.as(DEMO.coteacher);
  await colleague.post("/api/item/update_item_tags", { item_id, added_tag_id_list: "tag.2" });
  // The author now wants no folders and no skills, so tag.1, the teachers' folder and the score
  // are taken back. The colleague's tag.2 was not among what the first send had chosen, and stays.
  await send(teacher, DEMO.room12, note, { tag_id_list: [] });
  const { tag_ids, num_assessments } = (await load(teacher, item_id)).response.item;
  expect([tag_ids, num_assessments ?? 0]).toEqual([["tag.2"], 0]);
});
