import type { RecordList } from "./account";
import type { ClassBlog } from "./classes";

export interface StaffBlog extends Pick<
  ClassBlog,
  "id" | "url" | "name" | "description" | "header_image_url"
> {
  num_visits: number;
  num_posts: number;
  /** In seconds. */
  create_date_timestamp: number;
}

/** GET /api/admin/blogs_dashboard */
export interface StaffBlogPage {
  blogs: StaffBlog[];
  /** Of all blogs, whatever was searched for. */
  blog_count: number;
}

/** GET /api/admin/tool/lookup_blog_followers */
export interface BlogFollowers {
  blogs: RecordList<Pick<ClassBlog, "id" | "name" | "url">>;
}
