/*
 * Builds the label of a post from its kind and the people tagged in it, leaving the wording to the
 * translated strings.
 */
import { router } from "../../console/router/console_router";
import { t, type TextKey } from "../../strings";
import type { Post } from "../records/posts";
import { getTaggedPeople } from "../records/tagged_people";

const NAMED_KINDS = ["video", "image", "drawing"];
const MOST_NAMES = 4;

/** "Felix and Amara's Drawing". Whose journal is on show stands first. */
export function getPostTitle(item: Post): string {
  const { childId, studentId } = router.current?.params ?? {};
  const first = childId ?? studentId;
  // The sort is stable: the match moves to the front, and the others keep their order.
  const people = getTaggedPeople(item)
    .toSorted((a, b) => Number(b.person_id === first) - Number(a.person_id === first))
    .map(({ name, display_name }) => name ?? display_name ?? "");
  const kind = NAMED_KINDS.includes(item.primary_item_type) ? item.primary_item_type : "post";
  const key = `journalFeed:feedItemLabel.${kind}`;
  // Five people get the truncated text, four still get the plain one.
  return people.length > MOST_NAMES
    ? t(`${key}Truncated` as TextKey, { people, max: MOST_NAMES })
    : t(key as TextKey, { people, count: people.length });
}
