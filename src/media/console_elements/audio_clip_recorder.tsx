/*
 * Shows the one step that a voice clip is at: recording, conversion, playback or the invitation to
 * record. The steps are driven by `audioVars`, which `AudioClip` changes and which this component
 * watches, together with the clip's own `url`. The surrounding screen shares the same object, so
 * it can follow the progress, end a running recording or read what has been spoken so far.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { AudioPlayer } from "../../console/elements/audio_player";
import { CircleButton } from "../../console/elements/circle_button";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delete } from "../../design/icons/delete";
import { VoiceFill } from "../../design/icons/voice_fill";
import { LayoutSizeProvider } from "../../design/layout/layout_size_provider";
import { t } from "../../strings";
import { AudioCommentRecorder } from "../recording/audio_comment_recorder";
import type { VoiceSession } from "../recording/use_voice_session";
import { AudioClip, type AudioVars, type FinishedVoice } from "./audio_clip";
import styles from "./audio_clip_recorder.module.css";

interface AudioClipRecorderProps {
  audioVars: AudioVars;
  /** Recorded on an earlier page. */
  kept?: FinishedVoice;
  hideExitRecordingButton?: boolean;
  recordTestId?: string;
}

/** Records a voice, plays it, and lets one throw it away and record another. */
export const AudioClipRecorder = observer(function AudioClipRecorder(props: AudioClipRecorderProps) {
  const { audioVars, kept, hideExitRecordingButton } = props;
  // Made once, because the clip owns the object URL and a running conversion, and both have to
  // outlast a re-render.
  const [clip] = useState(() => new AudioClip(audioVars));
  const session = useRef<VoiceSession>(null);
  // The function that `open` returns serves as the cleanup: on unmounting, or when `kept` changes,
  // it cancels a running conversion and releases the URL.
  useEffect(() => clip.open(kept), [clip, kept]);
  useEffect(() => {
    // Both functions look up the ref when they are called, not now. While no recorder is mounted
    // it is null, so ending does nothing and reading gives `undefined`.
    runInAction(() => {
      audioVars.endRecording = () => void session.current?.stop();
      audioVars.readSoFar = () => session.current?.device.readSoFar?.();
    });
  }, [audioVars]);

  // The phone app is let through without the browser's media support.
  if (!isMobileWebviewApp() && !deviceInfo.hasUserMedia) {
    return <p className={styles.clip}>{t("recording:noMediaSupportForMicrophone")}</p>;
  }
  if (audioVars.recordingAudio) {
    return (
      <div className={styles.recorder}>
        <LayoutSizeProvider>
          <AudioCommentRecorder
            ref={session}
            hideExitButton={hideExitRecordingButton}
            cancelRecording={clip.giveUp}
            submitRecording={(recording, duration) => void clip.submit(recording, duration)}
          />
        </LayoutSizeProvider>
      </div>
    );
  }
  // Reached only by a WAV with a known sample rate; other recordings go straight to the player.
  // The percent is rounded down, so a progress of 0.456 shows as 45%.
  if (audioVars.loadingAudio) {
    return (
      <output className={styles.clip}>
        <CircularProgress aria-hidden />
        {`${t("common:processingEllipses")} ${audioVars.progress ?? 0}%`}
      </output>
    );
  }
  // Removing asks first; after a yes the URL is cleared and the record button below comes back.
  if (clip.url) {
    return (
      <div className={styles.player}>
        <AudioPlayer audio={clip.url} />
        <CircleButton aria-label="Remove recording" onClick={clip.remove}>
          <Delete />
        </CircleButton>
      </div>
    );
  }
  return (
    <div className={styles.clip}>
      <CircleButton
        autoFocus
        color="danger"
        size="large"
        aria-label="Record voice"
        testId={props.recordTestId}
        onClick={clip.record}
      >
        <VoiceFill />
      </CircleButton>
      {t("recording:clickToBeginRecording")}
    </div>
  );
});
