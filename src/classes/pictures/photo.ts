import { computed, observable, runInAction } from "mobx";
import type { FileVars, ImageVars } from "../../media";

/** A photo on its way to become somebody's picture: taken now, or chosen from the device. */
export class Photo {
  @observable accessor source: "camera" | "file" | undefined = undefined;
  readonly imageVars = observable<ImageVars>({}, {}, { deep: false });
  readonly fileVars = observable<FileVars>({ fileTypes: [".jpg", ".png"] }, {}, { deep: false });

  /** In Base64, as the service takes it. */
  @computed get data(): string | undefined {
    const url = this.fileVars.uploadData || this.imageVars.imageData;
    return url?.slice(url.indexOf(",") + 1);
  }

  /** Also turns the camera off. */
  clear(): void {
    for (const track of this.imageVars.localMediaStream?.getTracks() ?? []) track.stop();
    runInAction(() => {
      this.source = undefined;
      this.fileVars.uploadData = null;
      Object.assign(this.imageVars, { localMediaStream: null, imageData: null, photoTaken: false });
    });
  }
}
