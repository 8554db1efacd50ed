import { observer } from "mobx-react-lite";
import { useState, type CSSProperties } from "react";
import { Modal } from "../../design/overlays/modal";
import { RecordingControlsLayout } from "../recording/recording_controls";
import { useVoiceSession, type VoiceSession } from "../recording/use_voice_session";
import { AudioCaption, type CaptionSound, type PressUpload } from "./audio_caption";
import styles from "./audio_editor.module.css";

interface AudioEditorProps {
  /** The address of the sound that there is already. */
  originalAudio?: string;
  /** Gets an empty record when the sound was deleted. */
  onSave: (recording: CaptionSound) => void;
  onExit: () => void;
  onPressUpload: PressUpload;
  onStoppedRecording?: (isCancelled: boolean) => void;
  /** What there is of a voice that is still spoken, and nothing once that has ended. */
  onSpeaking?: (voice?: Blob) => void;
  /** Places the box in the window. */
  style?: CSSProperties;
  startVoiceRecorderOnMount?: boolean;
}

/** The small window in which an object of a page gets its voice. While it records it can't be closed by mistake. */
export const AudioEditor = observer(function AudioEditor({
  originalAudio,
  onSave,
  onExit,
  onPressUpload,
  onStoppedRecording,
  onSpeaking,
  style,
  startVoiceRecorderOnMount,
}: AudioEditorProps) {
  const [sound, setSound] = useState<CaptionSound>({ audioUrl: originalAudio });
  const save = (recording: CaptionSound) => {
    setSound(recording);
    onSave(recording);
  };
  const session: VoiceSession = useVoiceSession({
    onGrown: () => onSpeaking?.(session.device.readSoFar?.()?.file),
    onStateChanged: (state) => state.isOff() && onSpeaking?.(),
    onRecorded: (recording) => {
      onStoppedRecording?.(false);
      save(recording);
    },
    // After a failure one may still choose a file.
    onGivenUp: (hasFailed) => !hasFailed && onStoppedRecording?.(true),
  });
  return (
    <Modal
      hideBackdrop
      // A label that is still empty would go when its editing ends.
      data-label-keep-focused=""
      aria-label="Voice"
      onClose={() => session.state.isOff() && onExit()}
    >
      <div className={styles.box} style={style}>
        <AudioCaption
          audioCaption={sound}
          session={session}
          start={startVoiceRecorderOnMount}
          layout={RecordingControlsLayout.COMPACT}
          saveAudioCaption={save}
          onDeleteRecording={() => save({})}
          onPressUpload={onPressUpload}
        />
      </div>
    </Modal>
  );
});
