import { observable, runInAction } from "mobx";

/** A photo on its way to become somebody's picture: taken now, or chosen from the device. */
export class Photo {
  @observable accessor source: "camera" | "file" | undefined = undefined;
  /** Its data URL, once there is one. */
  @observable accessor url: string | undefined = undefined;

  /** In Base64, as the service takes it. */
  get data(): string | undefined {
    return this.url?.slice(this.url.indexOf(",") + 1);
  }

  take(url: string | undefined): void {
    this.url = url;
  }

  clear(): void {
    runInAction(() => (this.source = this.url = undefined));
  }
}
