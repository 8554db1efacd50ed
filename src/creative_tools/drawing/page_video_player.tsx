/*
 * Lays a player over the canvas from the playback data in the canvas store, which must be set
 * before this renders. The player's exit callback clears that data and, with keyboard navigation
 * on, gives focus back to the scene.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { VideoPlayer } from "../../media";
import { useEditor } from "../editor_context";

/** Plays the video where its poster lies. */
export const PageVideoPlayer = observer(function PageVideoPlayer() {
  const { canvas, pages, host, isOnline, flags } = useEditor();
  const region = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Focus moves to the play region once mounted, so that keys reach the player and not the
    // canvas beneath.
    if (flags.isOn("canvas-keyboard-navigation")) region.current?.focus();
  }, [flags]);

  const { videoId, videoSrc, videoS3Id, isTranscoding, captions, ...place } = canvas.video.playbackVideo!;
  // The video's place counts from the page's corner; a page that fills its area has no inset, so
  // zero is added.
  const { inset = { x: 0, y: 0 } } = canvas.pageDimensions!;
  return (
    <VideoPlayer
      key={videoId}
      src={videoSrc ?? ""}
      autoPlay
      places={canvas.video.places}
      exitPlayback={canvas.video.exit}
      width={place.width}
      height={place.height}
      angle={place.angle}
      captions={captions}
      isTranscoding={isTranscoding}
      playPauseRegionRef={region}
      logData={{
        itemId: host.editedItem?.item_id,
        itemPageId: pages.currentPageId!,
        assetS3Id: videoS3Id,
        origin: "Error on video element in canvas",
        isOnline,
      }}
      style={{
        position: "absolute",
        left: place.x + inset.x,
        top: place.y + inset.y,
        transform: `rotate(${place.angle}deg)`,
        zIndex: 100,
      }}
    />
  );
});
