import { readFileSync } from "node:fs";
import { addBlogComment } from "../../journal/comments";
import { actor, person, signedIn } from "../../rights";
import type { Subsystem } from "../../subsystems";
import { blogFeed, blogFolders, blogPost, blogStudents, countVisit } from "./blog_posts";
import { checkSubdomain, createBlog, editBlog, ownBlogInfo } from "./class_blog";
import { connectBlog, connectedBlogs, disconnectBlog, findBlog } from "./connections";

export const blogs: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),

  addRoutes(api) {
    api.get("/api/class/blog/subdomain_available", person, checkSubdomain);
    api.post("/api/class/blog/create", person, createBlog);
    api.get("/api/class/blog/get_info", person, ownBlogInfo);
    api.repeatable("/api/class/blog/edit", person, editBlog);

    api.post("/api/blog/lookup", person, findBlog);
    api.get("/api/class/connected_blogs/list", signedIn, connectedBlogs);
    api.repeatable("/api/class/connected_blogs/connect", person, connectBlog);
    api.repeatable("/api/class/connected_blogs/remove", person, disconnectBlog);

    api.get("/api/class/blog/public/feed", signedIn, blogFeed);
    api.get("/api/class/blog/public/get_item", signedIn, blogPost);
    api.get("/api/class/blog/public/students_filter", signedIn, blogStudents);
    api.get("/api/class/blog/public/tags_filter", signedIn, blogFolders);
    api.get("/api/class/blog/public/ping", signedIn, countVisit);
    api.post("/api/class/blog/public/add_comment", actor, addBlogComment);
  },
};
