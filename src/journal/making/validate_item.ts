import { runInAction } from "mobx";
import { openClassSelectorList } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostInMaking } from "./post_in_making";

/** Whether the post may be finished. Only a screenshot from the browser's extension can still lack its class. */
export async function validateItem(maker: PostInMaking): Promise<boolean> {
  return !maker.isFromExtension || Boolean(maker.classId) || chooseClass(maker);
}

async function chooseClass(maker: PostInMaking): Promise<boolean> {
  const classId = await openClassSelectorList().result;
  if (!classId) return false;
  runInAction(() => (maker.classId = classId));
  assetUploader.classId = classId;
  assetUploader.deferAssetUploads = false;
  return accountStore.currentRole !== "parent" && (await maker.loadClass());
}
