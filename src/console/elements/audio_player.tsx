import type { ComponentProps } from "react";

interface AudioPlayerProps extends Omit<ComponentProps<"audio">, "src" | "children"> {
  /** The address of a recording. */
  audio: string;
}

/** Plays a recording with the browser's own controls. */
export function AudioPlayer({ audio, ...props }: AudioPlayerProps) {
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say
    <audio key={audio} controls preload="auto" {...props}>
      {["audio/mpeg", "audio/mp4", "audio/wav"].map((type) => (
        <source key={type} src={audio} type={type} />
      ))}
    </audio>
  );
}
