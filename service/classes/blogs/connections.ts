/*
 * Finds blogs by their address and connects classes to the blogs of other classes. Lookup and
 * connecting both turn away a blog that is off, then ask for the password if it is protected. A
 * connection is a row for a class and a blog that also keeps the password version it was made
 * under.
 */
import { BLOG_ERRORS, type ConnectedBlogs, type FoundBlog } from "../../../src/core/records/classes";
import { subdomainIn } from "../../../src/core/shared/blog_address";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone, refused, ServiceError } from "../../http/errors";
import type { PersonSession, Session } from "../../rights";
import { classSettings } from "../../people/class_settings";
import { list } from "../../http/record_list";
import { classRow } from "../../people/rows";
import { managedClass, visibleClass } from "../../people/requested_class";
import { isSameText } from "../../secrets";
import { guess } from "../../slow_down";
import { blogRow, presentBlog, type BlogRow } from "./class_blog";

const FREE_PASSWORDS = 10;

/** Its own class has switched it off, or ended. */
export function isBlogOff(db: Database, { class_id }: BlogRow): boolean {
  const row = classRow(db, class_id)!;
  return row.archive_date !== null || !classSettings(row.settings).blog_enabled;
}

export function findBlog(request: ApiRequest<PersonSession>): { blog: FoundBlog } {
  const { db, parameters } = request;
  const row = db.get<BlogRow>("SELECT * FROM blog WHERE subdomain = @subdomain", {
    subdomain: subdomainIn(parameters.text("blog_subdomain")),
  });
  // A blog that is off gets the same answer as one that doesn't exist.
  if (!row || isBlogOff(db, row)) throw gone("There is no such blog.", "Please check the URL and try again.");
  // Has to come before the reply, which would otherwise give away the name and description of a
  // protected blog.
  checkPassword(request, row);
  return { blog: presentFoundBlog(request, row) };
}

function presentFoundBlog({ service }: ApiRequest<PersonSession>, row: BlogRow): FoundBlog {
  const { id, name, description, url } = presentBlog(service, row);
  return { id, name, description, url };
}

function checkPassword({ service, parameters, session }: ApiRequest<PersonSession>, row: BlogRow): void {
  if (!row.password_enabled) return;
  const typed = parameters.typed("password");
  // Its own code tells a missing password from a wrong one, and it is thrown before anything
  // counts as a guess.
  if (!typed) throw new ServiceError(BLOG_ERRORS.passwordNeeded, "This blog requires a password.");
  // Names blog and person, and is the same for lookup and connecting, so guesses made in either
  // place add up.
  const subject = `blog password ${row.blog_id} from ${session.personId}`;
  const isRight = guess(service, { subject, free: FREE_PASSWORDS }, () =>
    isSameText(typed, service.secrets.unseal(row.password!) ?? ""),
  );
  if (!isRight) {
    throw refused("This password is wrong.", "Please request it from the teacher who manages the blog.");
  }
}

export function connectedBlogs(request: ApiRequest<Session>): ConnectedBlogs {
  const { class_id } = visibleClass(request);
  const blogs = request.db.all<{ id: string; name: string }>(
    `SELECT blog_id AS id, name FROM connected_blog JOIN blog USING (blog_id)
     WHERE connected_blog.class_id = @class_id ORDER BY folded(name)`,
    { class_id },
  );
  return { connected_blogs: list(blogs) };
}

export function connectBlog(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters } = request;
  const { class_id } = managedClass(request);
  const row = blogRow(db, parameters.text("blog_id"));
  if (!row || isBlogOff(db, row)) throw gone("This blog no longer exists.");
  if (row.class_id === class_id) throw refused("This is the blog of your own class.");
  // Asked here too, since a blog_id can be sent without a lookup before it.
  checkPassword(request, row);
  const { blog_id } = row;
  // Nobody has asked for the password of an open blog, which may be protected again with the same one.
  const password_version = row.password_enabled ? row.password_version : 0;
  // Passwords get versions from 1 upwards, so 0 marks a connection that was made without one.
  db.put("connected_blog", { class_id, blog_id, password_version, connect_date: service.now() });
}

/**
 * Doesn't ask whether the blog is still on, so a class can also drop one that has ended.
 */
export function disconnectBlog(request: ApiRequest<PersonSession>): void {
  const { db, parameters } = request;
  const { class_id } = managedClass(request);
  db.remove("connected_blog", { class_id, blog_id: parameters.text("blog_id") });
}
