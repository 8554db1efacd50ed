/*
 * Wraps a voice session for comments: it starts the session on mount, shows it in the recorder bar
 * and hands the finished recording to the owner. A recording kept by the phone app is first
 * exchanged for one with its file data. Giving up and failing to read both end in
 * `cancelRecording`.
 */
import { useEffect, useImperativeHandle, type Ref } from "react";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { loggingService } from "../../core/logging/logging_service";
import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";
import { tell } from "../../design/dialogs/ask";
import { AudioRecorder } from "./audio_recorder";
import type { RecordingControlsLayout } from "./recording_controls";
import { RecordingState } from "./recording_state";
import { useVoiceSession, type VoiceSession } from "./use_voice_session";
import type { VoiceRecording } from "./voice_recorder";

interface AudioCommentRecorderProps {
  /** It was broken off, or failed. */
  cancelRecording: () => void;
  submitRecording: (recording: VoiceRecording, durationMs: number) => void;
  onStartRecording?: () => void;
  onStopRecording?: () => void;
  hideExitButton?: boolean;
  layout?: RecordingControlsLayout;
  /** Steers it from outside. */
  ref?: Ref<VoiceSession>;
}

/**
 * Two minutes.
 */
const LONGEST_COMMENT_MS = 120_000;

/** Records a voice comment from the moment at which it appears. */
export function AudioCommentRecorder({
  cancelRecording,
  submitRecording,
  onStartRecording,
  onStopRecording,
  ref,
  ...props
}: AudioCommentRecorderProps) {
  const session = useVoiceSession({
    maxTimeMs: LONGEST_COMMENT_MS,
    // The `try` covers `submitRecording` too, so an error thrown there also cancels. The owner is
    // told before the dialog is awaited and needn't wait for it to be closed.
    onRecorded: async (recording, durationMs) => {
      try {
        submitRecording(await fetchFromPhone(recording), durationMs);
      } catch (error) {
        loggingService.error("The voice comment could not be read", { error });
        cancelRecording();
        await tell({ title: { i18nKey: "common:genericErrorTitle" }, isOverWork: true });
      }
    },
    onGivenUp: cancelRecording,
    // Leaving the off state is the start. Any later change to an inactive state is a stop, except
    // the step out of STOPPING, so that passing through it isn't reported on the way out.
    onStateChanged: (state, previous) => {
      if (previous.isOff()) onStartRecording?.();
      else if (!state.isActive() && previous !== RecordingState.STOPPING) onStopRecording?.();
    },
  });
  // React sets the ref before it runs the effect below, so the owner can reach the session before
  // it starts.
  useImperativeHandle(ref, () => session, [session]);
  useEffect(() => void session.start(), [session]);
  return <AudioRecorder {...props} session={session} controlsContainerStyle={{ padding: 10 }} />;
}

/** Comments go out with their bytes, which the phone app has kept to itself so far. */
async function fetchFromPhone(recording: VoiceRecording): Promise<VoiceRecording> {
  // Other recordings go on unchanged.
  if (!isMobileAssetURL(recording.audioUrl)) return recording;
  const asset = await getHubkitAssetFileData(recording, AssetType.Audio, true);
  // The asset's fields replace those of the same name, and `audioUrl` must then point to the new
  // address.
  return { ...recording, ...asset, audioUrl: asset.assetUrl };
}
