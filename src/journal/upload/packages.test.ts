/*
 * Checks what a post looks like on arrival: `canvasPackage` or `notePackage` builds it from
 * made-up editor data, and most tests then zip and unzip it through `unpack`. They compare the
 * names of the zip entries, which show what was sent as bytes, with the manifest, which shows what
 * was only named by its storage id.
 */
import { unzipSync } from "fflate";
import { expect, test } from "vitest";
import type { CanvasUploadData, PageUploadData } from "../../creative_tools";
import { newItemEditorData, type ItemEditorData } from "../records/item_editor_data";
import { canvasPackage } from "./canvas_package";
import { notePackage } from "./note_package";
import { packZip, type PostPackage } from "./post_package";

/**
 * The first test expects exactly the bytes 0, 1 and 2 back from this picture.
 */
const PNG = "data:image/png;base64,AAEC";
const FIELDS = { item_id: "a-uuid", class_id: "class.1", is_draft: false };

/**
 * A changed page with a picture and an empty canvas; each test overrides only what it is about.
 */
const page = (changes: Partial<PageUploadData> = {}): PageUploadData => ({
  action: "update",
  compositeImageDataUrl: PNG,
  width: 400,
  height: 300,
  linkRefId: "ref",
  compositeImageMap: [],
  fabricData: { objects: [] },
  videoData: null,
  captionData: { text: null, audio: null, audioCaptionDuration: null },
  ...changes,
});

/**
 * The pages are sorted in the order in which the test lists them. Each drawing also has a deleted
 * page "gone", which must reach the manifest without adding an entry.
 */
const drawing = (pages: CanvasUploadData["pages"], others: Partial<ItemEditorData> = {}) => ({
  ...newItemEditorData(),
  canvasUpload: { sortedPageIds: Object.keys(pages), pages, deletedPages: ["gone"] },
  ...others,
});

/** What the service finds. */
async function unpack(content: PostPackage) {
  // Goes through the real `packZip`, so "item.json" and decoded data URLs are covered as well.
  const zip = new Uint8Array(await (await packZip(content)).arrayBuffer());
  const entries = unzipSync(zip);
  const text = (name: string) => JSON.parse(new TextDecoder().decode(entries[name])) as never;
  return { names: Object.keys(entries), entries, manifest: content.manifest, text };
}

test("changed pages go with picture and canvas, the others only by name", async () => {
  // One object lies directly on the canvas and another inside a group, to show that addresses are
  // removed at both depths while storage ids stay.
  const object = { type: "image", src: "blob:1", src_S3id: "photo.png" };
  const group = {
    type: "group",
    objects: [{ type: "kivoraVideo", videoSrc: "blob:2", videoSrc_S3id: "film.mp4" }],
  };
  const changed = page({
    fabricData: { objects: [object, group] },
    captionData: {
      text: "A frog",
      audio: { audioUrl: "blob:3" },
      audioId: "voice.mp3",
      audioCaptionDuration: 3,
    },
  });
  // One page for each way through `addPage`: with a picture, kept, with no picture at all, and
  // with a photo that is already stored.
  const item = drawing({
    one: changed,
    two: { action: "keep" },
    bare: page({ compositeImageDataUrl: undefined }),
    photo: page({ photoId: "photo.png" }),
  });
  const { names, entries, manifest, text } = await unpack(await canvasPackage(item, FIELDS));

  // Entries keep the order in which they were added, and "item.json" comes last. "two" has none
  // because it is kept, and "photo" has a canvas but no image because its picture is named by
  // `s3_id`.
  expect(names).toEqual([
    "image_one.png",
    "canvas_one.json",
    "canvas_bare.json",
    "canvas_photo.json",
    "item.json",
  ]);
  expect([...entries["image_one.png"]]).toEqual([0, 1, 2]);
  expect(text("canvas_one.json")).toEqual({
    objects: [
      { type: "image", src_S3id: "photo.png" },
      { type: "group", objects: [{ type: "kivoraVideo", videoSrc_S3id: "film.mp4" }] },
    ],
  });
  // The round trip puts the manifest through the same serialisation as the zip, where undefined
  // fields drop out.
  expect(text("item.json")).toEqual(JSON.parse(JSON.stringify(manifest)));
  expect(manifest).toMatchObject({
    ...FIELDS,
    item_primary_type: "collection",
    sorted_item_page_ids: ["one", "two", "bare", "photo"],
    pages: {
      one: {
        action: "update",
        composite_image_file_key: "image_one",
        canvas_json_file_key: "canvas_one",
        caption: "A frog",
        audio_caption_id: "voice.mp3",
        audio_caption_duration: 3,
      },
      two: { action: "keep" },
      gone: { action: "delete" },
    },
    files: {
      image_one: { file_name: "image_one.png", width: 400, height: 300, action: "update" },
      image_photo: { s3_id: "photo.png", width: 400, height: 300, action: "update" },
    },
  });
  // `toMatchObject` ignores surplus keys, so the absence of this one needs a check of its own.
  expect(manifest).not.toHaveProperty("pages.bare.composite_image_file_key");
});

test("a PDF goes along unless it has arrived before", async () => {
  // Without `pageMarks` there are no page pictures to compare, so the attachment is kept although
  // the only page is unchanged.
  const attachment = {
    name: "story.pdf",
    numPages: 25,
    mimeType: "application/pdf",
    file: new Blob(["%PDF-"]),
  };
  const kept = { one: { action: "keep" as const } };
  const packed = await unpack(await canvasPackage(drawing(kept, { attachment }), FIELDS));
  expect(packed.names).toEqual(["attachment.pdf", "item.json"]);
  expect(packed.manifest).toMatchObject({
    files: { attachment: { num_pages: 25 } },
    s3_pdf_attachment: null,
  });

  // The file is still there, but the storage path takes precedence: the PDF is named in the
  // manifest and its bytes stay out of the zip.
  const stored = { ...attachment, pdfS3Path: "story.pdf" };
  const named = await unpack(await canvasPackage(drawing(kept, { attachment: stored }), FIELDS));
  expect(named.names).toEqual(["item.json"]);
  expect(named.manifest).toMatchObject({ s3_pdf_attachment: { s3_id: "story.pdf", num_pages: 25 } });
});

test("a PDF stays behind once one of its pages is gone", async () => {
  const attachment = { name: "reports.pdf", pdfS3Path: "reports.pdf", pageMarks: ["pdf.1", "pdf.2"] };
  // Each page holds the picture of one PDF page, tied to it by its mark: pdf.1 becomes 0.jpg and
  // pdf.2 becomes 1.jpg.
  const [one, two] = attachment.pageMarks.map((originalSource, index) =>
    page({ fabricData: { objects: [{ type: "image", src_S3id: `${index}.jpg`, originalSource }] } }),
  );
  const sent = async (pages: CanvasUploadData["pages"]) =>
    (await canvasPackage(drawing(pages, { attachment }), FIELDS)).manifest.s3_pdf_attachment;
  // A page of one's own carries no mark and doesn't stand in the way of the PDF.
  expect(await sent({ one: one!, two: two!, own: page() })).toMatchObject({
    page_s3_ids: ["0.jpg", "1.jpg"],
  });
  // Nothing on the remaining pages has the mark pdf.2, so its place is undefined and the whole
  // attachment is left out.
  expect(await sent({ one: one!, own: page() })).toBeNull();
});

test("a note goes as words, picture and voice; an edit sends only what has changed", async () => {
  const note = {
    ...newItemEditorData(),
    text: "Hello",
    backgroundImageData: PNG,
    audio: "data:audio/mp3;base64,AAEC",
    audioTime: 2,
  };
  const size = { width: 868, height: 439 };
  // Without actions the note counts as new, so its picture and its voice are both packed.
  const fresh = await unpack(notePackage(note, size, FIELDS));
  expect(fresh.names).toEqual(["rear_image.png", "audio_recording.mp3", "item.json"]);
  expect(fresh.manifest).toMatchObject({
    metadata: { text: { content: "Hello" } },
    files: { rear_image: size, audio_recording: { length: 2 } },
  });

  // The picture is still a data URL, yet "keep" holds it back. The voice stays out because its
  // address is no data URL.
  const stored = { ...note, text: "", audio: "http://files/voice.mp3" };
  const edit = notePackage(stored, size, FIELDS, { rear_image_action: "keep", audio_action: "keep" });
  expect(edit.entries).toEqual({});
  expect(edit.manifest).toMatchObject({
    metadata: {},
    files: {
      drawing_image: { action: "keep" },
      text_image: { action: "keep" },
      rear_image: { action: "keep" },
      audio_recording: { action: "keep", length: 2 },
    },
  });
});
