/*
 * Checks how a stored drawing comes back through `restoreFiles`, and when `hasContent` finds
 * anything worth going on with. The drawings for both come from one helper, whose pages carry no
 * mark of a change, so that each test adds just what it is about.
 */
import { expect, test } from "vitest";
import type { SavedObject } from "../../canvas";
import { restoreFiles } from "./restore_files";
import { hasContent, type PostContent } from "./unfinished_post";

const drawing = (ids: string[], objects: SavedObject[] = []) => {
  const captionData = { text: null, audio: null, audioCaptionDuration: null };
  const pageData = ids.map((id) => ({ id, fabricData: { objects }, videoData: null, captionData }));
  return { type: "canvas", data: { pageData, unSavedObjects: [] }, attachment: null } as PostContent & {
    type: "canvas";
  };
};

test("what was drawn beside a film that the device had no room for comes back", () => {
  const stroke = { type: "path" };
  const [photo, film] = ["photo", "film"].map((name) => ({ type: "image", src: `blob:${name}` }));
  const content = drawing(["page"], [stroke, film!, photo!]);
  // Only the photo has a file here. The film's address stays on the page without one, as after a
  // save that ran out of room.
  const data = { ...content.data, files: { "blob:photo": new Blob(["photo"]) } };
  const post = { ...content, data, personId: "person", classId: "class", id: "1", timestamp: 1 };
  // Node's own object addresses begin with "blob:node", so the old "blob:photo" would not match:
  // the photo must have been given a new one.
  expect(restoreFiles(post)).toMatchObject({
    data: {
      pageData: [{ fabricData: { objects: [stroke, { src: expect.stringMatching(/^blob:node/) }] } }],
      unSavedObjects: [{ url: "blob:film" }],
    },
  });
});

test("of a note blanks are nothing to go on with, but a voice is", () => {
  const note = { text: " \n", audio: null, audioTime: 0 };
  const notes = [note, { ...note, text: " a" }, { ...note, audio: "data:audio/mp3;base64,AAEC" }];
  // " \n" is trimmed to nothing, " a" leaves "a", and the third note counts for its audio alone,
  // though its text is blank.
  expect(notes.map((data) => hasContent({ type: "text", data }))).toEqual([false, true, true]);
});

test.for([
  ["only opened", ["a", "b"], false],
  ["put into another order", ["b", "a"], true],
  ["reduced by its last page", ["a"], true],
] as const)("a stored post that was %s", ([, ids, isWorth]) => {
  const stored = ["a", "b"].map((item_page_id) => ({ item_page_id }));
  // Ids are compared by position: with "b", "a" the first already differs, and with "a" alone the
  // stored "b" meets undefined.
  expect(hasContent(drawing([...ids]), stored as never)).toBe(isWorth);
});
