/*
 * Renders the step in which a new post gets its files. Dropping, choosing from the computer and
 * picking in Google Drive all end in one AddFiles object, which passes what it accepts on to the
 * steps or their photos. Those are observable, so the view redraws as photos arrive, move or go.
 * With photos chosen it lists them and the room that is left; with none it says which kinds of
 * file can be added.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { TextButton } from "../../../console/elements/text_button";
import { trackingService } from "../../../console/tracking/tracking_service";
import {
  AUDIO_MIME_TYPES,
  IMAGE_MIME_TYPES,
  PDF_MIME_TYPES,
  VIDEO_MIME_TYPES,
} from "../../../core/assets/file_types";
import { useUnmount } from "../../../core/utils/use_unmount";
import { CircularProgress } from "../../../design/core/circular_progress";
import { IconButton } from "../../../design/core/icon_button";
import { Close } from "../../../design/icons/close";
import { Left } from "../../../design/icons/left";
import { Right } from "../../../design/icons/right";
import { Upload } from "../../../design/icons/upload";
import { chooseBrowserFiles, DropRegion, GoogleDrivePicker } from "../../../media";
import type { CreateSteps } from "../create_steps";
import { Waiting } from "../waiting";
import styles from "./add_file_view.module.css";
import { AddFiles } from "./add_files";
import type { ChosenPhotos } from "./chosen_photos";

/**
 * Only the browser's file chooser gets this list. The drop region doesn't, so files of other kinds
 * can still arrive there, and AddFiles has to sort them out.
 */
const ACCEPTED = [...IMAGE_MIME_TYPES, ...VIDEO_MIME_TYPES, ...AUDIO_MIME_TYPES, ...PDF_MIME_TYPES];

/** Takes the files of a new post: dropped, chosen from the device or picked in Google Drive. */
export default observer(function AddFileView({ steps }: { steps: CreateSteps }) {
  // The initializer runs once, so a single AddFiles lives as long as the view. A new one in each
  // render would lose the queue of drops and the loading flag.
  const [files] = useState(() => new AddFiles(steps));
  // Photos that are still being resized when the view goes away are then no longer added.
  useUnmount(files.stop);
  const { photos } = steps;
  const hasPhotos = photos.images.length > 0;
  // Photos from the computer set only the loading flag of the photos, which leaves the list on
  // screen with a spinner in it. The hooks have to stay above this return, because React needs
  // them to run in every render.
  if (files.isLoading) return <Waiting>Processing...</Waiting>;
  // The event is sent before the chooser opens, so it counts clicks and not files.
  const choose = async () => {
    trackingService.trackGenericEvent("creative_tools_picker", "creative_tools_upload_computer");
    await files.takeFiles(await chooseBrowserFiles(ACCEPTED, true));
  };
  // The drop region stays even when no room is left, and a drop then gets the message about too
  // many photos. Only the two sources in the footer disappear.
  return (
    <div className={styles.view}>
      <DropRegion onFiles={(dropped) => void files.takeFiles(dropped)} className={styles.region}>
        {hasPhotos && <Photos photos={photos} />}
        {photos.isLoading && <CircularProgress aria-label="Processing..." />}
        {!hasPhotos && <Upload size={64} />}
        <strong className={styles.drop}>Drop File</strong>
        {hasPhotos ? <p>{files.getAlbumDropMessage()}</p> : <Kinds files={files} />}
      </DropRegion>
      {files.room > 0 && (
        <footer className={styles.sources}>
          <TextButton fullWidth startIcon={<Upload />} onClick={() => void choose()}>
            Select from Computer
          </TextButton>
          <GoogleDrivePicker
            isProcessingFn={() => files.setLoading(true)}
            setupUploadedFilesFn={({ files: picked }) => void files.takeFromDrive(picked)}
            invalidSetOfFileUploadsFn={files.invalidSetOfFileUploads}
          />
        </footer>
      )}
    </div>
  );
});

/**
 * It needs no observer, since the texts and limits it reads don't change once AddFiles is made. A
 * limit of 100,000,000 bytes reads as 100MB.
 */
function Kinds({ files }: { files: AddFiles }) {
  return (
    <div className={styles.kinds}>
      <p>Add up to {files.imageFileTypeString}</p>
      <p>Or 1 PDF</p>
      <p>Or {files.videoFileTypeString}</p>
      <p>Or {files.audioFileTypeString}</p>
      <p>
        Max file size is {files.maxBytes / 1_000_000}MB.{" "}
        <a href={HELP_CENTER_URLS.helpCenter} target="_blank" rel="noopener noreferrer">
          Learn how to make files smaller.
        </a>
      </p>
    </div>
  );
}

/**
 * It observes the array itself, because the photos prop stays the same object whatever happens to
 * its content. The number shown starts at 1, while moving and removing go by the index from 0. Of
 * three photos, index 0 has no button to move back and index 2 none to move on, so a move can't
 * leave the list.
 */
const Photos = observer(function Photos({ photos }: { photos: ChosenPhotos }) {
  const { images } = photos;
  return (
    <ol className={styles.photos}>
      {images.map(({ assetUrl }, index) => (
        <li key={assetUrl}>
          <img src={assetUrl} alt="" />
          <span className={styles.number}>{index + 1}</span>
          <IconButton
            className={styles.remove}
            aria-label="Remove image."
            onClick={() => photos.removeImage(index)}
          >
            <Close />
          </IconButton>
          {index > 0 && (
            <IconButton
              className={styles.before}
              aria-label="Move image to previous position in the album."
              onClick={() => photos.moveImage(index, -1)}
            >
              <Left />
            </IconButton>
          )}
          {index < images.length - 1 && (
            <IconButton
              className={styles.after}
              aria-label="Move image to next position in the album."
              onClick={() => photos.moveImage(index, 1)}
            >
              <Right />
            </IconButton>
          )}
        </li>
      ))}
    </ol>
  );
});
