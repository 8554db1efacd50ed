/*
 * Gathers the media files of a post under names that tell their place, and hands them to the phone
 * app or saves them through the browser. Both ways start from the same list of names and
 * addresses, and take each file's ending from its address. The app receives only the addresses and
 * a share link. In the browser a note without a picture is drawn first, then all files are fetched
 * into memory before anything is saved, so one failed fetch means that nothing is.
 */
import { withCors } from "../../core/assets/with_cors";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { ItemType } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { saveFile } from "../../core/utils/save_file";
import { tell } from "../../design/dialogs/ask";
import { isInClassCodeGrades } from "./item_helpers";
import type { Post } from "./posts";

type PostWithFiles = Pick<ItemRecord, "item_id" | "primary_item_type"> & Partial<Post>;

interface Asset {
  /** Without its ending. */
  name: string;
  url: string;
}

/** All media files of a post, each with a name that tells its place. */
export function findItemAssets(item: PostWithFiles): Asset[] {
  const pages = item.pages?.objects;
  // An empty list of pages counts as none, and the post is then read by its older fields.
  const found: [name: string, url: string | undefined][] = pages?.length
    ? [...pages.flatMap(assetsOfPage), ["attachment", item.attachment?.url]]
    : assetsOfOlderPost(item);
  // The lists above name every slot, filled or not, and the empty ones go here. Numbers were given
  // before that, so they still tell the true place: if page 1 has no files, the names begin with
  // `page-2`.
  return found.flatMap(([name, url]) => (url ? [{ name, url }] : []));
}

function assetsOfPage(
  page: NonNullable<PostWithFiles["pages"]>["objects"][number],
  index: number,
): [string, string | undefined][] {
  const name = `page-${index + 1}`;
  // Flattened over all hotspots of the page, so that the numbers below run on from one hotspot to
  // the next and no two names are alike.
  const actions = (page.composite_image_map?.compositeImageMap ?? []).flatMap((hotspot) => hotspot.actions);
  const videos = actions.flatMap((action) => (action.action === "video" ? [action.payload.videoSrc] : []));
  const sounds = actions.flatMap((action) => (action.action === "audio" ? [action.payload.audioSrc] : []));
  return [
    [`${name}-video`, page.video_url],
    [`${name}-drawing`, page.composite_image_url],
    [`${name}-voice-caption`, page.audio_caption_url],
    ...videos.map((url, place): [string, typeof url] => [`${name}-video-attachment-${place + 1}`, url]),
    ...sounds.map((url, place): [string, typeof url] => [`${name}-audio-attachment-${place + 1}`, url]),
  ];
}

/**
 * The first case that fits decides, so the order of the checks matters: a post with both a film
 * and an attachment is listed by its film. The voice comes last in each case.
 */
function assetsOfOlderPost(item: PostWithFiles): [string, string | undefined][] {
  const voice: [string, string | undefined] = ["voice-caption", item.audio_file_url];
  const { primary_item_type: type } = item;
  if (type === ItemType.ALBUM) {
    const photos = item.album_image_info_list ?? [];
    return [
      ...photos.map(({ image_url }, index): [string, string] => [`page-${index + 1}-image`, image_url]),
      voice,
    ];
  }
  if (type === ItemType.LINK) return [["link", item.main_image_url], voice];
  if (item.video_file_url) return [["video", item.video_file_url], voice];
  if (item.attachment) return [["attachment", item.attachment.url], voice];
  return [["drawing", item.main_image_url], voice];
}

/** Such as ".mp4", or nothing for a file without a proper ending. */
export function getFileExtensionFromAssetUrl(url: string): string {
  // Relative addresses are resolved against the page. `pathname` leaves out query and fragment, so
  // "kite.mp4?token=x.y" gives ".mp4" and not ".y". `canParse` comes first because `new URL`
  // throws on a malformed address.
  const path = URL.canParse(url, document.baseURI) ? new URL(url, document.baseURI).pathname : "";
  return /\.[a-z0-9]+$/i.exec(path)?.[0] ?? "";
}

const fileNameOf = ({ name, url }: Asset) => name + getFileExtensionFromAssetUrl(url);

/** A note that was made without a picture is drawn as people see it. */
async function withNote(item: PostWithFiles): Promise<Asset[]> {
  const assets = findItemAssets(item);
  const { primary_item_type: type, main_image_url, text, grade_level } = item;
  // Only a text post that has words but no picture is drawn; the rest keep their list as it is.
  if (type !== ItemType.TEXT || main_image_url || !text) return assets;
  const { drawNote } = await import("../making/note_picture");
  const { picture } = await drawNote(text, isInClassCodeGrades(grade_level));
  // Such an address has no ending.
  return [{ name: "drawing.png", url: picture }, ...assets];
}

/** Saves the post's files through the browser, several in one zip. Rejects when one can't be fetched. */
async function downloadItem(item: PostWithFiles): Promise<void> {
  const assets = await withNote(item);
  // `Promise.all` keeps the order of the list and rejects with the first failure, before anything
  // has been saved.
  const [first, ...others] = await Promise.all(
    assets.map(async (asset) => ({ name: fileNameOf(asset), bytes: await fetchFile(asset) })),
  );
  if (!first) {
    void tell({ message: "This post has no files to save." });
    return;
  }
  if (!others.length) {
    saveFile(first.name, first.bytes);
    return;
  }
  const { zipSync } = await import("fflate");
  // The names become keys, so of two equal ones only the last would reach the zip. The place in
  // each name keeps them apart.
  const files = Object.fromEntries([first, ...others].map(({ name, bytes }) => [name, bytes]));
  // Pictures, sounds and films are packed already.
  saveFile("collection.zip", zipSync(files, { level: 0 }));
}

async function fetchFile({ name, url }: Asset): Promise<Uint8Array<ArrayBuffer>> {
  const reply = await fetch(withCors(url), { mode: "cors" });
  // `fetch` resolves for a 404 or 500 too. Without this check the body of the error reply would be
  // saved as if it were the file.
  if (!reply.ok) {
    loggingService.error("A file of a post could not be fetched", { name, status: reply.status });
    throw new Error(`The file "${name}" could not be fetched.`);
  }
  return new Uint8Array(await reply.arrayBuffer());
}

export function getShareLink(
  origin: string,
  { item_id, share_token }: Pick<ItemRecord, "item_id" | "share_token">,
): string {
  // `URLSearchParams` escapes the values, and would write a missing token as the word "undefined",
  // hence the fallback.
  return `${origin}/pages/shared_item?${new URLSearchParams({ item_id, share_token: share_token ?? "", mode: "share" }).toString()}`;
}

/** The phone app has its own ways to keep files and hand them on; it rejects with a `NativeError`. */
export async function downloadOrShareItem(item: PostWithFiles, origin: string): Promise<void> {
  const message = {
    namespace: NativeNamespace.File,
    action: "download",
    parameters: {
      assets: findItemAssets(item).map((asset) => ({ fileName: fileNameOf(asset), url: asset.url })),
      shareLink: getShareLink(origin, item),
      itemType: item.primary_item_type,
    },
  };
  // Where the app can't take this message, or there is no app, the browser saves the files.
  if (NativeBridge.canSendMessage(message)) await NativeBridge.sendMessage(message);
  else await downloadItem(item);
}
