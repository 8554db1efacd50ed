/*
 * Shows one of three views, picked by `photo.source`: two buttons while it is undefined, then the
 * file upload or the camera. The buttons only write that observable field, which makes the
 * observer draw again. Clearing the photo empties the field and so leads back to the buttons.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { Button } from "../../design/core/button";
import { FileUpload, ImageCapture, ImageCaptureMobile, type Photo } from "../../media";
import styles from "./pictures.module.css";

interface PhotoChoiceProps {
  photo: Photo;
  /** There will be no photo, and the person has been told why. */
  onFailure: () => void;
}

/** First asks where the photo comes from. */
export const PhotoChoice = observer(function PhotoChoice({ photo, onFailure }: PhotoChoiceProps) {
  // The clean-up of the effect: the camera stops and the data goes when this unmounts or gets
  // another photo.
  useEffect(() => () => photo.clear(), [photo]);
  const fail = () => {
    // Cleared first, so the caller hears of the failure with the photo already empty.
    photo.clear();
    onFailure();
  };
  if (photo.source === "file") return <FileUpload photo={photo} errorFn={fail} />;
  if (photo.source === "camera") {
    return isMobileWebviewApp() ? (
      <ImageCaptureMobile isModal photo={photo} onErrorFn={fail} />
    ) : (
      <ImageCapture isModal photo={photo} />
    );
  }
  const open = (source: "camera" | "file") => (photo.source = source);
  return (
    <div className={styles.sources}>
      <Button variant="outlined" color="primary" size="large" onClick={() => open("camera")}>
        Use Camera
      </Button>
      <Button variant="outlined" color="primary" size="large" onClick={() => open("file")}>
        Upload Image
      </Button>
    </div>
  );
});
