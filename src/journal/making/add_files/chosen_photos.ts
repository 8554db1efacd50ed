import { observable, runInAction } from "mobx";
import type { AssetData } from "../../../core/assets/asset_data";

/** The photos for a new post, in the order of its pages. */
export class ChosenPhotos {
  readonly images = observable.array<AssetData>([], { deep: false });
  /** More of them are on their way, and would be lost if one went on. */
  @observable accessor isLoading = false;
  /** How those from Google Drive came, for the post. */
  readonly fileUploadTagsSet = new Set<string>();

  setLoading(isLoading: boolean): void {
    this.isLoading = isLoading;
  }

  add(photos: readonly AssetData[], tags: Iterable<string> = []): void {
    for (const tag of tags) this.fileUploadTagsSet.add(tag);
    this.images.push(...photos);
  }

  removeImage(index: number): void {
    this.images.splice(index, 1);
    if (!this.images.length) this.fileUploadTagsSet.clear();
  }

  moveImage(index: number, steps: -1 | 1): void {
    runInAction(() => {
      const [photo] = this.images.splice(index, 1);
      if (photo) this.images.splice(index + steps, 0, photo);
    });
  }

  clear(): void {
    this.images.clear();
    this.fileUploadTagsSet.clear();
  }
}
