import { runInAction } from "mobx";
import type { OpenDialog } from "../../console/dialogs/dialog_list";
import { services } from "../../console/services";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostMaker } from "./post_maker";

/** Whether the post may be finished. Only a screenshot from the browser's extension can still lack its class. */
export async function validateItem(maker: PostMaker): Promise<boolean> {
  return !maker.isFromExtension || Boolean(maker.classId) || chooseClass(maker);
}

async function chooseClass(maker: PostMaker): Promise<boolean> {
  const classId = await services.modalService.openClassSelectorList().result.catch(() => undefined);
  if (!classId) return false;
  runInAction(() => (maker.classId = classId));
  assetUploader.classId = classId;
  assetUploader.deferAssetUploads = false;
  return services.accountService.currentRole !== "parent" && (await maker.loadClass());
}

declare module "../../console/dialogs/modal_service" {
  interface ModalService {
    /** Closes with the id of one of the account's classes. */
    openClassSelectorList(): OpenDialog<string>;
  }
}
