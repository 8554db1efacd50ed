/*
 * Sends the player's film to fullscreen on a press, then follows the document's fullscreen changes
 * to swap the controls and move the focus. It listens to the document because fullscreen can also
 * end without this button.
 */
import { useEffect } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { ImageAssets } from "../../design/pictures/image_assets";
import { giveKeysBack, showFullscreen } from "./fullscreen";
import type { MediaButtonProps } from "./media_play_button";
import { useMediaPlayer } from "./media_player";

export function MediaFullscreenButton({ inverted, ...props }: MediaButtonProps) {
  const player = useMediaPlayer();
  useEffect(() => {
    // Our own controls stay behind, on the page, and the keys with them unless the film has the focus.
    const follow = () => {
      // Read at each change, since the player's element can come and go while this listener stays.
      // On the way out, focus is given back only if the film still holds it.
      const { element } = player;
      if (!element) return;
      const isFull = document.fullscreenElement === element;
      if (!isFull && document.activeElement === element) giveKeysBack();
      element.controls = document.fullscreenElement !== null;
      if (isFull) element.focus({ preventScroll: true });
    };
    document.addEventListener("fullscreenchange", follow);
    return () => document.removeEventListener("fullscreenchange", follow);
  }, [player]);
  const { hide_tools_white: light, hide_tools_black: dark } = ImageAssets.Icons;
  return (
    <ToolImageButton
      {...props}
      testID=":fullscreen-video"
      accessibilityLabel="Open Video Fullscreen"
      imageSrc={inverted ? light : dark}
      imageProps={{ style: { width: "80%", height: "80%" } }}
      onPress={() => showFullscreen(player.element)}
    />
  );
}
