/*
 * Converts a post as messages hold it into the snake case record that its viewer reads, with
 * undefined in place of null. Given pages are converted one by one; without them a single page is
 * made from the post's own fields. Both ways share the copying of pictures, sound and video, and
 * the same lenient reading of the map.
 */
import type { ItemPageRecord, ItemRecord } from "../../../core/records/item";
import type { Item, ItemPage } from "../../graphql/records";

/** As much of a post as messages know: what its viewer needs, and who saves its files. */
type AttachedPost = Pick<
  ItemRecord,
  "item_id" | "num_pages" | "primary_item_type" | "text_can_translate" | "share_token" | "attachment"
> &
  Pick<Partial<ItemRecord>, "create_date" | "main_image_url" | "audio_file_url" | "video_file_url"> & {
    pages: { objects: AttachedPage[] };
  };

interface AttachedPage extends ItemPageRecord {
  translated_caption: string;
}

/** A post without all its pages has only the first one here. */
export function toItemRecord(item: Item): AttachedPost {
  const { attachment } = item;
  // The added Z makes the date UTC, and the division turns milliseconds into seconds. No ids, or
  // an empty list of them, count as one page. An empty list of pages stays empty, as only null or
  // undefined brings in the first page.
  return {
    item_id: item.id,
    create_date: item.createDate ? Date.parse(`${item.createDate}Z`) / 1000 : undefined,
    num_pages: item.pageIds?.length || 1,
    pages: { objects: item.pages?.map(toItemPageRecord) ?? [firstPage(item)] },
    primary_item_type: item.primaryType ?? "",
    main_image_url: item.compositeImageUrl ?? undefined,
    audio_file_url: item.audioCaptionUrl ?? undefined,
    video_file_url: item.videoUrl ?? undefined,
    text_can_translate: true,
    share_token: item.shareToken ?? undefined,
    ...(attachment && {
      attachment: { url: attachment.url ?? undefined, source_url: attachment.sourceUrl ?? undefined },
    }),
  };
}

function toItemPageRecord(page: ItemPage): AttachedPage {
  return {
    ...pageFields(page),
    item_page_id: page.id,
    composite_image_map: readMap(page.compositeImageMapJson),
    caption: page.caption ?? undefined,
    link_ref_id: page.linkRefId ?? undefined,
  };
}

/**
 * The text of the post takes the place that a page's caption has above.
 */
function firstPage(item: Item): AttachedPage {
  return {
    ...pageFields(item),
    // Older posts have none.
    item_page_id: item.pageIds?.[0] as string,
    composite_image_map: readMap(item.firstPageCompositeImageMapJson),
    caption: item.text ?? undefined,
  };
}

function pageFields(page: Item | ItemPage) {
  return {
    composite_image_url: page.compositeImageUrl ?? undefined,
    composite_image_resizable_url: page.compositeImageResizableUrl ?? undefined,
    composite_image_size: page.compositeImageSize ?? undefined,
    audio_caption_url: page.audioCaptionUrl ?? undefined,
    video_url: page.videoUrl ?? undefined,
    translated_caption: "",
    text_can_translate: true,
  };
}

/** A broken one takes the links from the picture, and not the conversation from the page. */
function readMap(json: string | null | undefined): ItemPageRecord["composite_image_map"] {
  try {
    // A missing or empty map is read as "{}". The text "null" parses without an error, so it needs
    // the second fallback.
    return (JSON.parse(json || "{}") as ItemPageRecord["composite_image_map"] | null) ?? {};
  } catch {
    return {};
  }
}
