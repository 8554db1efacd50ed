/*
 * Runs the recording button, where one action starts, pauses and resumes. A press in the off state
 * goes to startRecording, a later one to pauseOrResume. A start first checks the limit of the
 * whole post; then it either begins at once or asks whether to record again or anew. The answer
 * returns through runAction as a copy of the action with another run.
 */
import type { FabricObject } from "fabric";
import { objectTypes, type CanvasSceneData, type KivoraShortcut, type KivoraVideo } from "../../canvas";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { chooseWithPicture } from "../../design/dialogs/choose_with_picture";
import { ImageAssets } from "../../design/pictures/image_assets";
import { recordingBlinkClass, recordingButtonStyles, VideoOrigin } from "../../media";
import { runAction, type ButtonLook, type EditorAction } from "../actions/editor_action";
import type { EditorStore } from "../editor_store";

const { Icons, Graphics } = ImageAssets;

/** Starts to film the page with a voice; then it pauses and resumes. */
export const drawAndRecord: EditorAction = {
  label: "Draw and Record",
  testID: ":add-recording",
  icon: Icons.microphone_black,
  disabledIcon: Icons.pause_white,
  instrument: "CreativeTools:DrawRecord",
  keys: "r",
  // A press between two states, or while a recording is being placed, would find nothing settled
  // to pause or start, so the button is disabled then.
  isEnabled: ({ screenRecording, drawAndRecord: { isPlacing } }) =>
    !screenRecording.state.isStartingOrStopping() && !isPlacing,
  look: ({ screenRecording: { state } }) =>
    state.isRecording() ? RECORDING : state.isPaused() ? PAUSED : OFF,
  async run(editor, frame) {
    const { screenRecording } = editor;
    if (screenRecording.state.isOff()) await startRecording(editor, frame);
    else await screenRecording.pauseOrResume();
  },
};

/**
 * The looks may stand below the action that names them, because look reads them when it is called,
 * not when the action object is built.
 */
const OFF: ButtonLook = { icon: Icons.microphone_black, hoverIcon: Icons.microphone_black };
const RECORDING: ButtonLook = {
  icon: Icons.pause_white,
  hoverIcon: Icons.pause_white,
  style: recordingButtonStyles.defaultRecording,
  hoverStyle: recordingButtonStyles.hoverRecording,
};
const PAUSED: ButtonLook = {
  icon: Icons.microphone_black,
  hoverIcon: Icons.microphone_white,
  style: recordingButtonStyles.defaultPaused,
  hoverStyle: recordingButtonStyles.hoverPaused,
  iconClassName: recordingBlinkClass,
};

async function startRecording(editor: EditorStore, frame?: KivoraShortcut): Promise<void> {
  if (hasReachedLimit(editor)) return;
  const { canvas, pages, drawAndRecord: recorder } = editor;
  const scene = canvas.scene!;
  const selected = scene.selection.getActiveObject();
  // A response frame comes before the question about earlier recordings, as what fills a frame
  // doesn't count for the page. If it is merely selected, start gets undefined and the selection
  // is left in place, unlike in the last case.
  if (frame || objectTypes.isResponseFrame(selected)) {
    await recorder.start(frame);
  } else if (countRecordings(pages.currentPage!) || isRecording(selected)) {
    // A selected recording leads here even when the count is 0, as it is for one that filled a
    // response frame.
    await offerToRecordAgain(editor);
  } else {
    scene.selection.deselectActiveObjects();
    await recorder.start();
  }
}

function isRecording(object: FabricObject | undefined): object is KivoraVideo {
  return objectTypes.isVideo(object) && (object as KivoraVideo).origin === VideoOrigin.SCREEN_RECORDING;
}

/** Those that fill a response frame don't count. */
function countRecordings({ objects }: CanvasSceneData): number {
  // A missing list of tool types and an empty one both count as free recordings; a list with one
  // entry does not.
  return objects.filter(
    ({ type, origin, createdFromShortcutToolTypes }) =>
      type === "kivoraVideo" &&
      origin === VideoOrigin.SCREEN_RECORDING &&
      !createdFromShortcutToolTypes?.length,
  ).length;
}

/** Tells so. A post may have as many recordings as pages. */
function hasReachedLimit({ pages, flags }: EditorStore): boolean {
  // Without the flag the limit is Infinity, which no total reaches.
  const limit = flags.number("max-pages-creative-tools", Infinity);
  const state = pages.drawingState!;
  // Counts page by page, since the log wants the current page's share as well. Pages with 1, 0 and
  // 2 recordings make 3: a limit of 4 lets the next one start, a limit of 3 blocks it.
  const counts = state.pageIdList.map((pageId) => countRecordings(state.currentFabricData(pageId)));
  const total = counts.reduce((sum, count) => sum + count, 0);
  if (total < limit) return false;
  loggingService.info("Draw+record limit: blocked mic button", {
    category: "creative_tools",
    num_screen_recordings_on_page: counts[state.currentPageIndex],
    num_screen_recordings_in_post: total,
    max_screen_recordings_in_post: limit,
    num_pages: state.numPages,
    max_pages: limit,
  });
  // Not awaited, because the caller needs its answer now and not when the message is closed.
  void tell({
    title: "Max Draw+Record Videos Limit Reached",
    message: `You can only have ${limit} Draw+Record videos per post.`,
    isOverWork: true,
  });
  return true;
}

async function offerToRecordAgain(editor: EditorStore): Promise<void> {
  const answer = await chooseWithPicture(
    {
      title: "Re-Record Your Draw+Record?",
      picture: Graphics.screen_recording_option,
      message: "Do you want to re-record or start a new recording?",
    },
    {
      again: { text: "Re-Record", tone: "CANCEL", icon: Icons.re_record_black, testId: ":re-record" },
      anew: {
        text: "Start New Recording",
        tone: "NEUTRAL",
        icon: Icons.microphone_white,
        testId: ":start-new-recording",
      },
    },
  );
  if (!answer) return;
  const run: EditorAction["run"] =
    answer === "again" ? recordAgain : ({ drawAndRecord: recorder }) => recorder.start();
  // The copy keeps the action's other fields but skips startRecording, which would find the same
  // recording and ask again.
  void runAction(editor, { ...drawAndRecord, run });
}

/** Takes the selected recording off the page, else the first one, once the new one has begun: it may be broken off before. */
async function recordAgain({ canvas, drawAndRecord: recorder, screenRecording }: EditorStore): Promise<void> {
  const scene = canvas.scene!;
  // Read before the selection is cleared below, as the choice of the recording to replace depends
  // on it.
  const selected = scene.selection.getActiveObject();
  const earlier = isRecording(selected) ? selected : scene.selection.objects().find(isRecording);
  // Fabric's set changes the object without drawing it, hence the redraw.
  const show = (visible: boolean) => {
    earlier?.set({ visible });
    scene.view.redraw();
  };
  scene.selection.deselectActiveObjects();
  // Hidden but not removed, so that it can come back unchanged if the start leads to no active
  // recording.
  show(false);
  await recorder.start();
  if (!screenRecording.state.isActive()) show(true);
  else if (earlier) recorder.replace(earlier);
}
