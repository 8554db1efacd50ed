/*
 * Guards which posts a message may carry and shapes a carried post for those who read it.
 * refuseForeignPost returns nothing and throws a Refusal when the post won't do, so it has to run
 * before the message is stored. presentPost checks no rights at all: whoever calls it must already
 * know that the viewer sees the message.
 */
import type { ItemPageRecord } from "../../src/core/records/item";
import { dateTime } from "../graphql/dates";
import { Refusal } from "../graphql/schema";
import { itemRow } from "../journal/items";
import { presentItem } from "../journal/presenters";
import { classSettings } from "../people/class_settings";
import type { Viewer } from "./viewer";

/** A post may go with a message if its sender has made it for that. No link can attach one from a journal. */
export function refuseForeignPost({ db, personId }: Viewer, itemId: string | null | undefined): void {
  // A message without a post passes.
  if (!itemId) return;
  const item = itemRow(db, itemId);
  if (!item) throw new Refusal("NotFound", "The attachment no longer exists.");
  // An unlisted post made for "brevolin_message" passes, while one made for "prompt" is refused
  // even if it is unlisted and the sender's own.
  const isForMessages = !item.is_listed && ![null, "prompt"].includes(item.attachment_target_type);
  if (!isForMessages || item.author_id !== personId) {
    throw new Refusal("NotAllowed", "This post can't be sent with a message.");
  }
}

/** For people who see the message that holds it. */
export function presentPost(viewer: Viewer, itemId: string | null) {
  const { db, service, personId } = viewer;
  // A message without a post and one whose post is gone both give undefined, so the message itself
  // can still be shown.
  const item = itemId ? itemRow(db, itemId) : undefined;
  if (!item) return undefined;
  // Everybody reads as a plain reader with the settings of an empty object, so no class's own
  // settings affect what is shown here.
  const reader = { relation: "reader" as const, personId, isKnown: false, settings: classSettings("{}") };
  const record = presentItem(service, item, reader, { isWhole: true });
  const pages = record.pages?.objects ?? [];
  // Undefined for a post without pages. The fields below then fall back to those of the record,
  // such as its main image.
  const [first] = pages;
  return {
    id: record.item_id,
    createDate: dateTime(record.create_date),
    text: record.text ?? first?.caption,
    textLang: record.text_lang ?? first?.text_lang,
    primaryType: record.primary_item_type,
    version: record.version,
    // An edit that changed nothing but the post is told by this.
    editCount: record.version,
    shareToken: item.share_token,
    attachment: record.attachment && {
      url: record.attachment.url,
      sourceUrl: record.attachment.source_url,
    },
    compositeImageUrl: first?.composite_image_url ?? record.main_image_url,
    compositeImageResizableUrl: first?.composite_image_resizable_url ?? record.main_image_url,
    compositeImageSize: first?.composite_image_size ?? record.main_image_size,
    firstPageCompositeImageMapJson: first && JSON.stringify(first.composite_image_map),
    audioCaptionUrl: first?.audio_caption_url ?? record.audio_file_url,
    videoUrl: first?.video_url ?? record.video_file_url,
    pageIds: pages.map(({ item_page_id }) => item_page_id),
    pages: pages.map(presentPage),
  };
}

/**
 * Takes values from the page alone, without the fallbacks to the record that presentPost has: a
 * page without a caption stays without one.
 */
function presentPage(page: ItemPageRecord) {
  return {
    id: page.item_page_id,
    linkRefId: page.link_ref_id,
    compositeImageUrl: page.composite_image_url,
    compositeImageResizableUrl: page.composite_image_resizable_url,
    compositeImageMapJson: JSON.stringify(page.composite_image_map),
    compositeImageSize: page.composite_image_size,
    caption: page.caption,
    audioCaptionUrl: page.audio_caption_url,
    videoUrl: page.video_url,
  };
}
