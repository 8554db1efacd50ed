/*
 * Records a video for the page. The action decides between an offer to re-record, the message
 * about the limit, and a recording; recordVideo then picks the means: the host, the camera here,
 * or a notice that filming is unsupported.
 */
import { chooseWithPicture } from "../../design/dialogs/choose_with_picture";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { KivoraShortcut } from "../../canvas";
import { canFilm } from "../../media";
import { runAction, type EditorAction } from "../actions/editor_action";
import { findVideoRecording, hasVideo, showVideoLimit } from "../assets/media_limits";
import { placeAssets } from "../assets/place_assets";
import { recordingOptions } from "../assets/place_video";
import { canHostTake, takeVideoOnHost } from "../camera/host_camera";
import { visitCamera } from "../camera/visit_camera";
import { showFilmingUnsupported } from "../draw_and_record/unsupported_alerts";
import type { EditorStore } from "../editor_store";

/** A page holds one video. Students record it into the response frame that asks for one. */
export const takeVideo: EditorAction = {
  label: "Video",
  testID: ":add-video",
  icon: ImageAssets.Icons.video_tool_black,
  instrument: "CreativeTools:AddVideo",
  keys: "v",
  async run(editor, frame) {
    const { canvas, isTeacherEditingActivity } = editor;
    const videoFrame = canvas.scene!.editing.findVideoShortcut();
    // Comes before the general test for a video: a recorded one can be made again, any other one
    // leads to the limit.
    if (findVideoRecording(canvas)) {
      await offerToRecordAgain(editor);
    } else if (hasVideo(canvas) || (videoFrame && !frame && isTeacherEditingActivity)) {
      // For a teacher, a frame that asks for a video also uses up the page's one place, unless the
      // action was started with a frame.
      showVideoLimit(canvas);
    } else {
      // For students the frame found on the page wins over the one passed in. For a teacher the
      // bracket is false, so the passed frame is used.
      await recordVideo(editor, (!isTeacherEditingActivity && videoFrame) || frame);
    }
  },
};

async function offerToRecordAgain(editor: EditorStore): Promise<void> {
  const answer = await chooseWithPicture(
    {
      title: "Re-Record Your Video?",
      picture: ImageAssets.Graphics.video_recording_limit,
      message: "You can have one video per page. Do you want to re-record?",
    },
    {
      again: {
        text: "Re-Record",
        tone: "NEUTRAL",
        icon: ImageAssets.Icons.video_tool_white,
        testId: ":re-record",
      },
    },
  );
  // Calls recordVideo directly, since the action's own run would find the recording and ask once
  // more.
  if (answer) void runAction(editor, { ...takeVideo, run: () => recordVideo(editor) });
}

/** The new video takes the place of an earlier one, when it is finished. */
async function recordVideo(editor: EditorStore, frame?: KivoraShortcut): Promise<void> {
  if (canHostTake("takeVideo")) {
    const video = { ...(await takeVideoOnHost()), options: recordingOptions };
    await placeAssets(editor.canvas, [video], { shortcutToReplace: frame });
  } else if (canFilm()) {
    await visitCamera(editor, true, frame);
  } else {
    await showFilmingUnsupported();
  }
}
