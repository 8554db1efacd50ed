/*
 * Carries a page with its caption and questions from one post to another through the clipboard.
 * When copying, mapMedia names stored files by their storage address, and files that aren't stored
 * yet travel as data URLs in unsavedMap. When pasting, those are uploaded, mapMedia puts their new
 * addresses into the page, and the result is cleaned and inserted. Both directions call
 * pages.flush() before they look at the current page.
 */
import { when } from "mobx";
import { AssetOrigin, createAssetFileName, getFileFromBlob } from "../../core/assets/asset_data";
import { getBlobFromDataUrl, readAsDataUrlNow } from "../../core/assets/data_urls";
import { assetUploader } from "../../core/assets/asset_uploader";
import { isDataUrl } from "../../core/assets/file_types";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";
import {
  isQuestionDropZone,
  isQuestionWidget,
  questionStore,
  type CanvasSceneData,
  type CaptionData,
  type Question,
} from "../../canvas";
import { showFailure } from "../assets/show_failure";
import type { EditorStore } from "../editor_store";
import { hasReachedPageLimit, newPageSettings } from "../pages/page_operations";
import { isBlankPage } from "../pages/upload_data";
import { cleanPastedPage, isOwnMedia } from "./clean_pasted";

export const PAGE_CLIPBOARD_TYPE = "application/x.kivora.item-page";

interface PageContent {
  fabricData: CanvasSceneData;
  captionData: CaptionData;
}

export interface CopiedPage extends PageContent {
  /** Files that aren't in the storage yet, as data URLs by the addresses that only the copied post knows. */
  unsavedMap: Record<string, string>;
  clipboardId: string;
  relatedQuestions: Question[];
}

interface MediaReference {
  url: string;
  id?: string | null;
}

/** Teachers carry pages from one activity to another. */
export function canCopyPastePage({ flags, account, host, flowType }: EditorStore): boolean {
  // Asked when copying and again when pasting, since a clipboard can be carried from a place that
  // allows this to one that doesn't. The flag and the role must both fit, but of the last two
  // conditions one is enough: in the present-activity flow the attachment target doesn't matter.
  return (
    flags.isOn("enable-copy-paste-item-page") &&
    account.currentRole !== "student" &&
    (host.attachmentTargetType === "prompt" || flowType === "present-activity")
  );
}

/**
 * Onto the clipboard that a key has opened, or by a button. Browsers take it in the very moment of the press alone, so
 * nothing here waits. False when nothing was copied: whoever could expect it has been told.
 */
export function copyPage(editor: EditorStore, opened?: DataTransfer): boolean {
  if (!canCopyPastePage(editor) || editor.pages.isLoadingPage) return false;
  try {
    editor.pages.flush();
    const text = JSON.stringify(describePage(editor));
    if (opened) opened.setData(PAGE_CLIPBOARD_TYPE, text);
    else openClipboard((data) => data.setData(PAGE_CLIPBOARD_TYPE, text));
    const action = opened ? "keyboard-shortcut" : "button";
    editor.canvas.scene?.inputs.trackEvent?.("CreativeTools:copyPage", { action });
    return true;
  } catch (error) {
    void showFailure("Copy Page", error);
    return false;
  }
}

/** The only way to write a type of our own. */
function openClipboard(write: (data: DataTransfer) => void): void {
  // Runs inside execCommand, which fires the copy event before it returns. With the default
  // prevented, what is written here is what reaches the clipboard.
  const listener = (event: ClipboardEvent) => {
    event.preventDefault();
    // The selected object isn't meant.
    event.stopImmediatePropagation();
    write(event.clipboardData!);
  };
  // Capturing puts it ahead of the copy listener that followClipboard has on the same document.
  document.addEventListener("copy", listener, { once: true, capture: true });
  const isCopied = document.execCommand("copy");
  // If no copy event was fired, once hasn't removed the listener, and it would take over the
  // user's next copy. The capture flag has to match for the removal to work.
  document.removeEventListener("copy", listener, true);
  // Caught in copyPage, which tells of it and answers false.
  if (!isCopied) throw new Error("The browser doesn't let the page copy");
}

export const PASTE_INSTRUCTIONS = {
  text: `Press ${deviceInfo.MODIFIER_KEY}+V to Paste Page`,
  duration: 3000,
};

function describePage({ pages, clipboardId }: EditorStore): CopiedPage {
  const state = pages.drawingState!;
  const stored = assetUploader.getSignedURLs();
  const unsavedMap: Record<string, string> = {};
  const page = mapMedia(
    { fabricData: state.currentFabricData(), captionData: state.currentCaptionData() },
    (media) => {
      // A file that has been uploaded leaves under its signed address and storage id, whatever
      // address the page uses for it now.
      const { signedS3URL, s3id } = stored[media.url] ?? {};
      if (signedS3URL && s3id) return { url: signedS3URL, id: s3id };
      // Other web addresses stay as they are. A blob, data or mobile asset address stays in the
      // page too, but also becomes the key of its bytes in unsavedMap, where pastePage looks it
      // up.
      if (!/^(blob|data):/.test(media.url) && !isMobileAssetURL(media.url)) return media;
      // Read synchronously, because a promise would settle only after the copy event is over.
      unsavedMap[media.url] = isDataUrl(media.url) ? media.url : readAsDataUrlNow(media.url);
      return media;
    },
  );
  // An id that the store has no question for adds nothing to the list.
  const questions = page.fabricData.objects
    .filter((object) => isQuestionWidget(object) || isQuestionDropZone(object))
    .flatMap(({ questionId }) => questionStore.getQuestion(questionId) ?? []);
  return { ...page, unsavedMap, clipboardId, relatedQuestions: questions };
}

/** A blank page is replaced; any other stays, and the pasted one comes after it. */
export async function pastePage(editor: EditorStore, copy: Partial<CopiedPage>): Promise<void> {
  const { pages, flags } = editor;
  if (!canCopyPastePage(editor) || pages.isLoadingPage) return;
  pages.flush();
  const replacesPage = isBlankPage(pages.currentPage!);
  // The limit counts only when a page is added; replacing a blank one leaves the number of pages
  // as it was.
  if (!replacesPage && hasReachedPageLimit(pages)) return;
  const isFromHere = copy.clipboardId === editor.clipboardId;
  // In the same post the copied addresses still serve. Then files is empty, nothing is uploaded
  // again and each file keeps its name.
  const files = isFromHere ? {} : uploadUnsaved(editor, copy.unsavedMap ?? {});
  // A file that was uploaded anew gets its new address and no id, as the old id belongs to another
  // file. The rest keep both.
  const { fabricData, captionData } = mapMedia(
    {
      fabricData: copy.fabricData ?? { objects: [] },
      captionData: copy.captionData ?? { text: null, audio: null, audioCaptionDuration: null },
    },
    (media) => (media.url in files ? { url: files[media.url] } : media),
  );
  // Cleaned after the renaming, so that the addresses judged are the ones the page will really
  // use.
  const page = cleanPastedPage(fabricData);
  if (!page) return;
  const { audio } = captionData;
  // A voice from a foreign address is dropped, but the caption's text stays. Questions come along
  // only when their flag is "ON".
  const pasted = {
    fabricData: page,
    captionData:
      audio?.audioUrl && !isOwnMedia(audio.audioUrl) ? { ...captionData, audio: null } : captionData,
    relatedQuestions: flags.value("enable-quiz-canvas-widget") === "ON" ? copy.relatedQuestions : undefined,
  };
  pages.changePages((state) => state.insertPageFromFabricData(pasted, newPageSettings(pages), replacesPage));
  await when(() => !pages.isLoadingPage);
}

/** Answers the addresses that the files have here. */
function uploadUnsaved(editor: EditorStore, unsavedMap: Record<string, string>): Record<string, string> {
  // Entries that aren't data URLs of an accepted kind are left out, and what refers to them keeps
  // the copied address.
  const entries = Object.entries(unsavedMap).filter(
    ([, dataUrl]) => isOwnMedia(dataUrl) && isDataUrl(dataUrl),
  );
  return Object.fromEntries(
    entries.map(([key, dataUrl]) => {
      const blob = getBlobFromDataUrl(dataUrl);
      const fileName = createAssetFileName(AssetOrigin.FabricPageData, blob.type);
      const file = getFileFromBlob(blob, fileName);
      const assetUrl = URL.createObjectURL(file);
      // Not awaited: the page can show the file from its local address at once, and autosave runs
      // when the upload is done.
      void assetUploader
        .upload({ assetUrl, file, fileName, fileSize: file.size, mimeType: blob.type })
        .then(editor.autosave);
      return [key, assetUrl];
    }),
  );
}

/**
 * Each address is paired with the field of its storage id. mapMedia writes both together, so that
 * an id doesn't outlive the address it belongs to. A media field missing from this list would be
 * copied without being renamed.
 */
const MEDIA_FIELDS = [
  ["src", "src_S3id"],
  ["videoSrc", "videoSrc_S3id"],
  ["audioSrc", "audioSrc_S3id"],
] as const;

/** A copy of the page in which each file is named as `rename` says. */
function mapMedia(
  { fabricData, captionData }: PageContent,
  rename: (media: MediaReference) => MediaReference,
): PageContent {
  const objects = fabricData.objects.map((object) => {
    // Copied first, so that renaming doesn't reach into the records that the caller passed.
    const copy = { ...object };
    for (const [urlField, idField] of MEDIA_FIELDS) {
      const url = object[urlField];
      if (!url) continue;
      const media = rename({ url, id: object[idField] });
      copy[urlField] = media.url;
      copy[idField] = media.id;
    }
    return copy;
  });
  const { audio, audioId } = captionData;
  if (!audio?.audioUrl) return { fabricData: { ...fabricData, objects }, captionData };
  const voice = rename({ url: audio.audioUrl, id: audioId });
  // The audio is built anew from its address alone, so its other fields are dropped. The length
  // survives, as audioCaptionDuration lies beside it in captionData.
  return {
    fabricData: { ...fabricData, objects },
    captionData: { ...captionData, audio: { audioUrl: voice.url }, audioId: voice.id },
  };
}
