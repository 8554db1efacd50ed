import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { blogFollowers, blogTable } from "./blogs";

/** The blogs of all classes, and who follows them. */
export const blogs: Subsystem = {
  addRoutes(api) {
    api.get("/api/admin/blogs_dashboard", person, forStaff(blogTable));
    api.get("/api/admin/tool/lookup_blog_followers", person, forStaff(blogFollowers));
  },
};
