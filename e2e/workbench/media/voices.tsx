/*
 * Mounts one voice piece, picked by the name after "#", inside a given state of screen recording.
 * The microphone request is replaced, so a script can refuse or delay it through `window` and find
 * the streams it gave. What the pieces hand over is noted in `window.heard`, and the conversion
 * functions are put on `window` to be called directly.
 */
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { ScreenRecordingContainer } from "../../../src/core/store/screen_recording_state";
import { LayoutSizeProvider } from "../../../src/design/layout/layout_size_provider";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { AudioCaption, type CaptionSound } from "../../../src/media/captions/audio_caption";
import { AudioEditor } from "../../../src/media/captions/audio_editor";
import { AudioCommentRecorder } from "../../../src/media/recording/audio_comment_recorder";
import { useVoiceSession } from "../../../src/media/recording/use_voice_session";
import { createWavFile } from "../../../src/media/recording/wav_file";
import { convertWavToMp3 } from "../../../src/media/transcoding/convert_wav_to_mp3";
import { transcodeToMp3 } from "../../../src/media/transcoding/transcode_to_mp3";
import { loadi18nNamespaces } from "../../../src/strings";

/** What tests see and steer. */
const steering = {
  /** What the pieces handed over. */
  heard: [] as [name: string, ...values: unknown[]][],
  microphones: [] as MediaStream[],
  permissionTakes: 0,
  isMicrophoneRefused: false,
  transcodeToMp3,
  convertWavToMp3,
  createWavFile,
};
// Copies the fields, so the delay and the refusal take effect only when set on `window`; the
// arrays stay shared.
Object.assign(window, steering);
declare global {
  interface Window extends Steering {}
}
type Steering = typeof steering;

const { mediaDevices } = navigator;
const ask = mediaDevices.getUserMedia.bind(mediaDevices);
mediaDevices.getUserMedia = async (constraints) => {
  // Refuses every request until the field is set back, and does so before the real microphone is
  // asked for.
  if (window.isMicrophoneRefused) throw new DOMException("Permission denied", "NotAllowedError");
  const stream = await ask(constraints);
  // Waits with the stream already open, so a piece can be taken away between the grant and its
  // answer. The stream is listed only after the wait.
  await new Promise((done) => setTimeout(done, window.permissionTakes));
  window.microphones.push(stream);
  return stream;
};

const tell =
  (name: string) =>
  (...values: unknown[]) =>
    void window.heard.push([name, ...values]);

function Caption() {
  const [sound, setSound] = useState<CaptionSound>({});
  const [duration, setDuration] = useState<number>();
  // Serves both the session and the caption's own saving, so either way the sound is noted and
  // then shown.
  const save = (recording: CaptionSound) => {
    tell("save")(recording);
    setSound(recording);
  };
  const session = useVoiceSession({ onRecorded: save });
  return (
    <AudioCaption
      audioCaption={sound}
      session={session}
      duration={duration}
      setDuration={(seconds) => {
        tell("duration")(seconds);
        setDuration(seconds);
      }}
      saveAudioCaption={save}
      onDeleteRecording={() => setSound({})}
      onPressUpload={(_event, choose, onFileSelected) => {
        // Stands in for a file dialog: it first reports that a file was picked, then hands over
        // its details at once, with no wait between.
        onFileSelected();
        choose({
          assetUrl: "/no.mp3",
          audioUrl: "/no.mp3",
          fileName: "no.mp3",
          fileSize: 1,
          mimeType: "audio/mp3",
        });
      }}
    />
  );
}

/**
 * Functions, so only the piece asked for is built, and anew at each render of the bench.
 */
const pieces = {
  caption: () => <Caption />,
  comment: () => <AudioCommentRecorder cancelRecording={tell("cancel")} submitRecording={tell("submit")} />,
  object: () => (
    <AudioEditor
      onSave={tell("save")}
      onExit={tell("exit")}
      onPressUpload={tell("upload")}
      onStoppedRecording={tell("stopped")}
      startVoiceRecorderOnMount
      style={{ position: "absolute", top: 100, left: 40 }}
    />
  ),
};

/** The piece is named after "#", a screen recording that goes on follows: "#caption,RECORDING". */
function Bench() {
  // "#caption,RECORDING" gives the name "caption" and the state "RECORDING"; "#caption" alone
  // gives "OFF".
  const [name, screenRecordingState = "OFF"] = location.hash.slice(1).split(",");
  // Taking the piece away unmounts it alone. The recording state and the overlays stay, and its
  // streams can still be inspected in `window.microphones`. An unknown name shows only the button.
  const [isShown, setShown] = useState(true);
  return (
    <>
      <ScreenRecordingContainer screenRecordingState={screenRecordingState}>
        <LayoutSizeProvider>
          {isShown && pieces[name as keyof typeof pieces]?.()}
          <button type="button" onClick={() => setShown(false)}>
            Take away
          </button>
        </LayoutSizeProvider>
      </ScreenRecordingContainer>
      <OverlayHost />
    </>
  );
}

await loadi18nNamespaces();
// In development `StrictMode` runs effects twice on mounting, so a piece that records on mount may
// ask for the microphone more than once.
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Bench />
  </StrictMode>,
);
