/*
 * Keeps the caption being edited in local state, which starts from captionData and doesn't follow
 * it later. Each change is reported through onChange, while saveCaptionData is called only from
 * the sheet's onOutsideClick. The voice session and the duration together decide whether that
 * click may save.
 */
import { observer } from "mobx-react-lite";
import { use, useEffect, useEffectEvent, useState } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { ask } from "../../design/dialogs/ask";
import { BottomSheet } from "../../design/kit/bottom_sheet";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import { Spacer } from "../../design/layout/view";
import type { CaptionData } from "../../canvas";
import { AudioCaption, useVoiceSession, type CaptionSound, type PressUpload } from "../../media";
import styles from "./caption_editor.module.css";
import { CaptionInput } from "./caption_input";
import { useUnfinishedVoice } from "./unfinished_voice";

interface CaptionEditorProps {
  captionData: CaptionData;
  saveCaptionData: (caption: CaptionData) => void;
  /** With each change, before the panel is left. */
  onChange: (caption: CaptionData) => void;
  contentDimensions: { width: number; height: number };
  onPressUpload: PressUpload;
}

const TEXT_SIZES = { small: 13, medium: 16, large: 20 };

/**
 * Gives the page words and a voice. There is nothing to confirm: leaving the panel saves them. While a voice is recorded or
 * a file is read it stays, as that would be lost.
 */
export const CaptionEditor = observer(function CaptionEditor({
  captionData,
  saveCaptionData,
  onChange,
  contentDimensions,
  onPressUpload,
}: CaptionEditorProps) {
  const { size } = use(SizeClassContext);
  const [text, setText] = useState(captionData.text ?? "");
  const [sound, setSound] = useState<CaptionSound>((captionData.audio ?? {}) as CaptionSound);
  /** Seconds; infinite while a chosen file is read. */
  const [duration, setDuration] = useState(captionData.audioCaptionDuration ?? undefined);

  // Sets the sound and its length together, so that neither is left over from another recording.
  // Deleting passes {}: both become undefined, hasSound turns false and the caption gets a null
  // audio.
  const keepSound = (recording: CaptionSound) => {
    setSound(recording);
    setDuration(recording.duration);
  };
  const session = useVoiceSession({ onRecorded: keepSound });
  const unfinishedVoice = useUnfinishedVoice(session);
  const isReadingFile = duration === Infinity;

  const hasSound = Boolean(sound.audioUrl);
  // Empty text goes out as null, and so does the length of a file that is still being read. No
  // text and a recording of 12 seconds give text null, a copy of the sound, and 12.
  const caption = {
    text: text || null,
    audio: hasSound ? { ...sound } : null,
    audioCaptionDuration: hasSound && !isReadingFile ? (duration ?? null) : null,
  };
  // A running recording stands in for the kept sound, marked as unfinished so that
  // keepCaptionDraft doesn't upload it. As an effect event it sees the latest onChange and caption
  // without being run again by them.
  const tellOfChange = useEffectEvent(() =>
    onChange(
      unfinishedVoice
        ? {
            ...caption,
            audio: { ...unfinishedVoice, isUnfinished: true },
            audioCaptionDuration: unfinishedVoice.duration!,
          }
        : caption,
    ),
  );
  // The caption is a new object in each render, so the effect depends on the values it is made of.
  // It runs on mount too, before anything has been entered.
  useEffect(() => tellOfChange(), [text, sound, duration, unfinishedVoice]);

  /** Undo brings back what the page has already. */
  const deleteSound = async () => {
    // A sound that differs from the page's own is deleted only after a confirmed question.
    const isSafe = isReadingFile || sound.audioUrl === captionData.audio?.audioUrl;
    const question = {
      message: "Delete this recording?",
      ok: "Delete",
      tone: "DANGER",
      isOverWork: true,
    } as const;
    if (isSafe || (await ask(question))) keepSound({});
  };

  const save = () => {
    // The session knows of recordings, the infinite duration of files being read; either one holds
    // the save back.
    if (session.state.isOff() && !isReadingFile) saveCaptionData(caption);
  };

  return (
    <BottomSheet width={contentDimensions.width} aria-label="Caption" onOutsideClick={save}>
      <div className={styles.panel}>
        <AudioCaption
          audioCaption={sound}
          session={session}
          duration={duration}
          setDuration={setDuration}
          // How long a chosen file is, its player finds out.
          saveAudioCaption={setSound}
          onDeleteRecording={() => void deleteSound()}
          onPressUpload={onPressUpload}
          controlsContainerStyle={isReadingFile && { display: "none" }}
        />
        {isReadingFile && <CircularProgress size={20} />}
        <Spacer height={15} />
        <CaptionInput
          text={text}
          onChange={setText}
          fontSize={getBestVariantForSize(TEXT_SIZES, size)}
          maxHeight={contentDimensions.height / 2}
        />
      </div>
    </BottomSheet>
  );
});
