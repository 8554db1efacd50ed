/*
 * Gets a class for a post that lacks one, by sign-up or from a list, and then releases the uploads
 * that were held back.
 */
import { openClassSelectorList } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { PostInMaking } from "./post_in_making";
import { signUp } from "./sign_up";

/** What waited for it goes up then. False when the post can't be finished without. */
export async function chooseMissingClass(post: PostInMaking): Promise<boolean> {
  if (!post.lacksClass) return true;
  if (post.attributes.isTryItMode) {
    if (!(await signUp(post))) return false;
  } else {
    const classId = await openClassSelectorList().result;
    if (!classId) return false;
    post.classId = classId;
  }
  // The uploader learns the class before it stops deferring.
  assetUploader.classId = post.classId;
  assetUploader.deferAssetUploads = false;
  // Parents get false even with a class chosen, and loadClass isn't called for them.
  return accountStore.currentRole !== "parent" && (await post.loadClass());
}
