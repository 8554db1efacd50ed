/*
 * Collects files from the device or from Google Drive, checks them, and hands them on by kind.
 * Both ways run through the same `choosing` and meet in `#take`, which drops unsupported types,
 * validates the rest together, and calls one method of the user, chosen by the first file that is
 * left. Two observable flags tell the screen when Google's window is up and when the phone app is
 * busy. Failures are told in alerts here, and the user object hears only of files that came
 * through.
 */
import { observable } from "mobx";
import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { flagStore } from "../../core/flags/flag_store";
import type { AssetData } from "../../core/assets/asset_data";
import {
  ANDROID_AUDIO_MIME_TYPES,
  AssetType,
  AUDIO_MIME_TYPES,
  getAssetTypeFromMimeType,
  GOOGLE_DRIVE_FILE_MIME_TYPES,
  IMAGE_MIME_TYPES,
  PDF_MIME_TYPES,
  VIDEO_MIME_TYPES,
} from "../../core/assets/file_types";
import { isAndroidWebviewApp, isMobileWebviewApp } from "../../core/environment/environment";
import { isNativeError } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, tell } from "../../design/dialogs/ask";
import { convertDriveFiles, getDriveUploadTags } from "../drive/drive_picked_file";
import { showGoogleErrorAlert } from "../drive/google_error_alert";
import { openGoogleDrivePicker } from "../drive/open_google_drive_picker";
import { showMediaStartErrorAlert } from "../recording/media_start_error_alert";
import { chooseFiles, type ChooserType } from "./choose_files";
import { alertFileFailed, alertPictureFailed } from "./file_failure_alert";
import { resizePickedImageAsset } from "./resize_picked_image_asset";
import { FileUploadError, isImageFile, validateSelectedAssets } from "./validate_selected_assets";

/** Who gets what was chosen. The tags tell how files from Google Drive came. */
export interface FileSheetUser {
  /**
   * Never gets an empty list. Tags are there only for files from Drive.
   */
  onSelectImages(images: AssetData[], tags?: Set<string>): void;
  onSelectVideo(video: AssetData): void;
  onSelectAudio(audio: AssetData): void;
  onSelectPDF(pdf: AssetData, tags?: Set<string>): void;
}

/**
 * Worked out once, when the module loads. On Android the library also offers audio and PDFs;
 * elsewhere this adds nothing.
 */
const ANDROID_TYPES = isAndroidWebviewApp() ? [...ANDROID_AUDIO_MIME_TYPES, ...PDF_MIME_TYPES] : [];
const TYPES: Record<ChooserType, readonly string[]> = {
  library: [...IMAGE_MIME_TYPES, ...VIDEO_MIME_TYPES, ...ANDROID_TYPES],
  browse: [
    ...IMAGE_MIME_TYPES,
    ...VIDEO_MIME_TYPES,
    ...PDF_MIME_TYPES,
    ...GOOGLE_DRIVE_FILE_MIME_TYPES,
    ...(isAndroidWebviewApp() ? ANDROID_AUDIO_MIME_TYPES : AUDIO_MIME_TYPES),
  ],
};

/**
 * These two hold as long as no flag says otherwise.
 */
const USUAL_MAX_PHOTOS = 10;
const USUAL_MAX_BYTES = 100_000_000;

/** The files for a new post: chooses them, takes what fits together, and hands it to its user by kind. */
export class FileSheet {
  /** One source at a time, until it has ended. */
  readonly choosing = new OneAtATime();
  /** Google's picker would lie below the sheet. */
  @observable accessor isDrivePickerShown = false;
  /** The phone app prepares what was chosen. */
  @observable accessor isProcessing = false;

  constructor(public user: FileSheetUser) {}

  get maxPhotos(): number {
    return flagStore.number("max-pages-file-picker", USUAL_MAX_PHOTOS);
  }

  get maxBytes(): number {
    return flagStore.number("max-video-size-creative-tools", USUAL_MAX_BYTES);
  }

  async choose(type: ChooserType): Promise<void> {
    const follow = (isProcessing: boolean) => (this.isProcessing = isProcessing);
    try {
      // `#take` belongs inside the run: the source counts as ended only after the photos are
      // prepared and delivered, so another can't come in between.
      await this.choosing.run(async () => this.#take(await chooseFiles(TYPES[type], true, type, follow)));
    } catch (error) {
      // Errors of the phone app get their own alert; others are logged and told as a file that
      // failed.
      if (isNativeError(error)) await showMediaStartErrorAlert(error, {});
      else await reportFailure(error);
    }
  }

  async chooseFromDrive(): Promise<void> {
    const show = (isShown: boolean) => (this.isDrivePickerShown = isShown);
    await this.choosing.run(async () => {
      try {
        // The picker waits for the promises of both `#report` calls, so it goes on only when the
        // alert is closed. `maxFileBytes` holds for images here too, unlike in `#take`.
        const picked = await openGoogleDrivePicker({
          allowedMediaTypes: ["image", "video", "audio", "pdf"],
          maxFileBytes: this.maxBytes,
          loadSuccessFn: () => show(true),
          isProcessingFileFn: () => show(false),
          invalidSetOfFileUploadsFn: () => this.#report(FileUploadError.INVALID_SET_OF_FILES),
          maxFileSizeExceededFn: () => this.#report(FileUploadError.FILE_TOO_LARGE),
        });
        // A window closed without a choice becomes an empty list. Files without content drop out
        // here, so the tags name only types that came through.
        const files = convertDriveFiles(picked ?? []);
        // Has its own catch, because a failure at this point isn't Google's: the outer one would
        // tell it as a problem with Drive.
        await this.#take(files, getDriveUploadTags(files)).catch(reportFailure);
      } catch (error) {
        await showGoogleErrorAlert(error);
      } finally {
        // Also covers a closed window and errors, after which `isProcessingFileFn` is never
        // called.
        show(false);
      }
    });
  }

  /** `accept` only recommends: somebody may have chosen anything. */
  async #take(chosen: AssetData[], tags?: Set<string>): Promise<void> {
    // Unsupported files don't spoil the rest: of five with one unknown type, four go on, and the
    // alert isn't waited for.
    const usable = chosen.filter(({ mimeType }) => getAssetTypeFromMimeType(mimeType) !== AssetType.File);
    if (usable.length < chosen.length)
      void tell({ title: "Sorry, this file type is not supported.", isOverWork: true });
    // Images are exempt from the size limit here.
    const { errors, assets } = validateSelectedAssets(
      usable,
      this.maxPhotos,
      (asset) => !isImageFile(asset) && asset.fileSize > this.maxBytes,
    );
    // There may be errors and usable assets at once, so telling the errors doesn't end the
    // delivery.
    for (const error of errors) void this.#report(error);
    const [first] = assets;
    if (!first) return;
    // Read before the photos are prepared: if `user` is replaced meanwhile, they still go to the
    // one from before.
    const { user } = this;
    // Images alone are passed on as a list; of other kinds only the first file counts. The entry
    // for `File` just completes the lookup, as the filter above has removed those.
    const deliver = {
      [AssetType.Image]: async () => {
        const photos = await preparePhotos(assets);
        // When no photo could be read, the alert from `preparePhotos` is all that happens.
        if (photos.length) user.onSelectImages(photos, tags);
      },
      [AssetType.Video]: () => user.onSelectVideo(first),
      [AssetType.Audio]: () => user.onSelectAudio(first),
      [AssetType.PDF]: () => user.onSelectPDF(first, tags),
      [AssetType.File]: () => {},
    };
    // Awaited so that a failure while preparing photos reaches the catch of the caller.
    await deliver[getAssetTypeFromMimeType(first.mimeType)]();
  }

  /**
   * The promise settles with the dialog. An error that is neither about size nor about the number
   * of images gets the words for a wrong combination.
   */
  #report(error: FileUploadError): Promise<unknown> {
    if (error === FileUploadError.FILE_TOO_LARGE) {
      const values = { maxFileMB: this.maxBytes / 1_000_000 };
      return tell({
        title: { i18nKey: "fileUpload:fileTooLarge.title" },
        message: { i18nKey: "fileUpload:fileTooLarge.message", values },
        isOverWork: true,
      });
    }
    return error === FileUploadError.TOO_MANY_IMAGES
      ? ask({
          message: {
            i18nKey: "fileUpload:tooManyImages.message",
            values: { maxUploadPhoto: this.maxPhotos },
          },
          isOverWork: true,
        })
      : ask({ message: { i18nKey: "fileUpload:invalidFileCombination.message" }, isOverWork: true });
  }
}

/** One after another: a cheap tablet can't hold ten large photos at once. The phone app has prepared its own. */
async function preparePhotos(photos: AssetData[]): Promise<AssetData[]> {
  if (isMobileWebviewApp()) return photos;
  const maxDimension = imageResizeMaxDimension(flagStore.value("image-resize-max-dimension"));
  const prepared: AssetData[] = [];
  // Remembered until the end so that several bad photos cause one alert, though each is logged. If
  // the second of three fails, the first and third are returned in their order.
  let hasFailed = false;
  for (const photo of photos) {
    try {
      prepared.push(await resizePickedImageAsset(photo, maxDimension));
    } catch (error) {
      hasFailed = true;
      loggingService.error("A chosen photo could not be read", { error, type: photo.mimeType });
    }
  }
  if (hasFailed) void alertPictureFailed();
  return prepared;
}

/**
 * Doesn't throw the error again: for the caller it is dealt with once the alert is closed.
 */
async function reportFailure(error: unknown): Promise<void> {
  loggingService.error("A chosen file could not be used", { error });
  await alertFileFailed();
}
