import { useRef, useState, type MouseEvent } from "react";
import { flushSync } from "react-dom";
import { ButtonBase } from "../../design/core/button_base";
import { Play } from "../../design/icons/play";
import { pressBoundary } from "../../design/overlays/press_boundary";
import { formatDate } from "../../strings/dates";
import { AudioPlayer } from "./audio_player";
import styles from "./play_audio_button.module.css";

interface PlayAudioButtonProps {
  buttonText: string;
  audioUrl: string;
  /** How long the recording is, in seconds. */
  instructionsTime?: number;
  /** Something else is to be heard. Each change of it ends the playing. */
  shouldNotPlay?: boolean;
  onClick?: (event: MouseEvent) => void;
}

/** Plays a recording where it stands. Presses on it are none on the card around it. */
export function PlayAudioButton({
  buttonText,
  audioUrl,
  instructionsTime,
  shouldNotPlay = false,
  onClick,
}: PlayAudioButtonProps) {
  const player = useRef<HTMLAudioElement>(null);
  const [isPlaying, setPlaying] = useState(false);
  const [silenced, setSilenced] = useState(shouldNotPlay);
  if (silenced !== shouldNotPlay) {
    setSilenced(shouldNotPlay);
    setPlaying(false);
  }

  const play = (event: MouseEvent) => {
    event.stopPropagation();
    if (shouldNotPlay) return;
    // Phones let a press start a sound only while it lasts.
    flushSync(() => setPlaying(true));
    player.current!.focus();
    // One that can't be loaded shows its player all the same.
    player.current!.play().catch(() => {});
    onClick?.(event);
  };

  if (isPlaying) {
    return (
      <span className={styles.player} {...pressBoundary}>
        <AudioPlayer ref={player} audio={audioUrl} className={styles.audio} />
      </span>
    );
  }
  return (
    <ButtonBase className={styles.button} onClick={play}>
      <Play size={20} />
      {buttonText}
      {instructionsTime !== undefined && ` (${formatDate(instructionsTime * 1000, "m:ss")})`}
    </ButtonBase>
  );
}
