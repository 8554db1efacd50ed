import { openClassSelectorList } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostInMaking } from "./post_in_making";

/** Only a screenshot from the browser's extension can still lack its class. False when it can't be finished without. */
export async function chooseMissingClass(post: PostInMaking): Promise<boolean> {
  if (!post.isFromExtension || post.classId) return true;
  const classId = await openClassSelectorList().result;
  if (!classId) return false;
  post.classId = classId;
  assetUploader.classId = classId;
  assetUploader.deferAssetUploads = false;
  return accountStore.currentRole !== "parent" && (await post.loadClass());
}
