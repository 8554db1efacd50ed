/*
 * Answers the document's copy, cut and paste events for the canvas. Copying writes the whole page
 * when the navigator has focus, otherwise the active object as a record, with its text and a PNG
 * where it has them. Pasting takes every form out of the event first, then tries them in order:
 * page, object, picture or image files, and plain text last. Object records are cleaned before
 * they reach addCopy, and pictures go through placeAssets.
 */
import type { FabricObject } from "fabric";
import { convertFileToAssetData, getFileFromBlob } from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { getMimeTypeFromUrl, IMAGE_MIME_TYPES, isDataUrl } from "../../core/assets/file_types";
import { objectTypes, type SavedObject } from "../../canvas";
import { placeAssets } from "../assets/place_assets";
import { showFailure } from "../assets/show_failure";
import type { EditorStore } from "../editor_store";
import { cleanPastedObject, parsePasted } from "./clean_pasted";
import {
  addCopy,
  adoptVoice,
  describeObject,
  hasRoomFor,
  isQuestion,
  type CopiedObject,
} from "./object_copies";
import { copyPage, PAGE_CLIPBOARD_TYPE, pastePage, type CopiedPage } from "./page_clipboard";

const OBJECT_TYPE = "application/x.kivora.fabric-object";
const PICTURE_TYPE = "application/x.kivora.image-blob";

/** Objects of these kinds have files that other posts don't. Pictures go there as pictures. */
const BOUND_TO_POST = ["image", "kivoraVideo", "kivoraShortcut"];

/** Copies, cuts and pastes what is on the page while the editor is open. */
export function followClipboard(editor: EditorStore): () => void {
  const listeners = new AbortController();
  const listen = (
    name: "copy" | "cut" | "paste",
    react: (editor: EditorStore, data: DataTransfer) => boolean,
  ) =>
    document.addEventListener(
      name,
      (event) => {
        // Text fields and overlays keep the browser's own behaviour. The optional call is for
        // targets without a closest method, such as the document itself.
        const isElsewhere = (event.target as Element).closest?.("input, textarea, [data-overlay]");
        if (isElsewhere || editor.canvas.isDisabled || !editor.canvas.scene || !event.clipboardData) return;
        // Without preventDefault the browser would do its own copy and ignore what was written to
        // the event. A handler answers false to leave the event to the browser.
        if (react(editor, event.clipboardData)) event.preventDefault();
      },
      { signal: listeners.signal },
    );
  listen("copy", copy);
  listen("cut", cut);
  listen("paste", paste);
  return () => listeners.abort();
}

const track = ({ canvas }: EditorStore, name: string, properties: object) =>
  canvas.scene?.inputs.trackEvent?.(`CreativeTools:${name}`, { ...properties });

function copy(editor: EditorStore, data: DataTransfer): boolean {
  // With the navigator focused the page is meant, even if an object on it is selected. Passing
  // data on lets copyPage write into this event instead of starting a copy of its own.
  if (editor.navigator.hasFocus && editor.flags.isOn("enable-copy-paste-item-page")) {
    copyPage(editor, data);
    return true;
  }
  const object = putActiveObject(editor, data);
  if (object) track(editor, "copyObject", { type: object.type });
  return object !== undefined;
}

function cut(editor: EditorStore, data: DataTransfer): boolean {
  const object = putActiveObject(editor, data);
  if (!object) return false;
  // Deleted only after it was written to the clipboard, and not at all if putActiveObject refused
  // it.
  editor.canvas.scene!.editing.deleteActiveObject();
  track(editor, "cutObject", { type: object.type });
  return true;
}

function putActiveObject(editor: EditorStore, data: DataTransfer): FabricObject | undefined {
  const scene = editor.canvas.scene!;
  const object = scene.selection.getActiveObject();
  // While a label is being written, the copy belongs to its selected text, so the browser does it.
  // Questions can be copied only where a teacher is editing the activity.
  const isForbidden =
    !object ||
    scene.selection.activeLabelIsEditing() ||
    (isQuestion(object) && !editor.isTeacherEditingActivity) ||
    scene.editing.leavesCopies(object);
  if (isForbidden) return undefined;
  const copied = describeObject(editor, object);
  if (copied.fabricObject.text) data.setData("text/plain", copied.fabricObject.text);
  // The PNG is what another post can use, since a picture's record is pasted only in its own post.
  // It also helps when pasting the record fails.
  if (objectTypes.isPictureOrVideo(object) && !objectTypes.isVideo(object)) {
    data.setData(PICTURE_TYPE, object.toDataURL({ format: "png" }));
  }
  data.setData(OBJECT_TYPE, JSON.stringify(copied));
  return object;
}

/** The clipboard can be read only now. */
function paste(editor: EditorStore, data: DataTransfer): boolean {
  const content = {
    page: parsePasted<CopiedPage>(data.getData(PAGE_CLIPBOARD_TYPE)),
    object: parsePasted<CopiedObject>(data.getData(OBJECT_TYPE)),
    picture: data.getData(PICTURE_TYPE),
    files: [...data.files].filter(({ type }) => IMAGE_MIME_TYPES.includes(type)),
    text: data.getData("text/plain"),
  };
  // A list counts by its length, because an empty one would be truthy. An event with nothing but
  // the text "abc" gives true.
  const hasContent = Object.values(content).some((part) => (Array.isArray(part) ? part.length : part));
  // Not awaited, as the listener needs the answer during the event to call preventDefault. Later
  // failures are therefore caught and told here.
  if (hasContent) void pasteContent(editor, content).catch((error) => showFailure("Paste", error));
  return hasContent;
}

interface Pasted {
  page?: Partial<CopiedPage>;
  object?: Partial<CopiedObject>;
  picture: string;
  files: File[];
  text: string;
}

async function pasteContent(
  editor: EditorStore,
  { page, object, picture, files, text }: Pasted,
): Promise<void> {
  const isFromHere = (copied: { clipboardId?: string }) => copied.clipboardId === editor.clipboardId;
  if (page) {
    track(editor, "pastePage", { fromCurrentItem: isFromHere(page) });
    await pastePage(editor, page);
    return;
  }
  const record = object && cleanPastedObject(object.fabricObject as SavedObject);
  // Kinds in BOUND_TO_POST are pasted as records only in the post they came from. A picture from
  // elsewhere falls through to its PNG, while a plain rect goes in as a record from anywhere.
  if (record && (isFromHere(object) || !BOUND_TO_POST.includes(record.type))) {
    try {
      await pasteObject(editor, record, object, isFromHere(object));
      return;
    } catch (error) {
      // The file went when the browser's page was loaded again.
      if (!picture) throw error;
    }
  }
  // The string may come from anywhere, so its type and its form are both checked before it is
  // decoded. If it passes, it is used instead of the files.
  const isPicture = IMAGE_MIME_TYPES.includes(getMimeTypeFromUrl(picture) ?? "") && isDataUrl(picture);
  const pictures = isPicture ? [getFileFromBlob(getBlobFromDataUrl(picture), "linkImage.png")] : files;
  if (pictures.length) {
    track(editor, "pasteFiles", { numFiles: pictures.length });
    await placeAssets(
      editor.canvas,
      pictures.map((file) => convertFileToAssetData(file)),
      { avoidOverlap: true },
    );
  } else if (text && !object) {
    // Reached only without an object on the clipboard: a label that was refused above doesn't come
    // in through its text.
    track(editor, "pasteText", { textLength: text.length });
    editor.canvas.scene!.adding.addLabel();
    // As if it were typed: the label takes it, and goes on being written.
    document.execCommand("insertText", false, text);
    editor.canvas.takePen("hand");
  }
}

async function pasteObject(
  editor: EditorStore,
  record: SavedObject,
  { relatedQuestion, zoom }: Partial<CopiedObject>,
  fromCurrentItem: boolean,
): Promise<void> {
  const questionAccess = {
    kivoraQuestionWidget: editor.flags.value("enable-quiz-canvas-widget"),
    kivoraQuestionDropZone: editor.flags.value("enable-quiz-drag-and-drop"),
  };
  // The two question types have a flag each, looked up by the record's type. A value other than
  // "ON" ends the paste quietly.
  if (isQuestion(record) && questionAccess[record.type as keyof typeof questionAccess] !== "ON") return;
  // Checked before adoptVoice, so that no sound is fetched and uploaded for an object that can't
  // be added.
  if (!hasRoomFor(editor.canvas, record)) return;
  const own = fromCurrentItem ? record : await adoptVoice(editor, record);
  // Given a question, addCopy stores it under a new id. Whatever relatedQuestion the clipboard
  // holds for another kind of object is left out.
  await addCopy(editor, own, isQuestion(record) ? relatedQuestion : undefined, zoom);
  track(editor, "pasteObject", { fromCurrentItem, type: record.type });
}
