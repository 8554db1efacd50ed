/*
 * Tests when the PDF attached to a post is dropped, refused or hidden from strangers. The tests
 * share one service and the files uploaded at the top, but make posts of their own. Pages `first`
 * and `second` stand for the pages of the PDF, and withPdf ties them to it by listing their
 * pictures.
 */
import { expect, test } from "vitest";
import type { ItemRecord } from "../../src/core/records/item";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { JPEG, packPost, post, sendPost, upload } from "./test_posts";

const kivora = await startTestService();
const { db } = kivora.service;
const teacher = kivora.as(DEMO.teacher);
/**
 * The bare signature of a PDF, without pages: the number of pages is whatever withPdf claims.
 */
const pdf = await upload(teacher, "pdf", Buffer.from("%PDF-"));
const pictures = [await upload(teacher, "jpg", JPEG), await upload(teacher, "jpg", JPEG)];
const [first, second] = pictures.map((src_S3id) => ({
  objects: [{ type: "image", src_S3id, width: 100, height: 100 }],
}));

const withPdf = (num_pages: number, page_s3_ids?: string[]) => ({
  tagged_person_id_list: ["person.felix"],
  s3_pdf_attachment: { s3_id: pdf, num_pages, page_s3_ids },
});

// In the first case the picture of b is on no page after the deletion, so the document goes. In
// the second no pictures are listed, so nothing shows that b came from it. In the third the
// deleted c was never part of it.
test.each([
  ["a page of it", { a: first! }, { a: "keep", b: "delete" }, true],
  ["a page of an older post", { a: first! }, { a: "keep", b: "delete" }, false],
  ["a page that was added", { a: first!, c: {} }, { a: "keep", b: "keep", c: "delete" }, true],
] as const)(
  "without %s, a post shows the whole document no more: %s",
  async (what, pages, change, isMarked) => {
    const fields = withPdf(2, isMarked ? pictures : []);
    const { item_id, attachment } = await post(teacher, DEMO.room12, { b: second!, ...pages }, fields);
    expect(attachment?.url).toContain(pdf);
    const { entries } = packPost(DEMO.room12, change, { item_id });
    const { response } = await sendPost(teacher, entries, { type: "update_item" });
    // Counts the pages that are left: 1, 1 and 2 in the three cases.
    expect(response.num_pages).toBe(Object.values(change).filter((action) => action === "keep").length);
    expect(response.attachment !== undefined).toBe(what !== "a page of it");
  },
);

test("others take pictures into posts of their own, but never the document", async () => {
  const felix = kivora.asClass(DEMO.room12, "person.felix");
  const send = async (fields = {}) => {
    const { entries } = packPost(DEMO.room12, { a: first! }, fields);
    return (await sendPost(felix, entries, { type: "new_item", user_id: "person.felix" })).outcome;
  };
  // The same page with the teacher's picture passes, so the 409 is due to the document alone.
  expect([await send(), await send(withPdf(2))]).toEqual(["OK", 409]);
});

const bar = { type: "kivoraRoundedRect", width: 50, height: 10, fill: "#000000" };
const covered = { objects: [...second!.objects, bar] };
const photo = { type: "image", src_S3id: await upload(teacher, "jpg", JPEG), width: 100, height: 100 };
const cover = { objects: [photo, { type: "textbox", text: "Our news" }] };

// A bar on a page of the document hides it, while objects on an added page don't. The last case
// differs from the one before in its page count alone, 21 instead of 2.
test.each([
  ["on which nothing was covered", { a: first!, b: second! }, 2, true],
  ["to which a page with a photo and a title was added", { c: cover, a: first!, b: second! }, 2, true],
  ["with a bar over a name", { a: first!, b: covered }, 2, false],
  ["with a bar, but more pages than one can draw on", { a: first!, b: covered }, 21, true],
])("strangers get the document %s", async (_what, pages, count, isOpen) => {
  const { item_id } = await post(teacher, DEMO.room12, pages, withPdf(count, pictures));
  const { share_token } = db.get<{ share_token: string }>(
    "SELECT share_token FROM item WHERE item_id = @item_id",
    { item_id },
  )!;
  const opens = async (caller = kivora.visitor) => {
    const { response } = await caller.get<{ item: ItemRecord }>("/api/item_v2", { item_id, share_token });
    return response.item.attachment !== undefined;
  };
  // The family opens the same post with the same token, which shows that the document is withheld
  // and not lost.
  expect([await opens(), await opens(kivora.as(DEMO.family))]).toEqual([isOpen, true]);
});
