/*
 * Wires the canvas's callbacks to the editor's stores and tools. Most handlers look up their store
 * fields when called, so one object can serve the whole editing, while the plain values in it are
 * copied once. Failures while loading go to the pages store, and media tools started from a frame
 * run through the shared action runner.
 */
import { runInAction } from "mobx";
import type { SceneInputs, ToolType } from "../../canvas";
import { AudioEditor, VoicePlayer } from "../../media";
import { runAction, type EditorAction } from "../actions/editor_action";
import type { EditorStore } from "../editor_store";
import { getPageDetails, getPagesForLinking } from "../pages/page_links";
import { selectPage } from "../pages/page_operations";
import { editQuestion } from "../questions/edit_question";
import { duplicateObject } from "../clipboard/object_copies";
import { addLabel } from "../tools/add_label";
import { addVoice, keepVoice } from "../tools/add_voice";
import { drawAndRecord } from "../tools/draw_and_record";
import { takePhoto } from "../tools/take_photo";
import { takeVideo } from "../tools/take_video";
import { uploadFiles } from "../tools/upload_files";
import { answerFrameByDrop } from "../assets/answer_frame_by_drop";
import { chooseAudioFile } from "../assets/choose_audio_file";
import { showAudioLimit } from "../assets/media_limits";
import { placeArrivals } from "../camera/place_arrivals";
import { dropRestingHand, onObjectSelectionChanged } from "./object_colors";

/** What the canvas never gets anew. */
type FixedInputs = Omit<
  SceneInputs,
  "fabricData" | "drawingMode" | "pen" | "dimensions" | "freeCanvasDimensions" | "isCanvasDisabled"
>;

/**
 * The Record type makes the compiler ask for an action here whenever ToolType gains a member.
 */
const FRAME_TOOLS: Record<ToolType, EditorAction> = {
  camera: takePhoto,
  video: takeVideo,
  drawAndRecord,
  upload: uploadFiles,
  voice: addVoice,
  text: addLabel,
};

/** Where the canvas reports to, made once for an editor. */
export function fixedInputs(editor: EditorStore): FixedInputs {
  // The editor fills performanceSettings only while it prepares the canvas. Called before
  // isCanvasReady, this would keep undefined, since the value is copied here and not read again.
  const { canvas, pages, assetRetries, flags, flowType, isWorksheet, performanceSettings } = editor;
  return {
    testID: ":drawing-canvas",
    flags,
    flowType,
    isWorksheet,
    performanceSettings,
    kivoraShortcutsAccess: flags.value("creative-tools-drop-zones") as SceneInputs["kivoraShortcutsAccess"],

    onFabricDataChanged: pages.updateHistory,
    setDeserializing: (isDeserializing) => canvas.setDeserializing(isDeserializing),
    // The pages store hears of both outcomes. After an error the rest is skipped, so a playing
    // video and the pens' overlap stay as they were.
    onDeserialize(error) {
      pages.onDeserialize(error);
      if (error) return;
      // Playback ends here if no object on the loaded page has the playing video's id.
      canvas.video.followPage(pages.currentPage!);
      canvas.updatePensOverlapContent();
    },
    onCompletedDeserialization: assetRetries.onCompleted,
    onSucceededObjectDeserialization: assetRetries.onSucceeded,
    onFailedObjectDeserialization: assetRetries.onFailed,

    // The overlap is worked out anew for every change, and the answer about a drop on a frame goes
    // back to the canvas.
    onObjectModified(event) {
      canvas.updatePensOverlapContent();
      return answerFrameByDrop(canvas, event);
    },
    onEditQuestion: (object) => void editQuestion(editor, object),
    duplicateObject: (object) => void duplicateObject(editor, object),
    flashLinkDetails: canvas.flashLink,
    onCanvasInitialized: (page) => editor.drawAndRecord.recorder.setCanvas(page),
    onTyping: editor.autosaveTyping,
    addExternalAssetsToCanvas: () => void placeArrivals(editor),
    setInteractingWithCanvas(isInteracting) {
      // Only the start of a touch drops the resting hand; the store is told of both start and end.
      if (isInteracting) dropRestingHand(canvas);
      canvas.noteInteraction(isInteracting);
    },
    onRequestSelectionMode: () => canvas.takePen("hand"),
    onObjectSelectionChanged: (event, preset) => onObjectSelectionChanged(canvas, event, preset),
    // Without an event or preset, the same handler runs again for a selection whose lock has
    // changed.
    onActiveObjectLockStatusChanged: () => onObjectSelectionChanged(canvas),

    enterVideoPlayback: canvas.video.enter,
    showVideoDisabledPill: () => canvas.showNotice("Can't play video while recording"),
    showAudioDisabledPill: () => canvas.showNotice("Can't play audio while recording"),
    showAudioLimitPill: () => showAudioLimit(canvas),

    onLabelStylePresetChange: (preset) => runInAction(() => void (canvas.labelStylePreset = preset)),
    onShapeStylePresetChange: (preset) => runInAction(() => void (canvas.shapeStylePreset = preset)),

    getPagesForLinking: () => getPagesForLinking(editor),
    getPageDetails: (type, destination) => getPageDetails(editor, type, destination),
    getLinkRefIdFromPageId: (pageId) => pages.drawingState!.getLinkRefIdFromPageId(pageId),
    onGoToPage: (pageId) => selectPage(pages, pageId),

    VoicePlayer,
    ObjectVoiceRecorderPopover: AudioEditor,
    onSpeaking: editor.keepRecording,
    // The wrapper gives the recorder a promise, whether or not keepVoice answers with one.
    uploadAudio: (voice) => Promise.resolve(keepVoice(editor, voice)),
    // When no sound comes back, save is never called.
    onPressUploadAudio: (_, save) =>
      void chooseAudioFile(editor).then((sound) => sound && save({ ...sound })),

    onStartTool: (toolType, frame) => void runAction(editor, FRAME_TOOLS[toolType], frame),
    ...hostLabelEditor(editor),
  };
}

function hostLabelEditor({
  host,
  canvas,
}: EditorStore): Pick<SceneInputs, "editTextLabel" | "finishEditTextLabel"> {
  // A host without its own label editor adds neither entry, so the canvas inputs lack both keys.
  const { editTextLabel, hideCanvasLabel } = host;
  if (!editTextLabel) return {};
  const note = (isEdited: boolean) => (canvas.isLabelEditedByHost = isEdited);
  return {
    editTextLabel(label) {
      note(true);
      // The host receives the centre moved by the page area's left edge: with x at 90, a label
      // centred at 200 is handed over at 290.
      return editTextLabel({ ...label, centerX: label.centerX + canvas.pageArea!.x });
    },
    finishEditTextLabel() {
      note(false);
      hideCanvasLabel?.();
    },
  };
}
