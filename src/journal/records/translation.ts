/*
 * Switches a post or comment between its own words and a translation into the browser's language.
 * Both entry points end in toggle, which reads the direction from showing_translation and changes
 * the record in place. The first words stay in original_text while the translation shows, so the
 * way back needs no request.
 */
import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import { isForeignLanguage } from "../../core/environment/browser_language";
import { forgetTranslation, type Post, type PostComment, type TranslatedText } from "./posts";

/** Where a post was sent in a message, and with which one. */
export interface ConversationInfo {
  conversationId?: string;
  messageCreateDate?: number;
}

interface Translatable extends TranslatedText {
  text_lang?: string;
  text_can_translate?: boolean;
  permissions?: { can_translate_text?: boolean };
}

/** Whether a translation would help this reader, and there is one. */
export function canTranslate({ text_can_translate, text_lang, permissions }: Translatable): boolean {
  // A missing flag or missing permissions count as no, and then the language isn't looked at.
  return Boolean(text_can_translate && permissions?.can_translate_text) && isForeignLanguage(text_lang);
}

export function getTranslateMessage({ showing_translation }: TranslatedText): string {
  return showing_translation ? "See Original" : "See Translation";
}

export function translateComment(comment: PostComment): Promise<void> {
  return toggle(comment, "/api/translate/comment", { comment_id: comment.comment_id });
}

export function translateItem(item: Post, conversation?: ConversationInfo): Promise<void> {
  return toggle(item, "/api/translate/item", { item_id: item.item_id, ...conversationParams(conversation) });
}

/**
 * Without a conversation both fields are still there, as undefined.
 */
export function conversationParams(conversation?: ConversationInfo): object {
  return {
    conversation_id: conversation?.conversationId,
    message_create_date: conversation?.messageCreateDate,
  };
}

async function toggle(record: TranslatedText, url: string, params: object): Promise<void> {
  if (record.showing_translation) {
    runInAction(() => {
      record.text = record.original_text;
      forgetTranslation(record);
    });
    return;
  }
  // Taken before the wait: the check after it compares these words, which were on show at the
  // click, with what the record holds then.
  const { text } = record;
  const target_lang = navigator.language;
  const reply = await orTell(get<{ translated_data: { text: string } }>(url, { ...params, target_lang }));
  // Somebody may have changed the words meanwhile, or asked twice.
  if (!reply || record.text !== text || record.showing_translation) return;
  // One action for the three fields, so that no observer meets the translated text while
  // showing_translation is still unset.
  runInAction(() => {
    Object.assign(record, {
      original_text: text,
      text: reply.translated_data.text,
      showing_translation: true,
    });
  });
}
