/*
 * Draws a play or pause button for the surrounding player, in light or dark pictures, and passes
 * presses to it.
 */
import { observer } from "mobx-react-lite";
import { ToolImageButton, type ToolImageButtonProps } from "../../design/kit/tool_image_button";
import { ImageAssets } from "../../design/pictures/image_assets";
import { useMediaPlayer } from "./media_player";

export interface MediaButtonProps extends Pick<ToolImageButtonProps, "className" | "hitSlop"> {
  /** Light, for a dark ground. */
  inverted?: boolean;
}

const { Icons } = ImageAssets;

export const MediaPlayButton = observer(function MediaPlayButton({ inverted, ...props }: MediaButtonProps) {
  const player = useMediaPlayer();
  const [play, pause] = inverted
    ? [Icons.play_white, Icons.pause_white]
    : [Icons.play_black, Icons.pause_black];
  // The picture and label follow `player.paused`, which changes on the element's own events and
  // not on the press: if the browser refuses to play, the button still says "Play".
  return (
    <ToolImageButton
      {...props}
      testID=":play-pause-media"
      accessibilityLabel={player.paused ? "Play" : "Pause"}
      imageSrc={player.paused ? play : pause}
      imageProps={{ style: { width: "75%", height: "75%" } }}
      onPress={() => player.togglePlay()}
    />
  );
});
