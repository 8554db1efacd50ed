import { canRecordOrTell } from "../../console/device/can_record";
import { dialog } from "../../design/dialogs/open_dialog";
import type { Post } from "../records/posts";
import type { VoiceReply } from "../records/voice_comments";

const openRecorder = dialog(() => import("./voice_comment"), {
  name: "voiceComment",
  maxWidth: "xs",
  // A recording isn't thrown away by a single key.
  closesOnEscape: false,
});

export interface VoiceCommentTarget {
  /** Where it goes: to the comments, to those of a class blog, or to the private notes. */
  endpoint: string;
  item: Post;
  /** Without a person, somebody of the class picks their name. */
  userId?: string | null;
  /**
   * A visitor of a class blog: their name, and the proof that they are no machine. It soon ends and works once, so it is
   * asked for at each upload. Nothing when they have been told why it can't be sent.
   */
  anonymousUserInfo?: () => Promise<object | undefined>;
}

/** Whoever has sent it may have closed the recorder by then. */
export type OnSent = (reply: VoiceReply) => void;

/** Opens the recorder where the device can record; an alert says what to do where it can't. */
export function openVoiceComment(target: VoiceCommentTarget, onSent: OnSent): void {
  const canRecord = canRecordOrTell(
    "Recording audio comments is not supported on the mobile site. Please use the Kivora app for iOS instead.",
    "Recording audio comments is not supported in this browser. Please use the latest versions of Chrome or Firefox instead.",
  );
  if (!canRecord) return;
  openRecorder({ target, onSent });
}
