/*
 * Starts a service with the demo data and asks the two staff routes for blogs, over HTTP-like
 * calls with the staff account. A single test goes from the sorted table to a search, then
 * connects a class to the blog found and looks up its followers.
 */
import { expect, test } from "vitest";
import type { BlogFollowers, StaffBlogPage } from "../../../src/core/records/staff_blogs";
import { DEMO_BLOGS } from "../../blog/demo";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const staff = kivora.as(DEMO.staff);

test("the blog with most visits comes first, with those who follow it", async () => {
  const find = async (params: object) =>
    (await staff.get<StaffBlogPage>("/api/admin/blogs_dashboard", { ...params })).response;
  const { blogs, blog_count } = await find({ sort_field: "num_visits", reverse: "1", count: 2 });
  // The page is cut to two blogs, while blog_count stays the number of them all.
  expect([blogs.length, blog_count]).toEqual([2, 3]);
  expect(blogs[0]!.num_visits).toBeGreaterThan(blogs[1]!.num_visits);
  expect(blogs[0]!.num_posts).toBeGreaterThan(0);
  expect(JSON.stringify(await find({}))).not.toContain("password");
  expect((await find({ search_term: "GARDEN" })).blogs.map(({ id }) => id)).toEqual([blogs[0]!.id]);

  const blog_id = blogs[0]!.id;
  await kivora.as(DEMO.coteacher).post("/api/class/connected_blogs/connect", {
    class_id: DEMO.room3,
    blog_id,
  });
  // This relies on the connection just made: what comes back is the reading class's own blog, not
  // the class.
  const followers = await staff.get<BlogFollowers>("/api/admin/tool/lookup_blog_followers", { blog_id });
  expect(followers.response.blogs.objects.map(({ id }) => id)).toEqual([`blog.${DEMO_BLOGS.empty}`]);
});
