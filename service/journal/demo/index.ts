/*
 * Fills a service with a sample journal, writing rows straight into its tables and copying sample
 * media into its file store. makeDemoJournal stores the skills and then walks POSTS, where addPost
 * writes an item before its pages, tags, likes and comments. Both addPost and addDemoTemplate
 * build pages through addPage, which stores media through a `keep` callback bound to one class or
 * to none. summarizePages runs once the pages of an item are written, and addOlderParts then
 * completes the items of older kinds.
 */
import { randomBytes } from "node:crypto";
import { copyFileSync, mkdirSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { APPROVAL_STATUS, ItemType } from "../../../src/core/records/enums";
import { DAY } from "../../days";
import { pathOf } from "../../files/stored_files";
import { DEMO } from "../../people/demo";
import type { Service } from "../../service";
import type { StoredAttachment } from "../items";
import { tagWithPeople } from "../tags";
import { takeFiles } from "../item_files";
import { summarizePages } from "../upload/save_pages";
import { BEANS, DRAWINGS } from "./drawings";
import { canvasOf, canvasOfPicture, hotspotsOf, PAGE_SIZE, PICTURE_PIXELS } from "./pages";
import { POSTS, SKILLS, type DemoPage, type DemoPost } from "./posts";

/**
 * The slash at the end matters: without it, `new URL(file, FILES)` would look beside the folder
 * instead of in it.
 */
const FILES = new URL("files/", import.meta.url);
/**
 * Stored as the duration of the tune, not measured from it, so the number and the file have to
 * change together.
 */
const TUNE_SECONDS = 5;
const FILM_SECONDS = 4;

/** Ids are fixed, so that tests can name a post by its place in the list. */
export function demoItemId(place: number): string {
  // The place is padded to twelve digits, so 7 ends in `000000000007`. makeDemoJournal counts
  // places from 1.
  return `item.00000000-0000-4000-8000-${String(place).padStart(12, "0")}`;
}

/** A journal to look around in: posts of every kind, with what people said to them. */
export function makeDemoJournal(service: Service): void {
  const { db, now } = service;
  // Each skill gets a thousandth more than the one before, the fourth 0.003, so that their dates
  // keep the order of the list even when all are stored at one moment.
  for (const [index, [code, name, subject, grade_level, isSchools]] of SKILLS.entries()) {
    db.put("skill", {
      skill_id: `skill.${code}`,
      code,
      name,
      subject,
      grade_level,
      create_date: now() + index / 1000,
      ...(isSchools ? { org_id: DEMO.school } : { person_id: DEMO.teacher }),
    });
  }
  for (const [index, post] of POSTS.entries()) addPost(service, post, demoItemId(index + 1));
}

function addPost(service: Service, post: DemoPost, item_id: string): void {
  const { db, now } = service;
  const { kind = ItemType.COLLECTION, classId: class_id = DEMO.room12, by, pages, state } = post;
  const create_date = Math.round(now() - post.days * DAY);
  const keep = (file: string) => keepDemoFile(service, class_id, file);
  // An empty `by` tags every student of the class and makes the teacher the author. Otherwise the
  // first name is the author: `["felix", "amara"]` tags both, and `person.felix` made it.
  const people = by.length ? by.map((name) => `person.${name}`) : studentsOf(service, class_id);
  const author_id = by.length ? people[0] : DEMO.teacher;
  // STATUS has entries for draft and waiting alone, so a private, pinned or stateless post is
  // stored as approved. Privacy and pinning have columns of their own.
  db.put("item", {
    item_id,
    class_id,
    author_id,
    primary_item_type: kind,
    create_date,
    approval_status: APPROVAL_STATUS[STATUS[state ?? ""] ?? "APPROVED"],
    share_token: randomBytes(16).toString("hex"),
    is_private: state === "private",
    is_pinned: state === "pinned",
    pin_date: create_date,
    is_on_blog: Boolean(post.isOnBlog),
  });
  // The post itself is passed, because its `kind` is still undefined when it was made in the
  // editor. The local `kind` is COLLECTION by now and would turn its pages into flat pictures.
  for (const [position, page] of pages.entries()) addPage(service, page, { item_id, position, keep }, post);
  if (pages.length) summarizePages(db, item_id);
  if (kind !== ItemType.COLLECTION) addOlderParts(service, post, item_id, keep);
  tagWithPeople(db, item_id, people, []);

  for (const tag_id of post.folders ?? []) db.put("item_tag", { item_id, tag_id });
  for (const [code, score] of Object.entries(post.skills ?? {}))
    db.put("item_skill", { item_id, skill_id: `skill.${code}`, score, score_date: create_date });
  for (const [index, person_id] of (post.likes ?? []).entries())
    db.put("item_like", { item_id, person_id, like_date: create_date + index });
  for (const person_id of post.seenBy ?? [])
    db.put("item_seen", { item_id, person_id, seen_date: create_date });
  // Comments are dated 600 seconds apart, beginning 600 after the post. One without the third
  // value counts as approved.
  for (const [index, [author, words, isWaiting]] of (post.comments ?? []).entries()) {
    db.put("item_comment", {
      comment_id: `comment.${item_id}.${index}`,
      item_id,
      class_id,
      author_id: author,
      text: words,
      is_approved: !isWaiting,
      create_date: create_date + 600 * (index + 1),
    });
  }
  if (post.note) {
    db.put("private_note", {
      private_note_id: `private_note.${item_id}`,
      item_id,
      author_id: DEMO.teacher,
      text: post.note,
      create_date: create_date + 900,
    });
  }
}

/** A page that was made for an activity, with a question on it if there is one. */
export function addDemoTemplate(
  service: Service,
  page: DemoPage,
  { item_id, author_id, question }: { item_id: string; author_id: string; question?: Question },
): void {
  const { db, now } = service;
  const questions = question && JSON.stringify({ [question.questionId]: question });
  db.put("item", {
    item_id,
    author_id,
    questions,
    create_date: now(),
    primary_item_type: ItemType.COLLECTION,
    approval_status: APPROVAL_STATUS.APPROVED,
    is_listed: 0,
    attachment_target_type: "prompt",
    share_token: randomBytes(16).toString("hex"),
  });
  const keep = (file: string) => keepDemoFile(service, null, file);
  // No post is passed, so `kind` is undefined and the page gets the editor's canvas of strokes and
  // labels.
  addPage(service, page, { item_id, position: 0, keep });
  if (question) {
    // Positions count from the middle of the page. The invisible rect reaches from -415 to 415,
    // 115 beyond the page at top and bottom, and the question takes -390 to -140 of that.
    const added = [
      // The page has room for the question above the drawing, and for the pens below it.
      {
        type: "rect",
        kivoraImplicitBounds: true,
        left: 0,
        top: 0,
        originX: "center",
        originY: "center",
        width: PAGE_SIZE.width,
        height: 830,
        strokeWidth: 0,
        opacity: 0,
        selectable: false,
        evented: false,
      },
      {
        type: "kivoraQuestionWidget",
        questionId: question.questionId,
        left: 0,
        top: -265,
        width: 330,
        height: 250,
        originX: "center",
        originY: "center",
      },
    ];
    // `[#]` appends, so the question lies above the rect. Without `json()` the object would be
    // inserted as a quoted string. Matching by item is enough, as a template has one page.
    for (const object of added) {
      db.run(
        "UPDATE item_page SET canvas = json_insert(canvas, '$.objects[#]', json(@object)) WHERE item_id = @item_id",
        { item_id, object: JSON.stringify(object) },
      );
    }
  }
  summarizePages(db, item_id);
}

interface Question {
  questionId: string;
  questionText: string;
  [property: string]: unknown;
}

const STATUS: Record<string, keyof typeof APPROVAL_STATUS> = { draft: "DRAFT", waiting: "TO_BE_REVIEWED" };

/**
 * Every call makes another copy under a new name, so a file that is used twice on a page has to be
 * kept once and its name reused.
 */
type Keep = (file: string) => string;

interface PagePlace {
  item_id: string;
  position: number;
  keep: Keep;
}

function addPage(
  service: Service,
  { drawing, caption, ...media }: DemoPage,
  { item_id, position, keep }: PagePlace,
  { kind, text, hasVoice }: Partial<DemoPost> = {},
): void {
  const drawn = DRAWINGS[drawing]();
  // Links in drawings are paths until the origin is put in front. The link is replaced by a copy:
  // if its object were shared, writing to it would add the origin again on the next use.
  for (const label of drawn.labels ?? []) {
    if (label.link) label.link = { ...label.link, url: service.pageOrigin + label.link.url };
  }
  const image = keep(`${drawing}.jpg`);
  // A label with sound needs the tune too, but only a voice on the page or the post makes it an
  // audio caption. Both use the same stored copy.
  const needsSound = media.hasVoice || hasVoice || drawn.labels?.some((label) => label.hasSound);
  const sound = needsSound ? keep("xylophone.mp3") : null;
  const voice = media.hasVoice || hasVoice ? sound : null;
  // The film of an older post goes on its item, in addOlderParts, so `hasVideo` does nothing for a
  // page of such a post.
  const video = media.hasVideo && !kind ? keep("kite.webm") : null;
  // `slice(5)` cuts off `item.`, so the first page of `item.abc` is `item_page.abc-1`. Ids have to
  // start with a prefix of that length.
  const item_page_id = `item_page.${item_id.slice(5)}-${position + 1}`;
  const canvas = kind ? canvasOfPicture(image, PICTURE_PIXELS) : canvasOf(drawn, sound ?? undefined);
  service.db.put("item_page", {
    item_id,
    item_page_id,
    position,
    link_ref_id: `ref.${item_page_id}`,
    image,
    image_width: PAGE_SIZE.width,
    image_height: PAGE_SIZE.height,
    // The editor shows the words and the voice of an older post with its first page.
    caption: caption ?? (position === 0 ? text : null),
    audio_caption: voice,
    audio_caption_duration: voice ? TUNE_SECONDS : null,
    video,
    video_duration: video ? FILM_SECONDS : null,
    hotspots: JSON.stringify(kind ? [] : hotspotsOf(drawn, sound ?? "")),
    canvas: JSON.stringify(canvas),
  });
  takeFiles(service, item_id, item_page_id, [image, sound, video]);
}

/** What posts of the older kinds hold beside their pictures. */
function addOlderParts(
  service: Service,
  { kind, text, hasVoice }: DemoPost,
  itemId: string,
  keep: Keep,
): void {
  // A second copy, for the item: addPage has already stored one for the page.
  const audio = hasVoice ? keep("xylophone.mp3") : null;
  const video = kind === ItemType.VIDEO ? keep("kite.webm") : null;
  const pdf = kind === ItemType.PDF ? keep("bean_diary.pdf") : undefined;
  // Keyed by the kinds that have an attachment. Looking up another kind gives undefined, which is
  // stored as null.
  const attachments: Record<string, StoredAttachment> = {
    pdf: { file: pdf, description: "2 pages", num_pages: 2 },
    link: { url: service.pageOrigin + BEANS.url, description: BEANS.title },
  };
  const attachment = attachments[kind!];
  // Where a file is null, `&&` passes the null on as its duration. `max` lifts a page count of 0
  // to 1 and leaves higher ones.
  service.db.run(
    `UPDATE item SET text = @text, audio = @audio, audio_duration = @audioSeconds, video = @video,
       video_duration = @videoSeconds, attachment = @attachment, file_mime_type = @type, num_pages = max(num_pages, 1)
     WHERE item_id = @itemId`,
    {
      itemId,
      text,
      audio,
      audioSeconds: audio && TUNE_SECONDS,
      video,
      videoSeconds: video && FILM_SECONDS,
      attachment: attachment ? JSON.stringify(attachment) : null,
      type: pdf ? "application/pdf" : null,
    },
  );
  takeFiles(service, itemId, itemId, [audio, video, pdf]);
}

function studentsOf({ db }: Service, classId: string): string[] {
  return db.column("SELECT person_id FROM class_member WHERE class_id = @classId AND role = 'student'", {
    classId,
  });
}

/**
 * The extension is what follows the first dot, so a sample's name may hold just one. The folder
 * has to exist before the copy is made. Random names keep apart the pages that use the same
 * sample.
 */
export function keepDemoFile(service: Service, class_id: string | null, file: string): string {
  const name = `${randomBytes(16).toString("hex")}.${file.split(".")[1]}`;
  const path = pathOf(service, name);
  mkdirSync(dirname(path), { recursive: true });
  copyFileSync(new URL(file, FILES), path);
  const { size } = statSync(path);
  service.db.put("stored_file", { name, class_id, grant_date: service.now(), size, is_held: true });
  return name;
}
