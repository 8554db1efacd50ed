/*
 * Fills the demo with three blogs and two comments by visitors. `addBlog` stores each blog and
 * switches it on in its class, then each comment goes to the first demo post of its class. The
 * classes have to exist before, since their rows are looked up without a check.
 */
import { changeSettings } from "../classes/settings/change_settings";
import type { Values } from "../database/database";
import { demoItemId, keepDemoFile } from "../journal/demo";
import { POSTS } from "../journal/demo/posts";
import { DEMO } from "../people/demo";
import { classRow } from "../people/rows";
import type { Service } from "../service";

export const DEMO_BLOGS = {
  open: "room-12-garden",
  protected: "reading-club",
  empty: "room-3",
  password: "dragonfly",
};

/** An open blog with posts of every kind, one with a password, and one that has only begun. */
export function makeDemoBlogs(service: Service): void {
  addBlog(service, DEMO.room12, {
    subdomain: DEMO_BLOGS.open,
    name: "Room 12’s Garden Blog",
    description: "What we sow, watch and find out in Room 12. The children choose the posts themselves.",
    header_image: keepDemoFile(service, DEMO.room12, "flowerBed.jpg"),
    num_visits: 312,
  });
  // The password is sealed because `givePass` unseals what is stored; its version goes into the
  // signature of each token.
  addBlog(service, DEMO.readingClub, {
    subdomain: DEMO_BLOGS.protected,
    name: "What We Read",
    password_enabled: 1,
    password: service.secrets.seal(DEMO_BLOGS.password),
    password_version: 1,
  });
  addBlog(service, DEMO.room3, { subdomain: DEMO_BLOGS.empty, name: "Room 3" });
  for (const [index, [class_id, visitor_name, text, is_approved]] of COMMENTS.entries()) {
    const place = POSTS.findIndex(({ classId = DEMO.room12 }) => classId === class_id) + 1;
    service.db.put("item_comment", {
      comment_id: `comment.blog.${index + 1}`,
      item_id: demoItemId(place),
      class_id,
      visitor_name,
      text,
      is_approved,
      is_blog_comment: 1,
      create_date: service.now() - 3600,
    });
  }
}

/**
 * Stands below its use, which works because it is read only when `makeDemoBlogs` is called. The
 * second one waits for approval.
 */
const COMMENTS: [classId: string, name: string, text: string, isApproved: boolean][] = [
  [DEMO.room12, "Lucia", "I will save the beans for you, Felix!", true],
  [DEMO.readingClub, "Nonno Carlo", "Bravo! I read it, too.", false],
];

/**
 * The id follows from the subdomain, as in `blog.room-3`. Without `blog_enabled` the stored blog
 * would answer as one that is off.
 */
function addBlog(service: Service, class_id: string, blog: Values): void {
  const { db, now } = service;
  db.put("blog", { blog_id: `blog.${String(blog.subdomain)}`, class_id, ...blog, create_date: now() });
  changeSettings(service, classRow(db, class_id)!, { blog_enabled: true });
}
