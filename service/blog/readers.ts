import { BLOG_ERRORS } from "../../src/core/records/classes";
import { whyNotComment } from "../access/comments";
import { ON_BLOG, SEES, viewersOf, viewerValues, type Viewer } from "../access/posts";
import { blogRow, presentBlog, type BlogRow } from "../classes/blogs/class_blog";
import { isBlogOff } from "../classes/blogs/connections";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, invalidSession, ServiceError } from "../http/errors";
import type { Scope } from "../journal/scopes";
import type { Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { classRow } from "../people/rows";
import { managesClass, seesClass } from "../people/rights";
import { isBlogToken } from "./password";

/** Blogs have two kinds of readers: classes read them in the app, everybody else on the blog's own page. */

/** A blog, and as what somebody sees each of its posts. */
export interface Reading {
  blog: BlogRow;
  viewerOf: Scope["viewerOf"];
}

/** The blog that the request names, once whoever asks may read it. */
export function readBlog(request: ApiRequest, blog = namedBlog(request)): Reading {
  return isOnOwnPage(request) ? readInPublic(request, blog) : readInApp(request, blog);
}

export const isOnOwnPage = ({ parameters }: ApiRequest) => parameters.optionalText("_bundle") === "webblog";

/** By the last part of its address, or by its id. */
export function namedBlog({ db, parameters }: ApiRequest): BlogRow | undefined {
  const subdomain = parameters.optionalText("blog_subdomain");
  return subdomain === undefined
    ? blogRow(db, parameters.text("blog_id"))
    : db.get<BlogRow>("SELECT * FROM blog WHERE subdomain = @subdomain", { subdomain });
}

export function blogOfClass(db: Database, classId: string | null): BlogRow | undefined {
  return db.get<BlogRow>("SELECT * FROM blog WHERE class_id = @classId", { classId });
}

/** One that is there for the public, with or without a password. */
export function publicBlog({ db }: ApiRequest, blog: BlogRow | undefined): BlogRow {
  if (blog && !isBlogOff(db, blog)) return blog;
  throw gone(
    "This blog isn't here.",
    "There is no blog at this address, or its class has switched it off. Please check the address.",
  );
}

function readInPublic(request: ApiRequest, named: BlogRow | undefined): Reading {
  const blog = publicBlog(request, named);
  if (!isBlogToken(request, blog)) {
    throw new ServiceError(BLOG_ERRORS.passwordChanged, "This blog requires a password.");
  }
  const viewer = { ...publicViewer(request, blog), blogPermissions: permissionsOn(blog) };
  return { blog, viewerOf: () => viewer };
}

function permissionsOn({ comments_enabled, password_enabled }: BlogRow) {
  // A link to a post opens it without the password.
  return { can_comment: Boolean(comments_enabled), can_share: !password_enabled };
}

function publicViewer({ db }: ApiRequest, { class_id }: BlogRow): Viewer {
  const settings = classSettings(classRow(db, class_id)!.settings);
  return { relation: "public", isKnown: false, settings };
}

function readInApp(request: ApiRequest, blog: BlogRow | undefined): Reading {
  const { service, db, session } = request;
  if (!session) throw invalidSession();
  if (!blog) throw gone("This blog no longer exists.");
  if (!seesClass(db, session, blog.class_id)) checkConnection(request, session, blog);
  else if (isBlogOff(db, blog) && !managesClass(db, session.personId, blog.class_id)) {
    throw gone("Your class blog has not been enabled.");
  }
  // Somebody else may have found the code.
  if (blog.password_enabled && session.method === "home_learning") {
    const { url } = presentBlog(service, blog);
    throw gone("This blog requires a password.", `Please enter it at ${url}`);
  }
  const reader = publicViewer(request, blog);
  const own = viewersOf(db, session, blog.class_id).find(({ relation }) =>
    ["manager", "student"].includes(relation),
  );
  return { blog, viewerOf: own ? ownViewerOf(db, blog, own, reader) : () => reader };
}

/**
 * Those of its own class keep their tools there. But students who don't see each other's work in the journal read that of their
 * classmates as everybody does: families have written below it.
 */
function ownViewerOf(db: Database, blog: BlogRow, own: Viewer, reader: Viewer): Reading["viewerOf"] {
  const viewer = { ...own, blogPermissions: permissionsOn(blog) };
  const blogPermissions = { can_comment: !whyNotComment(viewer), can_share: false };
  const amongReaders = { ...reader, blogPermissions };
  const inJournal = new Set(
    db.column(
      `SELECT item_id FROM item
       WHERE item.class_id = @classId AND item.is_on_blog = ${ON_BLOG.yes} AND ${SEES[own.relation]}`,
      { classId: blog.class_id, ...viewerValues(own) },
    ),
  );
  return ({ item_id }) => (inJournal.has(item_id) ? viewer : amongReaders);
}

/** One of the reader's classes has connected to it, and knows the password of today. */
function checkConnection({ db, parameters }: ApiRequest, session: Session, blog: BlogRow): void {
  const connections = db
    .all<{ class_id: string; password_version: number }>(
      "SELECT class_id, password_version FROM connected_blog WHERE blog_id = @blog_id",
      { blog_id: blog.blog_id },
    )
    .filter(({ class_id }) => seesClass(db, session, class_id));
  const classId = parameters.optionalText("class_id");
  const connection = connections.find(({ class_id }) => class_id === classId) ?? connections[0];
  if (!connection || isBlogOff(db, blog)) throw gone("This blog isn't shown at the moment.");
  if (blog.password_enabled && connection.password_version !== blog.password_version) {
    throw new ServiceError(
      BLOG_ERRORS.passwordChanged,
      "The blog's password has changed.",
      "A teacher of your class needs to connect to it again.",
    );
  }
}
