/*
 * Gets a photo from the phone app's camera and shows it with a button to retake it. The component
 * and `takePhoto` meet only in the shared `photo`: the function fills it after the app has
 * answered and the file is read, and the observer then replaces the spinner with the picture.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { readFileAsDataUrl, type AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { isNativeError, NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { tell } from "../../design/dialogs/ask";
import { Refresh } from "../../design/icons/refresh";
import { t } from "../../strings";
import styles from "./image_capture.module.css";
import type { Photo } from "./photo";

interface ImageCaptureMobileProps {
  photo: Photo;
  isModal?: boolean;
  /** There is no photo: it failed, or somebody closed the camera. */
  onErrorFn?: () => void;
}

/** Takes a picture of a person or a class with the phone app's camera, which opens by itself. */
export const ImageCaptureMobile = observer(function ImageCaptureMobile(props: ImageCaptureMobileProps) {
  const { photo, isModal } = props;
  // The outer function runs once and its result, the inner one, is what the state holds. That
  // keeps `take` the same on each render, so the effect below opens the camera once per mount and
  // not after every change. It goes on using the first render's props.
  const [take] = useState(() => () => void takePhoto(props));
  useEffect(() => {
    // The delay lets an immediate unmount cancel the request before the camera opens.
    const timer = setTimeout(take);
    return () => clearTimeout(timer);
  }, [take]);
  return (
    <div className={joinClasses(styles.capture, isModal && styles.inModal)}>
      {photo.url ? (
        <>
          <div className={styles.picture}>
            <img src={photo.url} alt="" />
          </div>
          <Button startIcon={<Refresh />} onClick={take}>
            {t("fileUpload:photoCameraUpload.retakePhotoButton.title")}
          </Button>
        </>
      ) : (
        <CircularProgress />
      )}
    </div>
  );
});

async function takePhoto({ photo, onErrorFn }: ImageCaptureMobileProps): Promise<void> {
  try {
    const message = { namespace: NativeNamespace.Camera, action: "takePhoto" };
    const asset = await NativeBridge.sendMessage<AssetData>(message);
    const { file } = await getHubkitAssetFileData(asset, AssetType.Image, true);
    // The photo is replaced only after the last step has succeeded, so a failed retake leaves the
    // old one untouched.
    photo.take(await readFileAsDataUrl(file!));
  } catch (error) {
    // An error that isn't the app's own gets the generic title and no further text.
    const { title, message } = isNativeError(error)
      ? getNativeErrorAlertStrings(error)
      : { title: t("common:genericErrorTitle") };
    // The app's errors may come without a title, and then no dialog opens; `onErrorFn` below
    // doesn't depend on that.
    if (title) void tell({ title, message });
    // Who only closed the camera again keeps the photo from before.
    if (!photo.url) onErrorFn?.();
  }
}
