import { useEffect, useLayoutEffect, useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { isNativeError, NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { tell } from "../../design/dialogs/ask";
import { WebEvents } from "../../design/events/web_events";
import { showMediaStartErrorAlert } from "./media_start_error_alert";
import { RecordingSession, type RecordingSessionOptions } from "./recording_session";
import { RecordingState } from "./recording_state";
import { NativeVoiceRecorder } from "./native_voice_recorder";
import type { VoiceRecorder, VoiceRecording } from "./voice_recorder";
import { WebVoiceRecorder } from "./web_voice_recorder";

export type VoiceSession = RecordingSession<VoiceRecording>;

interface VoiceSessionOptions extends Pick<
  RecordingSessionOptions<VoiceRecording>,
  "onRecorded" | "onGrown" | "onGivenUp" | "onStateChanged"
> {
  /** What captions may take, unless told otherwise. */
  maxTimeMs?: number;
}

const LONGEST_CAPTION_S = 600;

/** A voice recorder for as long as the component is there. It starts when `start` is called. */
export function useVoiceSession(options: VoiceSessionOptions): VoiceSession {
  const longestCaption = flagStore.number("max-audio-recording-duration", LONGEST_CAPTION_S);
  const allOptions: RecordingSessionOptions<VoiceRecording> = {
    name: "Audio Caption",
    devices: { audio: true },
    showUnsupportedAlert: () =>
      tell({
        title: "Voice Recording Not Supported",
        message: "Please use Chrome or Firefox to record audio captions.",
        isOverWork: true,
      }),
    maxTimeMs: longestCaption * 1000,
    ...options,
  };
  const [session] = useState(() => new RecordingSession(createVoiceRecorder(), allOptions));
  useLayoutEffect(() => {
    session.setOptions(allOptions);
  });

  useEffect(() => {
    const pause = () => void session.pause();
    /** The phone app has ended it, and may say why. */
    const cancel = (failure: unknown) => {
      if (session.state.isOff()) return;
      session.cancel();
      if (isNativeError(failure)) void showMediaStartErrorAlert(failure, { audio: true });
    };
    WebEvents.addListener("audio:recording:pause", pause);
    WebEvents.addListener("audio:recording:cancel", cancel);
    return () => {
      WebEvents.removeListener("audio:recording:pause", pause);
      WebEvents.removeListener("audio:recording:cancel", cancel);
      // What is finished already still finds its way.
      if (session.state !== RecordingState.STOPPING) session.dispose();
    };
  }, [session]);

  return session;
}

/** The phone app records better than its web view, and goes on when the screen is locked. */
function createVoiceRecorder(): VoiceRecorder {
  const canHostRecord = NativeBridge.canSendMessage({
    namespace: NativeNamespace.Audio,
    action: "requestAudioRecordingPermission",
  });
  return canHostRecord ? new NativeVoiceRecorder() : new WebVoiceRecorder();
}
