import { observer } from "mobx-react-lite";
import { useCallback, type ComponentProps } from "react";
import type { Camera } from "./camera";

interface CameraPreviewProps extends Omit<ComponentProps<"video">, "ref"> {
  camera: Camera;
  /** Gets the element while it is there. */
  onVideo: (video: HTMLVideoElement | null) => void;
}

/** Shows what a camera sees. */
export const CameraPreview = observer(function CameraPreview({
  camera,
  onVideo,
  ...props
}: CameraPreviewProps) {
  const { stream } = camera;
  const show = useCallback(
    (video: HTMLVideoElement | null) => {
      if (video) video.srcObject = stream ?? null;
      onVideo(video);
    },
    [stream, onVideo],
  );
  // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody speaks in it
  return <video {...props} ref={show} autoPlay muted playsInline />;
});
