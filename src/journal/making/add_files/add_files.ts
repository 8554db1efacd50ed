/*
 * Sorts incoming files into a new post: images are resized and join the chosen photos, while a
 * lone video, sound or PDF goes to the steps object. Files from the device and from Google Drive
 * both become batches in one queue, where a batch measures the free room only when the one before
 * it is done. What doesn't fit the limits is answered with a message, and the rest of the batch
 * goes on where it can.
 */
import { observable } from "mobx";
import { imageResizeMaxDimension } from "../../../core/assets/resize_image";
import { flagStore } from "../../../core/flags/flag_store";
import { convertFileToAssetData, type AssetData } from "../../../core/assets/asset_data";
import {
  AssetType,
  getAssetTypeFromMimeType,
  getMimeTypeFromFileExtension,
  getSupportedAudioFileTypeNames,
  getSupportedImageFileTypeNames,
  getSupportedVideoFileTypeNames,
} from "../../../core/assets/file_types";
import { deviceInfo } from "../../../core/environment/device_info";
import { loggingService } from "../../../core/logging/logging_service";
import { tell } from "../../../design/dialogs/ask";
import {
  alertPictureFailed,
  convertDriveFiles,
  getDriveUploadTags,
  resizePickedImageAsset,
  type DrivePickedFile,
} from "../../../media";
import { t } from "../../../strings";
import type { CreateSteps } from "../create_steps";
import { alertDriveFailure } from "./alert_drive_failure";

interface Batch {
  files: AssetData[];
  /** Only files from Google Drive have them. The window in which they are picked keeps to its own limit. */
  tags?: Set<string>;
}

/** What fits into one post: some photos, or a single file of another kind. */
export class AddFiles {
  /** A film, a sound or files from Google Drive are on their way. */
  @observable accessor isLoading = false;
  /**
   * Both limits are read once, so they stay the same for as long as this object lives.
   */
  readonly maxPhotos = flagStore.number("max-pages-file-picker", 10);
  readonly maxBytes = flagStore.number("max-video-size-creative-tools", 100_000_000);

  /** One drop after another: each must find the room that the last one left. */
  #lastDrop: Promise<void> = Promise.resolve();
  /**
   * Once stop has turned this off, nothing turns it on again.
   */
  #isWanted = true;

  constructor(private readonly steps: CreateSteps) {}

  get #photos() {
    return this.steps.photos;
  }

  get room(): number {
    return this.maxPhotos - this.#photos.images.length;
  }

  /** Reports name what goes up, and what people call their files is nobody's business. */
  readonly takeFiles = (files: readonly File[]): Promise<void> =>
    this.#take({ files: files.map(withType).map((file) => convertFileToAssetData(file)) });

  /**
   * Files without content are left out and the others still go in. One alert, about the first of
   * them, speaks for all.
   */
  readonly takeFromDrive = async (picked: DrivePickedFile[]): Promise<void> => {
    const failed = picked.find(({ body }) => body === null);
    if (failed) alertDriveFailure(failed);
    try {
      const files = convertDriveFiles(picked.filter(({ body }) => body !== null));
      await this.#take({ files, tags: getDriveUploadTags(files) });
    } finally {
      // The picker's start has set the flag, so it has to be cleared even when converting or
      // adding fails. Otherwise the view would go on showing its waiting text.
      this.setLoading(false);
    }
  };

  /** Somebody went on to another way of making a post. */
  readonly stop = (): void => {
    this.#isWanted = false;
  };

  setLoading(isLoading: boolean): void {
    this.isLoading = isLoading;
    // Whoever holds only the photos can tell from this copy that more may come.
    this.#photos.setLoading(isLoading);
  }

  #take(batch: Batch): Promise<void> {
    // Sorting starts inside the callback, so it reads the room after the last batch was added.
    // With ten places, a batch of 8 followed by one of 5 finds room for 2.
    const drop = this.#lastDrop.then(() => this.#sort(batch));
    // The queue continues from a promise that can't reject, or one failed batch would hold up all
    // later ones. The caller still gets the failure through the promise returned.
    this.#lastDrop = drop.catch(() => {});
    return drop;
  }

  async #sort({ files, tags }: Batch): Promise<void> {
    // Read once up front, because the value shrinks as photos are added.
    const { room } = this;
    if (files.length > room) {
      void tell({ message: t("fileUpload:tooManyImages.message", { maxUploadPhoto: this.maxPhotos }) });
    }
    // A negative end would make slice count from the back, so the room is held at zero or above.
    const taken = files.slice(0, Math.max(0, room));
    // Tags mark a batch from Google Drive, even when the set is empty, and its files pass
    // unmeasured. A file of exactly maxBytes still fits.
    const small = taken.filter((file) => tags || file.fileSize <= this.maxBytes);
    for (const file of taken) if (!small.includes(file)) this.#refuseLargeFile(file);
    const photos = small.filter((file) => kindOf(file) === AssetType.Image);
    const [other, ...more] = small.filter((file) => !photos.includes(file));
    if (photos.length) await this.#addPhotos(photos, tags);
    if (!other) return;
    // A video, sound or PDF must be the only file taken. With a photo and a video, the photo is
    // added and the message about combinations follows. Counting the files taken means that a
    // video beside one refused for its size isn't alone either.
    const isAlone = taken.length === 1 && !more.length;
    if (!isAlone || !this.#takeAlone(other, tags)) this.invalidSetOfFileUploads();
  }

  /** False for what would take the place of photos that were chosen before. */
  #takeAlone(file: AssetData, tags?: Set<string>): boolean {
    if (this.#photos.images.length) return false;
    const kind = kindOf(file);
    if (kind === AssetType.Video) this.steps.addVideo(file);
    else if (kind === AssetType.Audio) this.steps.addAudio(file);
    else if (kind === AssetType.PDF) {
      // The type doesn't declare a url, so the cast reads it where a file has one and gives
      // undefined elsewhere.
      const { url } = file as AssetData & { url?: string };
      void this.steps.addPdf({ file: file.file!, name: nameOf(file), url }, tags);
    } else alertUnsupportedFile();
    // An unsupported kind counts as dealt with too, so its own message isn't followed by the one
    // about combinations.
    return true;
  }

  /** One after another: a cheap tablet can't hold ten large photos at once. */
  async #addPhotos(photos: readonly AssetData[], tags?: Set<string>): Promise<void> {
    this.#photos.setLoading(true);
    const maxDimension = imageResizeMaxDimension(flagStore.value("image-resize-max-dimension"));
    for (const photo of photos) {
      try {
        const resized = await resizePickedImageAsset(photo, maxDimension);
        // Asked after the wait, since stop may have come during the resizing. This photo and those
        // after it are dropped, while the ones already added stay.
        if (!this.#isWanted) break;
        this.#photos.add([resized], tags);
      } catch (error) {
        // A photo that fails costs only itself, and the loop goes on with the next.
        loggingService.error("A chosen photo could not be read", { error, type: photo.mimeType });
        void alertPictureFailed();
      }
    }
    // Failures are caught within the loop and a break ends up here too, so the flag doesn't stay
    // set.
    this.#photos.setLoading(false);
  }

  /**
   * Runs for each file over the limit, whatever its kind, so two large files bring two messages.
   */
  #refuseLargeFile({ fileSize, mimeType }: AssetData): void {
    loggingService.info("Video file size limit: blocked upload", {
      category: "creative_tools",
      file_size_bytes: fileSize,
      max_video_bytes: this.maxBytes,
      file_type: mimeType,
      origin: "Upload shortcut from the create screen",
    });
    void tell({
      title: t("fileUpload:fileTooLarge.title"),
      message: t("fileUpload:fileTooLarge.message", { maxFileMB: this.maxBytes / 1_000_000 }),
    });
  }

  /* Words */

  get imageFileTypeString(): string {
    return `${this.maxPhotos} images (${getSupportedImageFileTypeNames().join(", ")})`;
  }

  readonly videoFileTypeString = `1 video (${videoNames().join(", ")})`;
  readonly audioFileTypeString = `1 audio (${getSupportedAudioFileTypeNames().join(", ")})`;

  /**
   * An arrow function, so that it can be handed to the Google Drive picker without losing its
   * object.
   */
  readonly invalidSetOfFileUploads = (): void => {
    const kinds = [
      this.imageFileTypeString,
      "1 PDF",
      "1 Google Doc/Slides/Sheet",
      this.videoFileTypeString,
    ].join(", ");
    void tell({
      message: `${t("fileUpload:invalidFileCombination.message")} You can upload ${kinds}, or ${this.audioFileTypeString}.`,
    });
  };

  getAlbumDropMessage(): string {
    const { room, maxPhotos } = this;
    if (room === 1) return "You can add 1 more photo!";
    if (room > 1) return `You can add ${room} more photos!`;
    // Also the answer when the room is below zero; it names the limit, not the number of photos
    // chosen.
    return `You've added ${maxPhotos} photos! Remove some to add new ones or click the green check to continue.`;
  }
}

/** As people know it: the post shows it beside the document. */
const nameOf = ({ file, fileName }: AssetData) => (file instanceof File ? file.name : fileName);
const videoNames = () => getSupportedVideoFileTypeNames(deviceInfo.isSafari);
const kindOf = ({ mimeType }: AssetData) => getAssetTypeFromMimeType(mimeType);

/** Some systems don't tell the type of a file; its name does. */
function withType(file: File): File {
  if (file.type) return file;
  // "Clip.MP4" is looked up as "mp4", and a name without a dot is looked up whole. Split gives at
  // least one part, so the last one exists.
  const type = getMimeTypeFromFileExtension(file.name.split(".").at(-1)!.toLowerCase());
  // The type of a File can't be changed, so a new one takes over its content and name. An unknown
  // extension leaves the file as it was.
  return type ? new File([file], file.name, { type }) : file;
}

function alertUnsupportedFile(): void {
  const names = [
    ...getSupportedImageFileTypeNames(),
    "pdf",
    ...videoNames(),
    ...getSupportedAudioFileTypeNames(),
  ];
  // Taken off the list to stand after the "or" in the sentence.
  const last = names.pop();
  void tell({
    message: `This file type is not supported. Please select a ${names.join(", ")}, or ${last}.`,
  });
}
