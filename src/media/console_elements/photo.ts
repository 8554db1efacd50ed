import { computed, observable, runInAction } from "mobx";
import type { FileVars } from "./file_upload";
import type { ImageVars } from "./image_capture_controller";

/** A photo on its way to become somebody's picture: taken now, or chosen from the device. */
export class Photo {
  @observable accessor source: "camera" | "file" | undefined = undefined;
  readonly imageVars = observable<ImageVars>({}, {}, { deep: false });
  readonly fileVars = observable<FileVars>({ fileTypes: [".jpg", ".png"] }, {}, { deep: false });

  @computed get url(): string | undefined {
    return this.fileVars.uploadData || this.imageVars.imageData || undefined;
  }

  /** In Base64, as the service takes it. */
  get data(): string | undefined {
    return this.url?.slice(this.url.indexOf(",") + 1);
  }

  clear(): void {
    runInAction(() => {
      this.source = undefined;
      this.fileVars.uploadData = null;
      Object.assign(this.imageVars, { imageData: null, photoTaken: false });
    });
  }
}
