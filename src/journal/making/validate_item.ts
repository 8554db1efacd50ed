import { runInAction } from "mobx";
import { openClassSelectorList } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostMaker } from "./post_maker";

/** Whether the post may be finished. Only a screenshot from the browser's extension can still lack its class. */
export async function validateItem(maker: PostMaker): Promise<boolean> {
  return !maker.isFromExtension || Boolean(maker.classId) || chooseClass(maker);
}

async function chooseClass(maker: PostMaker): Promise<boolean> {
  const classId = await openClassSelectorList().result;
  if (!classId) return false;
  runInAction(() => (maker.classId = classId));
  assetUploader.classId = classId;
  assetUploader.deferAssetUploads = false;
  return accountStore.currentRole !== "parent" && (await maker.loadClass());
}
