import { runInAction } from "mobx";
import { openClassSelectorList } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostInMaking } from "./post_in_making";

/** Whether the post may be finished. Only a screenshot from the browser's extension can still lack its class. */
export async function validateItem(post: PostInMaking): Promise<boolean> {
  return !post.isFromExtension || Boolean(post.classId) || chooseClass(post);
}

async function chooseClass(post: PostInMaking): Promise<boolean> {
  const classId = await openClassSelectorList().result;
  if (!classId) return false;
  runInAction(() => (post.classId = classId));
  assetUploader.classId = classId;
  assetUploader.deferAssetUploads = false;
  return accountStore.currentRole !== "parent" && (await post.loadClass());
}
