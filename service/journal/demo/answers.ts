/*
 * Writes one example answer to an activity straight into the tables: the post, its student, its
 * folders and its skills. With a picture the post itself has no text; the words become the caption
 * of its single page, and the stored file is taken over for that page. The caller brings the
 * post's id, its class and its time.
 */
import { randomBytes } from "node:crypto";
import { APPROVAL_STATUS, ItemType } from "../../../src/core/records/enums";
import type { Service } from "../../service";
import { takeFiles } from "../item_files";
import { canvasOfPicture, PAGE_SIZE, PICTURE_PIXELS } from "./pages";

interface DemoAnswer {
  item_id: string;
  class_id: string;
  prompt_id: string;
  person_id: string;
  approval_status: APPROVAL_STATUS;
  create_date: number;
  text: string;
  /** A stored file. Without one the answer is a note. */
  picture?: string;
  folders: readonly string[];
  skills: readonly string[];
  /** For its skills, once a teacher has approved it. */
  score: number;
}

/** What a student might have made of an activity. */
export function addDemoAnswer(service: Service, answer: DemoAnswer): void {
  const { db } = service;
  const { item_id, class_id, prompt_id, person_id, approval_status, create_date, text, picture } = answer;
  db.put("item", {
    item_id,
    class_id,
    author_id: person_id,
    approval_status,
    create_date,
    primary_item_type: picture ? ItemType.COLLECTION : ItemType.TEXT,
    text: picture ? null : text,
    in_response_to_prompt_id: prompt_id,
    share_token: randomBytes(16).toString("hex"),
  });
  if (picture) addPicture(service, item_id, picture, text);
  db.put("item_person", { item_id, person_id });
  for (const tag_id of answer.folders) db.put("item_tag", { item_id, tag_id });
  // An answer that isn't approved still gets its skill rows, but with 0 in place of the score.
  const score = approval_status === APPROVAL_STATUS.APPROVED ? answer.score : 0;
  for (const skill_id of answer.skills) {
    db.put("item_skill", { item_id, skill_id, score, score_date: create_date });
  }
}

function addPicture(service: Service, item_id: string, image: string, caption: string): void {
  // The first five characters of the post's id are cut off, so item.abc gives item_page.abc-1. The
  // page's id follows from the post's and needs no chance.
  const item_page_id = `item_page.${item_id.slice(5)}-1`;
  service.db.put("item_page", {
    item_id,
    item_page_id,
    position: 0,
    link_ref_id: `ref.${item_page_id}`,
    caption,
    image,
    image_width: PAGE_SIZE.width,
    image_height: PAGE_SIZE.height,
    canvas: JSON.stringify(canvasOfPicture(image, PICTURE_PIXELS)),
  });
  takeFiles(service, item_id, item_page_id, [image]);
}
