/*
 * Answers requests to translate the text of a post, the captions of its pages or a comment. Each
 * handler first looks up what the request names, then puts its `can_translate_text` permission to
 * `allow`, and only after that hands words to `translate`, in the language that `languageIn` takes
 * from the request.
 */
import type { ApiRequest } from "../http/api";
import { allow, type Actor } from "../rights";
import { requestedComment } from "./comments";
import { visibleItem } from "./items";
import { translate } from "./languages";
import { presentItem } from "./presenters";

interface Translated {
  text: string;
}

/**
 * Without `target_lang` the language is `en`; a longer value is cut to its first ten characters.
 */
function languageIn({ parameters }: ApiRequest<Actor>): string {
  return (parameters.optionalText("target_lang") ?? "en").slice(0, 10);
}

export function translateItem(request: ApiRequest<Actor>): { translated_data: Translated } {
  const { item, permissions } = visibleItem(request);
  allow(permissions.can_translate_text);
  return { translated_data: { text: translate(item.text ?? "", languageIn(request)) } };
}

/** The captions of all pages at once. */
export function translatePages(request: ApiRequest<Actor>) {
  const { item, viewer, permissions } = visibleItem(request);
  allow(permissions.can_translate_text);
  const language = languageIn(request);
  // Pages without a caption get no entry below, so a post without pages yields an empty record.
  const { pages } = presentItem(request.service, item, viewer);
  return {
    pages_translated_data: Object.fromEntries(
      (pages?.objects ?? []).flatMap(({ item_page_id, caption }) =>
        caption ? [[item_page_id, { text: translate(caption, language) }]] : [],
      ),
    ),
    item_translated_data: item.text ? { text: translate(item.text, language) } : undefined,
  };
}

export function translateComment(request: ApiRequest<Actor>): { translated_data: Translated } {
  const { comment } = requestedComment(request);
  allow(comment.permissions.can_translate_text);
  return { translated_data: { text: translate(comment.text ?? "", languageIn(request)) } };
}
