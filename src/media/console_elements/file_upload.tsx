/*
 * Fills a `Photo` with a picture that is chosen, dropped or fetched through the phone app. The
 * component only draws the state; `PictureChoice` does the work and writes the resulting URL into
 * the shared `photo`, which the observer then shows. Each way in ends in the same guarded step,
 * which keeps the busy state and reports reading errors. Opening it empties the photo, so a
 * picture from before doesn't survive a new mount.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { flagStore } from "../../core/flags/flag_store";
import { TextButton } from "../../console/elements/text_button";
import { readFileAsDataUrl, type AssetData } from "../../core/assets/asset_data";
import { AssetType, getAssetTypeFromMimeType, IMAGE_MIME_TYPES } from "../../core/assets/file_types";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { isNativeError, NativeBridge } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { loggingService } from "../../core/logging/logging_service";
import { CircularProgress } from "../../design/core/circular_progress";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { Upload } from "../../design/icons/upload";
import { t } from "../../strings";
import { chooseBrowserFiles, createChooserMessage } from "../files/choose_files";
import { alertPictureFailed } from "../files/file_failure_alert";
import { DropRegion } from "../files/drop_region";
import styles from "./file_upload.module.css";
import type { Photo } from "./photo";
import { readSmallPhoto } from "./small_photo";

interface FileUploadProps {
  photo: Photo;
  /** Shown to say what can be chosen. */
  fileTypes?: readonly string[];
  /** There is no picture, and somebody knows why. */
  errorFn?: () => void;
}

const PHOTO_TYPES = ["image/png", "image/jpeg"];

/** Lets one choose a picture of a person, a class or a collection. */
export const FileUpload = observer(function FileUpload(props: FileUploadProps) {
  const { photo, fileTypes = [".jpg", ".png"] } = props;
  // Created once with the props of the first render: a later `photo` or `errorFn` isn't picked up
  // by this choice.
  const [choice] = useState(() => new PictureChoice(props));
  useEffect(() => choice.open(), [choice]);
  if (choice.processing.isBusy) {
    return (
      <output className={styles.notice}>
        <CircularProgress aria-hidden />
        {t("common:processingEllipses")}
      </output>
    );
  }
  if (photo.url) return <img src={photo.url} alt="" className={styles.picture} />;
  if (isMobileWebviewApp()) {
    return (
      <TextButton onClick={() => void choice.chooseOnPhone()}>
        {t("fileUpload:photoLibrary.title")}
      </TextButton>
    );
  }
  // When several files are dropped, the last one counts: of three, the third is taken.
  return (
    <DropRegion onFiles={(files) => void choice.take(files.at(-1))}>
      <Upload size={48} />
      <strong>Drop File Here</strong>
      {fileTypes.join(", ")}
      <TextButton size="large" onClick={() => void choice.choose()}>
        Select from Computer
      </TextButton>
    </DropRegion>
  );
});

class PictureChoice {
  readonly processing = new OneAtATime();

  constructor(private readonly props: FileUploadProps) {}

  /** Inside the phone app its chooser opens by itself. */
  open(): () => void {
    // Clearing happens at once, but the chooser waits for a timer, so an unmount that follows
    // directly cancels it before anything opens.
    this.props.photo.take(undefined);
    const timer = setTimeout(() => isMobileWebviewApp() && void this.chooseOnPhone());
    return () => clearTimeout(timer);
  }

  /**
   * An empty selection leaves `file` undefined, which `take` ignores, so no error is reported.
   */
  async choose(): Promise<void> {
    const [file] = await chooseBrowserFiles(PHOTO_TYPES, false);
    await this.take(file);
  }

  async take(file?: File): Promise<void> {
    if (!file) return;
    // Dropped files arrive here without passing through the chooser, so its list of types is
    // checked again. A GIF, for example, is refused before any reading begins.
    if (!PHOTO_TYPES.includes(file.type)) {
      this.#fail("", "Sorry, this file type is not supported.");
      return;
    }
    // The size limit is read from the flag for each picture, so a changed value applies from the
    // next one.
    await this.#process(() =>
      readSmallPhoto(file, imageResizeMaxDimension(flagStore.value("image-resize-max-dimension"))),
    );
  }

  async chooseOnPhone(): Promise<void> {
    const message = createChooserMessage(IMAGE_MIME_TYPES, false, "library");
    // Asked beforehand, so an app that can't handle the message leads to an error dialog and not
    // to a request.
    if (!NativeBridge.canSendMessage(message)) {
      this.#fail(t("common:genericErrorTitle"));
      return;
    }
    try {
      const { assets = [] } = await NativeBridge.sendMessage<{ assets?: AssetData[] }>(message);
      const [asset] = assets;
      // The count is tested first, so with an empty list the missing asset's type is never
      // touched. Two assets are refused as well, even if both are images.
      if (assets.length !== 1 || getAssetTypeFromMimeType(asset!.mimeType) !== AssetType.Image) {
        this.#fail(t("common:genericErrorTitle"));
        return;
      }
      // `#process` catches its own errors, so a failed read is reported there and doesn't reach
      // the `catch` below, which deals with the request to the app.
      await this.#process(async () => {
        const { file } = await getHubkitAssetFileData(asset!, AssetType.Image, true);
        return readFileAsDataUrl(file!);
      });
    } catch (error) {
      // `errorFn` and the dialog depend on a title; an error that yields none ends quietly.
      const { title, message: words } = isNativeError(error) ? getNativeErrorAlertStrings(error) : {};
      if (title) this.#fail(title, words);
    }
  }

  /**
   * Runs the read under `processing`, whose busy state puts the spinner in place of the chooser.
   * If the run gives no URL the photo stays as it is; if it throws, the error is logged, the owner
   * is told and an alert appears.
   */
  async #process(read: () => Promise<string>): Promise<void> {
    try {
      const url = await this.processing.run(read);
      if (url) this.props.photo.take(url);
    } catch (error) {
      loggingService.error("A picture could not be read", { error });
      this.props.errorFn?.();
      void alertPictureFailed();
    }
  }

  /**
   * For refusals before a picture is read. The owner hears of it at once, without waiting for the
   * dialog to be closed.
   */
  #fail(title: string, message?: string): void {
    this.props.errorFn?.();
    void tell({ title, message });
  }
}
