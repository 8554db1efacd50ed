import { observer } from "mobx-react-lite";
import { useEffect, useRef, type Ref } from "react";
import { Pressable } from "../../design/kit/pressable";
import { StyleSheet } from "../../design/layout/style_sheet";
import { showFullscreen } from "./fullscreen";
import { useMediaPlayer } from "./media_player";

/** A second press within this time makes a double press of the first. */
const DOUBLE_PRESS_MS = 250;

/** The film itself: one press plays or pauses it, two fill the screen. */
export const PlayPauseRegion = observer(function PlayPauseRegion({ ref }: { ref?: Ref<HTMLDivElement> }) {
  const player = useMediaPlayer();
  const firstPress = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(firstPress.current), []);

  const press = () => {
    if (firstPress.current) {
      clearTimeout(firstPress.current);
      firstPress.current = undefined;
      showFullscreen(player.element);
      return;
    }
    firstPress.current = setTimeout(() => {
      firstPress.current = undefined;
      player.togglePlay();
    }, DOUBLE_PRESS_MS);
  };
  return (
    <Pressable
      ref={ref}
      testID=":play-pause-region-media"
      accessibilityLabel={player.paused ? "Play" : "Pause"}
      style={StyleSheet.absoluteFill}
      onPress={press}
    />
  );
});
