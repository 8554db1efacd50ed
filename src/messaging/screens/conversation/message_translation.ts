/*
 * Offers a translation of a message and its post, and switches between original and translated
 * words. The translation is kept in a shared store under message, language and texts, while the
 * wish to see it is local to the component. Toggling records the wish, fetches if nothing is held,
 * and drops the wish again if the fetch yields nothing.
 */
import { useState } from "react";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { getDeviceDetectedLanguage, t } from "../../../strings";
import { messageTranslations } from "../../attachments/message_translations";
import type { Message } from "../../graphql/records";
import { isOnlyLink } from "../attachment/message_links";
import { shouldOfferTranslation } from "./languages";
import { isMessageVisible } from "./shown_blocked_messages";

/** The words of a message and of its post in the reader's language, once somebody wants them. For an `observer`. */
export function useMessageTranslation(message: Message) {
  const { id, content, item, detectedLang, detectedLangConfidence } = message;
  const [isWanted, setWanted] = useState(false);
  const { trackEvent } = useEventTracking();
  const language = getDeviceDetectedLanguage();
  // Empty texts are left out altogether: a message with only a post gives just itemText.
  const texts = { ...(content && { content }), ...(item?.text && { itemText: item.text }) };
  const translation = messageTranslations.of(id, language, texts);
  const { value, isLoading, error } = translation;
  // Wanting isn't enough: until the value arrives the original stays, and so does the label that
  // offers the translation.
  const isShown = isWanted && value !== undefined;

  // Either text is enough. A message without a confidence counts as 0, while the post's language
  // has none to pass and counts as 1.
  const isForeign =
    (Boolean(content && detectedLang) &&
      shouldOfferTranslation(detectedLang!, detectedLangConfidence ?? 0, language)) ||
    (Boolean(item?.text && item.textLang) && shouldOfferTranslation(item!.textLang!, 1, language));
  const canTranslate = isForeign && !isOnlyLink(content) && isMessageVisible(message);

  /** From the message itself, or from its post. */
  const toggle = async (source: "message" | "attachment") => {
    // isShown is still the state from before the click, so the event names what the click asks
    // for.
    trackEvent("clickedToggleTranslation", { type: isShown ? "showOriginal" : "showTranslation", source });
    setWanted(!isShown);
    // A translation already held needs no fetch, so the click only switches the view.
    if (value) return;
    const translated = await translation.ensure();
    // Taking the wish back keeps a translation that turns up later from appearing without a click.
    if (!translated) return setWanted(false);
    // A translation equal to its original counts as not translated, for the message and the post
    // separately.
    trackEvent("toggleTranslationResult", {
      messageLang: detectedLang,
      attachmentLang: item?.textLang,
      targetLang: language,
      translatedMessage: Boolean(translated.content && translated.content !== content),
      translatedAttachment: Boolean(translated.itemText && translated.itemText !== item?.text),
    });
  };
  // Below a document, "View Original" opens that.
  const hideLabel = t(item?.attachment?.url ? "messaging:translationHideText" : "messaging:translationHide");
  // The translated texts are undefined while the original is shown, so a caller can fall back to
  // the message's own words.
  return {
    canTranslate,
    isShown,
    label: isShown ? hideLabel : t("messaging:translationShow"),
    isLoading,
    error,
    content: isShown ? value.content : undefined,
    itemText: isShown ? value.itemText : undefined,
    toggle,
  };
}
