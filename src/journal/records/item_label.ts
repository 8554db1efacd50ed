import type { QuestionMap, QuestionResponseMap } from "../../canvas";
import type { ItemPageRecord } from "../../core/records/item";
import { localized, t, type LocalizationKey } from "../../strings";
import type { Post } from "./posts";

/** More names than this are cut short. */
const MOST_NAMES = 4;

/** What a screen reader says of a post in a feed. */
function getFeedItemAriaLabel(item?: Partial<Post> | null): LocalizationKey[] {
  if (!item) return [];
  const parts = [labelOfPeople(item)];
  const promptName = item.in_response_to_prompt?.name;
  if (promptName)
    parts.push({ i18nKey: "accessibility:feedItemInResponseToAriaLabel", values: { promptName } });
  parts.push({
    i18nKey: "accessibility:feedItemAriaLabelWithNumPages",
    values: { count: item.num_pages || 1 },
  });
  const multiMedia = [
    item.has_canvas_audio_objects && t("common:audio"),
    item.has_canvas_links && t("common:link"),
    item.has_canvas_videos && t("common:video"),
  ].filter(Boolean);
  if (multiMedia.length) {
    parts.push({ i18nKey: "accessibility:feedItemAriaLabelWithMultiMedia", values: { multiMedia } });
  }
  return parts;
}

function labelOfPeople(item: Partial<Post>): LocalizationKey {
  if (item.is_tagged_with_everyone) return { i18nKey: "accessibility:feedItemAriaLabelTaggedEveryone" };
  const tagged = item.people_tags?.objects.map(({ display_name }) => display_name) ?? [];
  const people = tagged.length ? tagged : (item.people_tags_summary?.objects.map(({ name }) => name) ?? []);
  return people.length > MOST_NAMES
    ? { i18nKey: "accessibility:feedItemAriaLabelTruncated", values: { people, max: MOST_NAMES } }
    : { i18nKey: "accessibility:feedItemAriaLabel", values: { people, count: people.length } };
}

export function describeItem(item?: Partial<Post> | null): string {
  return getFeedItemAriaLabel(item).map(localized).join("; ");
}

/** What an opened page shows, for those who hear it: its words, and its questions with their answers. */
export function describePage(
  label: string,
  page: ItemPageRecord,
  item: Pick<Partial<Post>, "questions" | "question_responses">,
): string {
  const questions = Object.values((item.questions ?? {}) as QuestionMap);
  const responses = (item.question_responses ?? {}) as QuestionResponseMap;
  // The words of the others are labels.
  const cards = questions.filter(
    ({ pageId, presentationMode }) => pageId === page.item_page_id && presentationMode === "canvas_widget",
  );
  const answers = cards.map(({ questionId, questionText }) =>
    [questionText, ...(responses[questionId]?.response ?? [])].join(" "),
  );
  return [label, page.alt_text, ...answers].filter(Boolean).join("\n");
}

/** For a button that stands at each of many posts: "Approve: Isaac's Post". */
export function nameDeed(deed: string, item?: Partial<Post> | null): string {
  return `${deed}: ${describeItem(item)}`;
}
