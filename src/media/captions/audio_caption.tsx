/*
 * Shows the voice caption of something in one of several states: the recorder while the session is
 * on, a player once there is an address, two buttons while there is a record without one, and an
 * empty box without a record. The panel keeps no sound of its own. A new recording leaves through
 * the session's `onRecorded`, a chosen file through `saveAudioCaption`, and the owner has to hand
 * the result back as `audioCaption` for the panel to move on. `duration` also serves as a mark
 * that tells a newly chosen file from one that was there before.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { useScreenRecordingState } from "../../core/store/screen_recording_state";
import { tell } from "../../design/dialogs/ask";
import { ToolTextButton } from "../../design/kit/tool_text_button";
import { ErrorMessage } from "../../design/kit/error_message";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import type { PressEvent } from "../../design/kit/pressable";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { useText } from "../../strings";
import { VoicePlayer } from "../players/voice_player";
import { AudioRecorder } from "../recording/audio_recorder";
import { RecordingControlsLayout } from "../recording/recording_controls";
import type { VoiceSession } from "../recording/use_voice_session";
import type { VoiceRecording } from "../recording/voice_recorder";

/** Without an address there is no sound yet. */
export type CaptionSound = Partial<VoiceRecording>;

/** Lets people choose a sound file. It calls the second callback, then the first with the file. */
export type PressUpload = (
  event: PressEvent,
  save: (recording: VoiceRecording) => void,
  onFileSelected: () => void,
) => void;

interface AudioCaptionProps {
  /** Without a record the panel is empty. */
  audioCaption?: CaptionSound | null;
  /** Its `onRecorded` has to save the recording. */
  session: VoiceSession;
  /** Records at once. */
  start?: boolean;
  /** Seconds; infinite while a chosen file loads. */
  duration?: number;
  /**
   * Optional together with `duration`: an owner that passes neither still gets a working player,
   * but a file that can't be loaded is then never taken away by itself.
   */
  setDuration?: (seconds: number | undefined) => void;
  saveAudioCaption: (recording: VoiceRecording) => void;
  onDeleteRecording: () => void;
  onPressUpload: PressUpload;
  controlsContainerStyle?: StyleProp;
  layout?: RecordingControlsLayout;
}

const { Icons } = ImageAssets;

/** Gives something a voice: records or uploads it, plays it, and takes it away. */
export const AudioCaption = observer(function AudioCaption(props: AudioCaptionProps) {
  const { audioCaption, session, start = false, layout, controlsContainerStyle } = props;
  // Runs after the first render and again only when `session` or `start` changes, so an ordinary
  // re-render doesn't begin another recording. It stands above the early return below because
  // hooks must run in the same order on each render.
  useEffect(() => {
    if (start) void session.start();
  }, [session, start]);

  // The session goes first, so the recorder covers an existing sound until the session is off
  // again.
  if (!session.state.isOff()) {
    return (
      <AudioRecorder session={session} layout={layout} controlsContainerStyle={controlsContainerStyle} />
    );
  }
  // The address is also the key: a new address mounts a new player instead of passing on the state
  // of the one before. `{}` has no address and gives the two buttons, while `null` gives neither.
  return (
    <View style={controlsContainerStyle}>
      {audioCaption?.audioUrl ? (
        <PlayerRow {...props} key={audioCaption.audioUrl} audioUrl={audioCaption.audioUrl} />
      ) : (
        audioCaption && <Choice {...props} />
      )}
    </View>
  );
});

/**
 * Offers recording and uploading. Only recording is barred during a screen recording, since
 * choosing a file needs no microphone. Pressing upload hands over two callbacks; the one for the
 * selected file sets the duration to `Infinity` before the address arrives, so the player's first
 * render already knows that the file is new.
 */
function Choice({ session, layout, saveAudioCaption, setDuration, onPressUpload }: AudioCaptionProps) {
  const t = useText();
  const isScreenRecorded = useIsScreenRecorded();
  const isStacked = layout === RecordingControlsLayout.COMPACT;
  return (
    <View style={isStacked ? styles.stack : styles.row}>
      <ToolTextButton
        testID=":add-voice-caption"
        imageSrc={Icons.audio_black}
        imageDisabledSrc={Icons.audio_disabled}
        imageProps={{ style: styles.icon }}
        text={t("audioRecorder:recordVoice")}
        textDisabledColor={Colors.textDisabled}
        isDisabled={isScreenRecorded}
        style={styles.choice}
        hoverStyle={styles.choiceTouched}
        activeStyle={styles.choiceTouched}
        onPress={() => void session.start()}
        {...KEEP_LABEL_FOCUSED}
      />
      <View style={styles.gap} />
      <ToolTextButton
        testID=":upload-audio"
        imageSrc={Icons.photo_upload_black}
        imageProps={{ style: styles.icon }}
        text={t("audioRecorder:uploadAudio")}
        style={styles.choice}
        hoverStyle={styles.choiceTouched}
        activeStyle={styles.choiceTouched}
        onPress={(event) => onPressUpload(event, saveAudioCaption, () => setDuration?.(Infinity))}
        {...KEEP_LABEL_FOCUSED}
      />
    </View>
  );
}

/**
 * Plays the sound and offers to delete it. The player reports the real length through
 * `setDuration`, which also ends the time in which a loading error removes the sound.
 */
function PlayerRow({
  audioUrl,
  duration,
  setDuration,
  onDeleteRecording,
  layout,
}: AudioCaptionProps & { audioUrl: string }) {
  const t = useText();
  const isScreenRecorded = useIsScreenRecorded();
  // Say a file is chosen: `duration` is `Infinity` and this is true. When the player reports 12.5
  // seconds and the owner stores them, it turns false, and a later error leaves the caption alone.
  const wasChosenNow = duration === Infinity;
  const textStyle = layout === RecordingControlsLayout.COMPACT && styles.smallText;

  // Replaces the whole row, so the sound can be neither played nor deleted from here until the
  // screen recording is off.
  if (isScreenRecorded) {
    return <ErrorMessage error={t("audioRecorder:playWhileRecordingError")} textStyle={textStyle} />;
  }
  return (
    <View style={styles.row}>
      <VoicePlayer
        src={audioUrl}
        autoPlay={false}
        aria-label={t("audioRecorder:audioCaption")}
        onDurationKnown={setDuration}
        onError={() => {
          // A sound from before stays when it fails to load; removing it here could lose a saved
          // caption over a passing network error.
          if (!wasChosenNow) return;
          void tell({
            title: { i18nKey: "audioRecorder:audioLoadingErrorTitle" },
            message: { i18nKey: "audioRecorder:audioLoadingErrorMessage" },
            isOverWork: true,
          });
          // The dialog isn't awaited, so the sound is gone while the message is still open.
          // Clearing the duration afterwards takes back the `Infinity`, which would otherwise mark
          // the next sound as newly chosen.
          onDeleteRecording();
          setDuration?.(undefined);
        }}
        logData={{
          origin: `Error on audio player in creative tools; unable to ${wasChosenNow ? "attach new" : "load existing"} audio`,
        }}
        style={styles.player}
      />
      <View style={styles.gapBeforeBin} />
      <ToolImageButton
        testID=":delete-audio-caption"
        accessibilityLabel={t("audioRecorder:deleteAudioCaption")}
        imageSrc={Icons.delete_black}
        imageProps={{ style: styles.icon }}
        style={styles.bin}
        hoverStyle={styles.choiceTouched}
        activeStyle={styles.choiceTouched}
        onPress={onDeleteRecording}
      />
    </View>
  );
}

/** Two recorders would share one microphone. */
function useIsScreenRecorded(): boolean {
  // No state at all counts as off; any state other than "OFF" blocks the microphone and the
  // player.
  return (useScreenRecordingState() ?? "OFF") !== "OFF";
}

/** Pressing them must not end the writing of the label that gets the voice. */
const KEEP_LABEL_FOCUSED = { "data-label-keep-focused": "" };

/**
 * `gap` has a width and a height because it parts the buttons in both layouts: the width counts in
 * `row`, the height in `stack`.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center" },
  stack: { alignItems: "stretch", padding: 8 },
  gap: { width: 10, height: 20, small: { width: 5, height: 10 } },
  gapBeforeBin: { width: 15, small: { width: 5 } },
  choice: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 10,
    minHeight: 48,
    paddingInline: 14,
    border: `1px solid ${Colors.border}`,
    borderRadius: 6,
    backgroundColor: Colors.white,
    fontWeight: "bold",
    small: { gap: 5 },
  },
  choiceTouched: { backgroundColor: Colors.lightGray },
  icon: { width: 24, height: 24 },
  player: { flex: 1, minWidth: 145 },
  bin: { alignItems: "center", justifyContent: "center", width: 44, height: 44, borderRadius: 6 },
  smallText: { fontSize: 12 },
});
