/*
 * Connects the blog's public addresses to their handlers and adds its demo data. Each route is
 * open to `anyone`, so the handlers themselves have to decide who may read or write, by the
 * session, the blog's token or the reCAPTCHA.
 */
import { anyone } from "../rights";
import type { Subsystem } from "../subsystem";
import { commentAsPerson, commentAsVisitor } from "./comments";
import { makeDemoBlogs } from "./demo";
import { checkPassword, countVisit } from "./visits";
import { blogCalendar, blogDashboard, blogFeed, blogFolders, blogPost, blogStudents } from "./posts";
import { blogQrCode, blogQrPicture, PICTURE, scanBlogCode } from "./qr_code";

/** What classes show to everybody. Their teachers look after it in `classes/blogs`. */
export const blog: Subsystem = {
  makeDemoData: makeDemoBlogs,

  addRoutes(api) {
    // Lets the app's general scan route recognize the code of a blog.
    api.scanners.push(scanBlogCode);
    api.get("/api/class/blog/public/get_dashboard_info", anyone, (request) => blogDashboard(request));
    api.get("/api/class/blog/public/feed", anyone, blogFeed);
    api.get("/api/class/blog/public/get_item", anyone, blogPost);
    api.get("/api/class/blog/public/students_filter", anyone, (request) => blogStudents(request));
    api.get("/api/class/blog/public/tags_filter", anyone, (request) => blogFolders(request));
    api.get("/api/class/blog/public/calendar_count", anyone, blogCalendar);
    api.get("/api/class/blog/public/ping", anyone, countVisit);
    // Has to work without a token, since this is where a visitor gets one.
    api.post("/api/class/blog/public/check_password", anyone, checkPassword);
    api.post("/api/class/blog/public/add_comment", anyone, commentAsPerson);
    api.post("/api/class/blog/public/add_anonymous_comment", anyone, commentAsVisitor);
    api.get("/api/class/blog/public/qr_code", anyone, blogQrCode);
    // The picture has an address of its own, which `qr_code` hands out and a plain fetch can load.
    api.open(PICTURE, anyone, blogQrPicture);
  },
};
