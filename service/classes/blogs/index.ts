/*
 * Ties the blog handlers to their addresses and names the schema of their tables.
 */
import { person, signedIn } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { checkSubdomain, createBlog, editBlog, ownBlogInfo } from "./class_blog";
import { connectBlog, connectedBlogs, disconnectBlog, findBlog } from "./connections";

export const blogs: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    api.get("/api/class/blog/subdomain_available", person, checkSubdomain);
    api.post("/api/class/blog/create", person, createBlog);
    api.get("/api/class/blog/get_info", person, ownBlogInfo);
    api.post("/api/class/blog/edit", person, editBlog);

    // Changes nothing, but as a post it can carry the password outside the URL.
    api.post("/api/blog/lookup", person, findBlog);
    // The one route here for any signed-in session; the other handlers take a PersonSession.
    api.get("/api/class/connected_blogs/list", signedIn, connectedBlogs);
    api.post("/api/class/connected_blogs/connect", person, connectBlog);
    api.post("/api/class/connected_blogs/remove", person, disconnectBlog);
  },
};
