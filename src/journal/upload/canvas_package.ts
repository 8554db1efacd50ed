/*
 * Turns an edited post with pages into a manifest and the zip entries that it refers to.
 * `canvasPackage` sets up one result, which `addPage` and `addPdf` fill in place. Names have to
 * agree along a chain: a page names a key of `files`, and that record names a zip entry or a
 * storage id. Only changed pages bring their canvas along, and a PDF goes either as bytes or by
 * its id.
 */
import { strToU8 } from "fflate";
import { getFileExtensionFromMimeType, getMimeTypeFromUrl } from "../../core/assets/file_types";
import { ItemType } from "../../core/records/enums";
import type { CanvasUploadManifest } from "../../core/records/item_upload";
import type { CanvasUploadData, PageUploadData } from "../../creative_tools";
import type { EditedAttachment, ItemEditorData } from "../records/item_editor_data";
import type { PostPackage, UploadFields } from "./post_package";

type CanvasPackage = PostPackage & { manifest: CanvasUploadManifest };

/** The service knows media by their storage ids. Addresses only hold for this page, or for a while. */
const ADDRESSES = new Set(["videoSrc", "audioSrc", "src"]);

/** A post of the editor. Pages that nobody has changed stay at the service as they are. */
export async function canvasPackage(item: ItemEditorData, fields: UploadFields): Promise<CanvasPackage> {
  const { sortedPageIds, pages, deletedPages } = item.canvasUpload!;
  const { questions, question_responses } = item;
  const pictures = pdfPictures(item);
  // Whoever has deleted a page would still give it away with the whole document.
  const attachment = pictures?.includes(undefined) ? null : item.attachment;
  const result: CanvasPackage = {
    manifest: {
      ...fields,
      item_primary_type: ItemType.COLLECTION,
      sorted_item_page_ids: sortedPageIds,
      pages: {},
      files: {},
      upload_source_tags: item.uploadSourceTags ?? null,
      item_file_mime_type: attachment?.mimeType ?? null,
      s3_pdf_attachment: uploadedPdf(attachment, pictures),
      questions_json: questions ?? {},
      question_responses_json: question_responses ?? {},
    },
    entries: {},
  };
  for (const [pageId, page] of Object.entries(pages)) addPage(result, pageId, page);
  await addPdf(result, attachment, pictures);
  // Written last, so an id that is also in `pages` ends up as a deletion.
  for (const pageId of deletedPages) result.manifest.pages[pageId] = { action: "delete" };
  return result;
}

function addPage(
  { manifest, entries }: CanvasPackage,
  pageId: string,
  page: CanvasUploadData["pages"][string],
): void {
  if (page.action === "keep") {
    manifest.pages[pageId] = page;
    return;
  }
  const [image, canvas] = [`image_${pageId}`, `canvas_${pageId}`];
  const { compositeImageDataUrl: picture, photoId, width, height, videoData, captionData } = page;
  // A stored photo wins over a picture and adds no entry to the zip. With neither, `files` gets no
  // record and the page below no `composite_image_file_key`.
  if (photoId) {
    manifest.files[image] = { s3_id: photoId, width, height, action: "update" };
  } else if (picture) {
    const file_name = `${image}.${pictureExtension(picture)}`;
    entries[file_name] = picture;
    manifest.files[image] = { file_name, width, height, action: "update" };
  }
  const file_name = `${canvas}.json`;
  entries[file_name] = strToU8(savedCanvas(page));
  manifest.files[canvas] = { file_name, action: "update" };

  // Without a voice both audio fields below become null, even if a duration is left over; `||`
  // also turns a duration of 0 into null.
  const hasVoice = Boolean(captionData.audio?.audioUrl ?? captionData.audioId);
  manifest.pages[pageId] = {
    action: "update",
    ...((photoId ?? picture) && { composite_image_file_key: image }),
    composite_image_map: { compositeImageMap: page.compositeImageMap },
    link_ref_id: page.linkRefId,
    canvas_json_file_key: canvas,
    video_id: videoData?.videoId ?? null,
    video_duration: videoData?.videoDuration ?? null,
    caption: captionData.text ?? null,
    audio_caption_id: (hasVoice && captionData.audioId) || null,
    audio_caption_duration: (hasVoice && captionData.audioCaptionDuration) || null,
  };
}

/** Names of entries come out of addresses, which anybody may have written. */
function pictureExtension(url: string): string {
  // Only letters and digits pass, so no dot or slash gets into the name of an entry; an unknown
  // type becomes jpg.
  const extension = getFileExtensionFromMimeType(getMimeTypeFromUrl(url)) ?? "";
  return /^[a-z0-9]+$/i.test(extension) ? extension : "jpg";
}

function savedCanvas({ fabricData }: PageUploadData): string {
  // The replacer runs at every depth, so objects inside groups lose their addresses too. Keys must
  // match exactly: `src` goes, `src_S3id` stays.
  return JSON.stringify(fabricData, (key, value: unknown) => (ADDRESSES.has(key) ? undefined : value));
}

type PdfPictures = (string | undefined)[];

/** The pictures that were made of its pages, by their storage ids; nothing in place of those that are gone. */
function pdfPictures({ attachment, canvasUpload }: ItemEditorData): PdfPictures | undefined {
  const objects = Object.values(canvasUpload!.pages).flatMap((page) =>
    page.action === "update" ? page.fabricData.objects : [],
  );
  // The result follows the order of the marks, not of the pages. With marks pdf.1 and pdf.2 and a
  // picture 0.jpg for the first alone, it is ["0.jpg", undefined], and that gap makes
  // `canvasPackage` drop the PDF. A null id becomes undefined so that it counts as a gap too.
  return attachment?.pageMarks?.map(
    (mark) => objects.find(({ originalSource }) => originalSource === mark)?.src_S3id ?? undefined,
  );
}

function uploadedPdf(
  attachment: EditedAttachment | null,
  page_s3_ids?: PdfPictures,
): CanvasUploadManifest["s3_pdf_attachment"] {
  if (!attachment?.pdfS3Path) return null;
  const { pdfS3Path: s3_id, numPages: num_pages, url } = attachment;
  return { s3_id, num_pages, url, page_s3_ids };
}

async function addPdf(
  { manifest, entries }: CanvasPackage,
  attachment: EditedAttachment | null,
  page_s3_ids?: PdfPictures,
) {
  // The reverse of the check in `uploadedPdf`, so a PDF is never both named by its id and packed.
  if (!attachment?.file || attachment.pdfS3Path) return;
  const { file, numPages: num_pages, url } = attachment;
  entries["attachment.pdf"] = new Uint8Array(await file.arrayBuffer());
  manifest.files.attachment = { file_name: "attachment.pdf", num_pages, url, page_s3_ids };
}
