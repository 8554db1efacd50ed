// @vitest-environment jsdom
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { posts } from "../../journal";
import { StudentResponse } from "./activity_responses";
import { ResponseTile } from "./response_tile";

test("an answer still has its picture after it was opened", () => {
  // A collection, because a text post would be drawn as lined paper without a picture.
  const answer = {
    item_id: "item.moon",
    primary_item_type: "collection",
    approval_status: APPROVAL_STATUS.APPROVED,
    main_image_url: "/moon.jpg",
  } as ItemRecord;
  // Only the list of answers names it twice.
  const post = posts.take({ ...answer, rear_image_url: answer.main_image_url });
  const student = new StudentResponse("person.felix", "Felix", undefined, [post]);
  // Taken again under the same id, now without rear_image_url. The student still holds the post
  // from the first take, so the tile shows what the second one has left of it.
  posts.take(answer);
  const page = renderToStaticMarkup(<ResponseTile student={student} onOpen={() => {}} />);
  expect(page).toContain("/moon.jpg");
});
