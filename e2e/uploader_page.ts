import { openAccount } from "../src/core/account/open_account";
import { convertFileToAssetData } from "../src/core/assets/asset_data";
import { assetUploader } from "../src/core/assets/asset_uploader";

/** What tests and measurements of uploads call in the page, without the app around it. */
const page = {
  signIn: (authToken: string, personId: string) => openAccount({ authToken, personId }),

  /** Each is filled with a byte of its own, so that mixed-up files are noticed. */
  makeFiles: (sizes: number[]) =>
    sizes.map((size, index) => new File([new Uint8Array(size).fill(index + 1)], "", { type: "image/png" })),

  /** Answers the addresses by which the uploader knows the files. */
  start: (files: File[]) =>
    files.map((file) => {
      const asset = convertFileToAssetData(file);
      void assetUploader.upload(asset);
      return asset.assetUrl;
    }),

  uploader: assetUploader,
};

declare global {
  var uploads: typeof page;
}
globalThis.uploads = page;
