import { useRef, type ComponentProps, type SyntheticEvent } from "react";
import { nextChance } from "../../core/network/next_chance";

interface AudioPlayerProps extends Omit<ComponentProps<"audio">, "src" | "children" | "onError"> {
  /** The address of a recording. */
  audio: string;
}

/** Plays a recording with the browser's own controls. */
export function AudioPlayer({ audio, ...props }: AudioPlayerProps) {
  const failures = useRef(0);
  const loadAgain = async ({ target, currentTarget: player }: SyntheticEvent<HTMLAudioElement>) => {
    // Browsers try one source after the other, and none of them ever again: their controls stay dead.
    if (target !== player && target !== player.lastElementChild) return;
    await nextChance(++failures.current);
    // It waits for a press: after a lost line a whole class would begin to speak at once.
    if (player.isConnected) player.load();
  };
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say
    <audio key={audio} controls preload="auto" {...props} onError={(event) => void loadAgain(event)}>
      {["audio/mpeg", "audio/mp4", "audio/wav"].map((type) => (
        <source key={type} src={audio} type={type} />
      ))}
    </audio>
  );
}
