import { config, type FabricObject } from "fabric";
import { convertFileToAssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import {
  isQuestionDropZone,
  isQuestionWidget,
  objectIsActionable,
  ObjectLocking,
  questionStore,
  type Question,
  type SavedObject,
} from "../../canvas";
import { alertFileFailed } from "../../media";
import {
  hasReachedAudioLimit,
  isOneVideoTooMany,
  showAudioLimit,
  showVideoLimit,
} from "../assets/media_limits";
import type { CanvasStore } from "../drawing/canvas_store";
import type { EditorStore } from "../editor_store";

/** An object on the clipboard. */
export interface CopiedObject {
  type: string;
  fabricObject: SavedObject;
  /** Of a question card or drop zone. */
  relatedQuestion?: Question;
  /** The post that it was copied from. */
  clipboardId: string;
  zoom: number;
}

const PRECISION = 8;
/** Page units between an object and its duplicate. */
const STEP = 30;

export const isQuestion = (object: { type?: string }) =>
  isQuestionWidget(object) || isQuestionDropZone(object);

export function describeObject({ canvas, clipboardId }: EditorStore, object: FabricObject): CopiedObject {
  const { type, questionId } = object;
  return {
    type,
    fabricObject: recordOf(object),
    relatedQuestion: isQuestion(object) ? questionStore.getQuestion(questionId) : undefined,
    clipboardId,
    zoom: canvas.scene!.view.zoomLevel,
  };
}

/** As it is saved, but free: a copy is there to be worked with. */
function recordOf(object: FabricObject): SavedObject {
  const { NUM_FRACTION_DIGITS } = config;
  config.configure({ NUM_FRACTION_DIGITS: PRECISION });
  const record = object.toObject() as SavedObject;
  config.configure({ NUM_FRACTION_DIGITS });
  if (objectIsActionable(record)) return record;
  return { ...record, kivoraLockStatus: ObjectLocking.LOCK_STATUS.UNLOCKED, infiniteClone: false };
}

/** Puts a copy of the object beside it. */
export async function duplicateObject(editor: EditorStore, object: FabricObject): Promise<void> {
  if (isQuestion(object) && !editor.isTeacherEditingActivity) return;
  if (!hasRoomFor(editor.canvas, object)) return;
  editor.canvas.scene!.selection.exitEditingModeOnActiveLabel();
  const { fabricObject, relatedQuestion } = describeObject(editor, object);
  const { left = 0, top = 0 } = fabricObject;
  await addCopy(editor, { ...fabricObject, left: left + STEP, top: top + STEP }, relatedQuestion);
}

/** Tells when the page can't take another such object. */
export function hasRoomFor(canvas: CanvasStore, object: FabricObject | SavedObject): boolean {
  if (isOneVideoTooMany(canvas, object)) {
    showVideoLimit(canvas);
    return false;
  }
  if (object.audioSrc && hasReachedAudioLimit(canvas)) {
    showAudioLimit(canvas);
    return false;
  }
  return true;
}

/** Questions are told apart by their ids, and response frames too. */
export async function addCopy(
  { canvas, pages }: EditorStore,
  record: SavedObject,
  question?: Question,
  zoom?: number,
): Promise<void> {
  const copy = { ...record, guid: null };
  if (question) {
    copy.questionId = crypto.randomUUID();
    const pageId = pages.currentPageId!;
    questionStore.setQuestion({ ...question, questionId: copy.questionId, pageId });
  }
  await canvas.scene!.adding.addObjectFromClipboard(copy, zoom);
  canvas.takePen("hand");
}

/** A voice from another post becomes a file of this one. */
export async function adoptVoice(editor: EditorStore, record: SavedObject): Promise<SavedObject> {
  if (!record.audioSrc) return record;
  const voice = await fetch(record.audioSrc)
    .then((reply) => (reply.ok ? reply.blob() : undefined))
    .catch(() => undefined);
  const sound = voice && convertFileToAssetData(voice);
  if (sound) void assetUploader.upload(sound).then(editor.autosave);
  else void alertFileFailed();
  return { ...record, audioSrc: sound?.assetUrl ?? null, audioSrc_S3id: null };
}
