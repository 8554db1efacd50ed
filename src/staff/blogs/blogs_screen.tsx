/*
 * Lists blogs for staff in a table that is sorted, searched and turned page by page through the
 * service. The controller holds the table and fetches rows for each query, and the columns say how
 * a blog is drawn. Pressing a name opens the info dialog with the row's own record.
 */
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import type { StaffBlog, StaffBlogPage } from "../../core/records/staff_blogs";
import { Link } from "../../design/core/link";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { pageParams, StaffTable } from "../frame/staff_table";
import { amount, dateOf } from "../frame/texts";
import { openBlogInfo } from "./dialogs";

class Blogs extends TableScreen {
  /**
   * Starts on the first page with the most visited blogs on top.
   */
  readonly table = new PagedTable<StaffBlog>(
    { page: 1, count: ADMIN_TABLE_PAGE_SIZE, sortField: "num_visits", sortDirection: "desc" },
    async (query) => {
      // With a search, the total equals the page size, so the table counts exactly one page.
      // Without one it is the service's `blog_count`.
      const { blogs, blog_count } = await get<StaffBlogPage>("/api/admin/blogs_dashboard", pageParams(query));
      // The service tells no total of what was searched for: that has one page.
      return { rows: blogs, total: query.searchTerm ? query.count : blog_count };
    },
  );
}

/**
 * `sortField` uses the names the query does: "num_visits" here is also the starting order.
 */
const COLUMNS: Column<StaffBlog>[] = [
  {
    title: "Blog Name",
    draw: (blog) => (
      <Link onClick={() => openBlogInfo({ blog })}>
        <span dir="auto">{blog.name}</span>
      </Link>
    ),
  },
  {
    title: "# Visits",
    sortField: "num_visits",
    align: "right",
    draw: ({ num_visits }) => amount(num_visits),
  },
  { title: "# Posts", align: "right", draw: ({ num_posts }) => amount(num_posts) },
  {
    title: "Create Date",
    sortField: "create_date_timestamp",
    draw: ({ create_date_timestamp }) => dateOf(create_date_timestamp),
  },
];

function BlogsScreen({ controller }: { controller: Blogs }) {
  return (
    <StaffPage>
      <StaffTable table={controller.table} columns={COLUMNS} idOf={({ id }) => id} searches="Blog Name" />
    </StaffPage>
  );
}

export default defineScreen(Blogs, BlogsScreen, { frame: staffFrame("Blogs Dashboard") });
