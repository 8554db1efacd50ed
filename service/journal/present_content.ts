/*
 * Turns a post's row and the rows of its pages into the part of the record that doesn't depend on
 * the viewer. Names of stored files become addresses, and columns that hold JSON are parsed. The
 * caller loads the pages and decides how many there are; presentItems then spreads the result into
 * its own record, adding people, permissions and tags, and may blank the attachment again. Nothing
 * here reads the database or checks rights, so that has to happen around it.
 */
import { ItemType, type APPROVAL_STATUS, type ItemAttachmentTargetType } from "../../src/core/records/enums";
import type { CompositeImageMap, ItemPageRecord, Size } from "../../src/core/records/item";
import { ON_BLOG, type ItemRow } from "../access/posts";
import { fileUrl } from "../files/stored_files";
import { list } from "../http/record_list";
import type { Service } from "../service";
import { withAddresses } from "./canvas_files";
import type { PageRow, StoredAttachment } from "./items";
import { translationFields } from "./languages";

/**
 * A flag left out counts as false. Of the three, presentContent reads only isForEditor;
 * presentItems uses isWhole to choose which pages it loads, and isOnBlog to choose the column for
 * names.
 */
export interface Detail {
  /** All pages and comments, not only what a feed shows at first. */
  isWhole?: boolean;
  /** Older kinds have pages there, too. */
  isForEditor?: boolean;
  /** For the class's blog: people have only their first names. */
  isOnBlog?: boolean;
}

/** The editor shows these older kinds as pages, and makes posts with pages of them. */
const OPEN_IN_EDITOR: string[] = [ItemType.PHOTO, ItemType.DRAWING, ItemType.ALBUM];

/** What the post itself says, whoever looks at it. */
export function presentContent(service: Service, item: ItemRow, pages: PageRow[], detail: Detail) {
  // A null or empty name gives undefined, so no address is made for a file that isn't there.
  const address = (name: string | null | undefined) => (name ? fileUrl(service, name) : undefined);
  const { primary_item_type: type, text } = item;
  // One picture serves several fields below: the main image, the base for its versions and, for a
  // video, the rear image.
  const image = address(item.image);
  // An attachment may name a stored file or carry a url of its own; below, the address of the file
  // wins and the url is used only without one.
  const attachment = item.attachment ? (JSON.parse(item.attachment) as StoredAttachment) : undefined;
  const isAlbum = type === ItemType.ALBUM;
  // Spreading false adds no field, so pages, rear_image_url and attachment are absent where their
  // condition fails. A photo with one page gets pages only with isForEditor, a collection also
  // without it. num_pages comes from the row, as a feed passes just the page at position 0,
  // whereas albums arrive with all their pages, on which album_image_count relies.
  // published_to_blog is also true for a post that is merely wished there; waits_for_blog tells
  // the two apart.
  return {
    item_id: item.item_id,
    class_id: item.class_id ?? undefined,
    version: item.version,
    create_date: item.create_date,
    primary_item_type: type,
    approval_status: item.approval_status as APPROVAL_STATUS,
    attachment_target_type: (item.attachment_target_type as ItemAttachmentTargetType | null) ?? undefined,
    in_response_to_prompt_id: item.in_response_to_prompt_id ?? undefined,
    is_pinned: Boolean(item.is_pinned),
    is_teacher_private: Boolean(item.is_private),
    published_to_blog: item.is_on_blog !== ON_BLOG.no,
    waits_for_blog: item.is_on_blog === ON_BLOG.wished,
    is_tagged_with_everyone: Boolean(item.is_for_everyone),
    text: text ?? undefined,
    ...translationFields(text),
    num_pages: item.num_pages,
    has_canvas_audio_objects: Boolean(item.has_sounds),
    has_canvas_links: Boolean(item.has_links),
    has_canvas_videos: Boolean(item.has_videos),
    ...((type === ItemType.COLLECTION || (detail.isForEditor && OPEN_IN_EDITOR.includes(type))) &&
      pages.length > 0 && { pages: list(pages.map((page) => presentPage(service, page))) }),
    main_image_url: image,
    main_image_resize_key: item.image ?? undefined,
    versioned_asset_base_url: image,
    main_image_size: sizeOf(item),
    ...(type === ItemType.VIDEO && { rear_image_url: image }),
    video_file_url: address(item.video),
    video_duration: item.video_duration ?? undefined,
    audio_file_url: address(item.audio),
    audio_file_duration: item.audio_duration ?? undefined,
    ...(attachment && {
      attachment: {
        url: address(attachment.file) ?? attachment.url,
        source_url: attachment.source_url,
        description: attachment.description,
        num_pages: attachment.num_pages,
      },
    }),
    file_mime_type: item.file_mime_type ?? undefined,
    album_image_count: isAlbum ? pages.length : 0,
    album_image_info_list: isAlbum
      ? pages.flatMap((page) =>
          page.image
            ? {
                image_url: fileUrl(service, page.image),
                image_resize_key: page.image,
                image_size: sizeOf(page)!,
              }
            : [],
        )
      : undefined,
    questions: item.questions ? (JSON.parse(item.questions) as Record<string, object>) : undefined,
    question_responses: item.question_responses
      ? (JSON.parse(item.question_responses) as Record<string, object>)
      : undefined,
  };
}

/**
 * Without an image there is no size at all; with one, a missing measure counts as 0, so a width of
 * 800 and no height gives 800 by 0. Callers that have checked the image may therefore rely on a
 * result.
 */
function sizeOf({ image, image_width, image_height }: ItemRow | PageRow): Size | undefined {
  return image ? { width: image_width ?? 0, height: image_height ?? 0 } : undefined;
}

/**
 * Stored names are given beside their addresses, as ids. An empty alt text is dropped by ||, while
 * an empty caption is kept by ??.
 */
function presentPage(service: Service, page: PageRow): ItemPageRecord {
  const address = (name: string | null) => (name ? fileUrl(service, name) : undefined);
  const image = address(page.image);
  // The column must hold valid JSON, as a failing parse would stop the whole answer.
  const hotspots = withAddresses(JSON.parse(page.hotspots) as CompositeImageMap, (id) =>
    fileUrl(service, id),
  );
  // Changes only the objects just parsed; the row keeps its text, and whatever it says of
  // transcoding is overruled for videos.
  for (const { action, payload } of hotspots.flatMap(({ actions }) => actions)) {
    if (action === "video") payload.is_transcoding = false;
  }
  return {
    item_page_id: page.item_page_id,
    link_ref_id: page.link_ref_id ?? undefined,
    composite_image_url: image,
    composite_image_resizable_url: image,
    composite_image_size: sizeOf(page),
    composite_image_map: { compositeImageMap: hotspots },
    alt_text: page.words || undefined,
    caption: page.caption ?? undefined,
    ...translationFields(page.caption),
    audio_caption_url: address(page.audio_caption),
    audio_caption_id: page.audio_caption ?? undefined,
    audio_caption_duration: page.audio_caption_duration ?? undefined,
    video_url: address(page.video),
    video_id: page.video ?? undefined,
    video_duration: page.video_duration ?? undefined,
  };
}
