import { classDataManager } from "../../console/data/class_data_manager";
import type { ItemRecord } from "../../core/records/item";

/** Whether a post is on its class's blog, or will be once it is approved. While the blog is off, none is. */
export function isPublished({
  class_id = "",
  published_to_blog,
  is_class_blog_off,
}: Pick<ItemRecord, "class_id" | "published_to_blog" | "is_class_blog_off">): boolean {
  // The blog may have been switched since the post came.
  const { blog_enabled = !is_class_blog_off } = classDataManager.get(class_id);
  return Boolean(published_to_blog) && blog_enabled;
}
