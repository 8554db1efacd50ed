/*
 * Answers the staff's two questions about blogs: a searchable, sortable table of them, and the
 * blogs of those who follow one.
 */
import type { BlogFollowers, StaffBlogPage } from "../../../src/core/records/staff_blogs";
import { SEES } from "../../access/posts";
import { presentBlog, type BlogRow } from "../../classes/blogs/class_blog";
import { list } from "../../http/record_list";
import { pageOf, searchPattern } from "../../schools/tables/table_page";
import type { StaffRequest } from "../rights";

interface DatedBlogRow extends BlogRow {
  create_date: number;
}

export function blogTable(request: StaffRequest): StaffBlogPage {
  const { service, db } = request;
  // Equal names are ordered by id, so that the rows don't change places between two pages.
  const rows = db.all<DatedBlogRow>(
    `SELECT * FROM blog WHERE folded(name) LIKE @pattern ESCAPE '\\' ORDER BY folded(name), blog_id`,
    { pattern: searchPattern(request) },
  );
  // The page is cut before the posts are counted, so the count below runs just for the blogs
  // shown.
  const page = pageOf(request, rows, {
    num_visits: ({ num_visits }) => num_visits,
    create_date_timestamp: ({ create_date }) => create_date,
  });
  // A row holds every column of its blog; spreading it in place of what presentBlog returns would
  // send them all.
  return {
    blogs: page.map((row) => ({
      ...presentBlog(service, row),
      num_visits: row.num_visits,
      num_posts: db.count(`SELECT count(*) FROM item WHERE class_id = @class_id AND ${SEES.public}`, {
        class_id: row.class_id,
      }),
      create_date_timestamp: row.create_date,
    })),
    blog_count: db.count("SELECT count(*) FROM blog"),
  };
}

/** The blogs of the classes that read this one. Those without a blog of their own have none to show. */
export function blogFollowers({ service, db, parameters }: StaffRequest): BlogFollowers {
  // In connected_blog, class_id is the reading class and blog_id the blog it reads. Joining by
  // class_id thus finds the reader's own blog.
  const rows = db.all<BlogRow>(
    `SELECT blog.* FROM connected_blog JOIN blog USING (class_id)
     WHERE connected_blog.blog_id = @blogId ORDER BY folded(name)`,
    { blogId: parameters.text("blog_id") },
  );
  return { blogs: list(rows.map((row) => presentBlog(service, row))) };
}
