import type { PDFDocumentProxy } from "pdfjs-dist/legacy/build/pdf.mjs";
import workerUrl from "pdfjs-dist/legacy/build/pdf.worker.min.mjs?url";
import {
  AssetOrigin,
  convertFileToAssetData,
  createAssetFileName,
  readFileAsDataUrl,
  type AssetData,
} from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { AssetType } from "../../core/assets/file_types";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { tell } from "../../design/dialogs/ask";
import type { EditedAttachment } from "../records/item_editor_data";

export interface PdfFile {
  file: Blob;
  name: string;
  /** Opens the document from which it was made. */
  url?: string;
}

const PDF = "application/pdf";

/**
 * A picture of each page to draw on, and the whole document to attach. It stops as soon as nobody wants it any more.
 * Rejects for what is no readable PDF.
 */
export async function importPdf(
  { file, name, url }: PdfFile,
  isWanted: () => boolean,
): Promise<{ attachment: EditedAttachment; pages: AssetData[] }> {
  // The usual build is for browsers of this year alone.
  const [{ getDocument, PDFWorker }, { PdfResources }] = await Promise.all([
    import("pdfjs-dist/legacy/build/pdf.mjs"),
    import("./pdf_resources"),
  ]);
  const data = await file.arrayBuffer();
  // The card or the disk that it was chosen from may be gone when the post is sent.
  const whole = new Blob([data], { type: PDF });
  const reader = new Worker(workerUrl, { type: "module" });
  /** It would answer nothing more, and the library would wait for ever. */
  const crash = new Promise<never>((_, reject) => {
    reader.addEventListener("error", ({ message }) => {
      reader.terminate();
      reject(new Error(`The reader has stopped: ${message}`));
    });
  });
  // A document is no program: nothing in it may run.
  const reading = getDocument({
    data,
    worker: PDFWorker.create({ port: reader }),
    isEvalSupported: false,
    useWorkerFetch: false,
    BinaryDataFactory: PdfResources,
  });
  const read = async () => {
    const document = await reading.promise;
    const limit = flagStore.number("max-pages-creative-tools", 20);
    if (document.numPages > limit) alertLimit(limit);
    const attachment: EditedAttachment = {
      name,
      url,
      mimeType: PDF,
      numPages: document.numPages,
      file: whole,
    };
    if (flagStore.isOn("enable_s3_pdf_upload")) {
      void uploadWhole(attachment);
    }
    const pages: AssetData[] = [];
    // One after another: a cheap tablet can't hold twenty large pictures at once.
    for (let number = 1; number <= Math.min(document.numPages, limit) && isWanted(); number++) {
      pages.push(await drawPage(document, number));
    }
    attachment.pageMarks = pages.map(() => `pdf.${crypto.randomUUID()}`);
    return { attachment, pages };
  };
  try {
    return await Promise.race([read(), crash]);
  } finally {
    void reading.destroy().then(() => reader.terminate());
  }
}

/** It may arrive after the post was sent: then the post brings the file itself. */
async function uploadWhole(attachment: EditedAttachment): Promise<void> {
  const asset = convertFileToAssetData(attachment.file!, createAssetFileName(AssetOrigin.PdfUpload, PDF));
  await assetUploader.upload(asset);
  attachment.pdfS3Path = assetUploader.getSignedURLs()[asset.assetUrl]?.s3id;
}

async function drawPage(document: PDFDocumentProxy, number: number): Promise<AssetData> {
  const page = await document.getPage(number);
  const viewport = page.getViewport({ scale: flagStore.number("pdf-import-image-scale", 2) });
  const pixels = viewport.width * viewport.height;
  const factor = isMobileWebviewApp()
    ? Math.min(1, flagStore.number("max-pixels-for-pdfs", Infinity) / pixels)
    : 1;
  const canvas = window.document.createElement("canvas");
  canvas.width = Math.round(viewport.width * factor);
  canvas.height = Math.round(viewport.height * factor);
  await page.render({ canvas, viewport, transform: [factor, 0, 0, factor, 0, 0] }).promise;
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, "image/jpeg"));
  // Browsers free the memory of a canvas late, but at once when it has no size.
  canvas.width = canvas.height = 0;
  page.cleanup();
  if (!picture) throw new Error("A page is too large for this device");
  return keepPicture(picture);
}

/** The phone app keeps pictures where they survive the page. */
async function keepPicture(picture: Blob): Promise<AssetData> {
  const origin = AssetOrigin.PdfPageImage;
  const message = { namespace: NativeNamespace.File, action: "saveAsset" };
  if (NativeBridge.canSendMessage(message)) {
    const parameters = { asset: await readFileAsDataUrl(picture), origin };
    const saved = await NativeBridge.sendMessage<AssetData>({ ...message, parameters });
    const fileName = createAssetFileName(origin, saved.mimeType);
    return getHubkitAssetFileData({ ...saved, fileName }, AssetType.Image);
  }
  return convertFileToAssetData(picture, createAssetFileName(origin, picture.type));
}

function alertLimit(limit: number): void {
  void tell({
    title: `${limit} Pages Imported for Annotation`,
    message: `The first ${limit} pages of this PDF have been imported for annotation. A link to the full original document is available in the Journal feed and expanded post view. It will be gone if you delete any of these pages.`,
  });
}
