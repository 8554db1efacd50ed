import { useState, type ComponentProps, type SyntheticEvent } from "react";
import { tell } from "../../design/dialogs/ask";

interface AudioPlayerProps extends Omit<ComponentProps<"audio">, "src" | "children" | "onError"> {
  /** The address of a recording. */
  audio: string;
}

/** Plays a recording with the browser's own controls. */
export function AudioPlayer({ audio, ...props }: AudioPlayerProps) {
  const [failures, setFailures] = useState(0);
  const beginAnew = ({ target, currentTarget: player }: SyntheticEvent<HTMLAudioElement>) => {
    // Browsers try one source after the other, and none of them ever again: presses on their controls, too, reach nobody
    // then. A new player that loads nothing by itself waits for the next press.
    if (target !== player && target !== player.lastElementChild) return;
    setFailures(failures + 1);
    if (!player.paused) void tell({ title: { i18nKey: "audioRecorder:audioPlayerOfflineError" } });
  };
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say
    <audio
      key={`${audio} ${failures}`}
      controls
      {...props}
      preload={failures ? "none" : (props.preload ?? "auto")}
      onError={beginAnew}
    >
      {["audio/mpeg", "audio/mp4", "audio/wav"].map((type) => (
        <source key={type} src={audio} type={type} />
      ))}
    </audio>
  );
}
