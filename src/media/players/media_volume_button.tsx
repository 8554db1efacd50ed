/*
 * Turns the sound of the surrounding player off and on; picture and label follow its observed
 * `muted`.
 */
import { observer } from "mobx-react-lite";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { MediaButtonProps } from "./media_play_button";
import { useMediaPlayer } from "./media_player";

const { Icons } = ImageAssets;

export const MediaVolumeButton = observer(function MediaVolumeButton({
  inverted,
  ...props
}: MediaButtonProps) {
  const player = useMediaPlayer();
  // `inverted` matters only while the sound is on.
  const volumeOn = inverted ? Icons.volume_on_white : Icons.volume_on_black;
  // The caller's props are spread first, so the ones named after them win.
  return (
    <ToolImageButton
      {...props}
      testID=":volume-media"
      accessibilityLabel={player.muted ? "Turn volume on" : "Turn volume off"}
      imageSrc={player.muted ? Icons.volume_off_white : volumeOn}
      imageProps={{ style: { width: "80%", height: "80%" } }}
      onPress={() => player.toggleSound()}
    />
  );
});
