/*
 * Lets signed-in readers see a blog in the app: its feed, single posts, students and folders, and
 * counts their visits. Most requests begin at readableBlog, which throws unless the reader sees
 * the blog's own class or a class that is connected to it. blogScope then gives the SQL condition
 * for the published posts, which the queries here share. blogPost starts from a post instead, so
 * it finds the blog itself and checks the connection on its own.
 */
import { BLOG_ERRORS } from "../../../src/core/records/classes";
import type { RecordList } from "../../../src/core/records/account";
import type { ItemRecord, JournalFeedPage } from "../../../src/core/records/item";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { readPage } from "../../journal/feeds";
import { itemRow } from "../../journal/items";
import { presentItem } from "../../journal/presenters";
import { blogScope, type Scope } from "../../journal/scopes";
import type { Database } from "../../database/database";
import { allow, type Session } from "../../rights";
import { photoUrl } from "../../school/icons";
import { FIRST_NAME, list } from "../../school/presenters";
import { managesClass, seesClass } from "../../school/rights";
import { blogRow, presentBlog, type BlogRow } from "./class_blog";
import { isBlogOff } from "./connections";

/** The blogs as classes read them in the app: their own, and those that they have connected to. */

/** The blog that the request names, once one of the reader's classes may read it. */
function readableBlog({ db, parameters, session }: ApiRequest<Session>): BlogRow {
  const row = blogRow(db, parameters.text("blog_id"));
  if (!row) throw new ServiceError(404, "This blog no longer exists.");
  if (seesClass(db, session, row.class_id)) {
    // While the blog is off, those who manage the class still get it, and the class's other
    // readers are told that it isn't enabled.
    if (isBlogOff(db, row) && !managesClass(db, session.personId, row.class_id)) {
      throw new ServiceError(404, "Your class blog has not been enabled.");
    }
    return row;
  }
  // Readers from elsewhere have to say for which class they read. They must see that class
  // themselves, or they could borrow the connection of a stranger's.
  const classId = parameters.text("class_id");
  allow(seesClass(db, session, classId));
  checkConnection(db, classId, row);
  return row;
}

/**
 * A connection keeps the password_version it was made with. Once the blog moves from version 3 to
 * 4, a connection with 3 is refused until a teacher connects again. Without a password the
 * versions aren't compared, so an old connection works then.
 */
function checkConnection(db: Database, classId: string, row: BlogRow): void {
  const connection = db.get<{ password_version: number }>(
    "SELECT password_version FROM connected_blog WHERE class_id = @classId AND blog_id = @blog_id",
    { classId, blog_id: row.blog_id },
  );
  if (!connection || isBlogOff(db, row)) throw new ServiceError(404, "This blog isn't shown at the moment.");
  if (row.password_enabled && connection.password_version !== row.password_version) {
    throw new ServiceError(
      BLOG_ERRORS.passwordChanged,
      "The blog's password has changed.",
      "A teacher of your class needs to connect to it again.",
    );
  }
}

export function blogFeed(request: ApiRequest<Session>): JournalFeedPage & { dashboard_info?: object } {
  const { service, parameters } = request;
  const row = readableBlog(request);
  const scope = blogScope(request, row.class_id);
  // Without include_dashboard the spread adds nothing, so dashboard_info is missing from the reply
  // instead of being empty, and the count isn't run.
  return {
    items: readPage(request, scope, { isOnBlog: true }),
    ...(parameters.flag("include_dashboard") && {
      dashboard_info: {
        blog: { ...presentBlog(service, row), num_visits: row.num_visits },
        item_count: countPosts(request, scope.whole!),
      },
    }),
  };
}

/**
 * The condition goes into the statement as text and may name no table but item, while its values
 * are bound by name.
 */
function countPosts({ db }: ApiRequest<Session>, { condition, values }: Scope): number {
  return db.count(`SELECT count(*) FROM item WHERE ${condition}`, values);
}

/** One post with all its pages and comments. Who knows its id sees it only while it is on a blog that they may read. */
export function blogPost(request: ApiRequest<Session>): { item: ItemRecord } {
  const { service, db, parameters, session } = request;
  const item = itemRow(db, parameters.text("item_id"));
  const blog =
    item && db.get<BlogRow>("SELECT * FROM blog WHERE class_id = @class_id", { class_id: item.class_id });
  // When the post or its blog is missing, undefined runs on through these steps, and the database
  // is asked about the post just when both exist.
  const scope = blog && blogScope(request, blog.class_id);
  const isShown =
    scope &&
    db.has(`SELECT 1 FROM item WHERE item_id = @itemId AND ${scope.whole!.condition}`, {
      ...scope.whole!.values,
      itemId: item.item_id,
    });
  // Past this point the item, its blog and the scope are known to exist, as isShown can't be true
  // without them.
  if (!isShown) throw notShown();
  if (!seesClass(db, session, blog.class_id)) {
    // The request needn't name a class here, so one that the reader sees is sought among those
    // connected to the blog. Having none gives the same reply as a post that isn't shown.
    const classes = db.all<{ class_id: string }>(
      "SELECT class_id FROM connected_blog WHERE blog_id = @blog_id",
      {
        blog_id: blog.blog_id,
      },
    );
    const own = classes.find(({ class_id }) => seesClass(db, session, class_id));
    if (!own) throw notShown();
    checkConnection(db, own.class_id, blog);
  }
  return { item: presentItem(service, item, scope.viewerOf(item), { isWhole: true, isOnBlog: true }) };
}

function notShown(): ServiceError {
  return new ServiceError(404, "This post isn't shown at the moment.");
}

/**
 * The id and the name each appear under two keys, which blogStudents fills with the same value.
 */
interface BlogStudent {
  id: string;
  person_id: string;
  name: string;
  display_name: string;
  profile_photo_url?: string;
  count: number;
}

/** Whose posts are on it. */
export function blogStudents(request: ApiRequest<Session>): {
  students: RecordList<BlogStudent>;
  item_count: number;
} {
  const { service, db } = request;
  const whole = blogScope(request, readableBlog(request).class_id).whole!;
  // A post with two students counts once for each of them, so the counts can add up to more than
  // item_count, which takes each post once.
  const students = db.all<{ person_id: string; name: string; photo: string | null; count: number }>(
    `SELECT person_id, ${FIRST_NAME} AS name, photo, count(*) AS count
     FROM item JOIN item_person USING (item_id) JOIN person USING (person_id)
     WHERE ${whole.condition} GROUP BY person_id ORDER BY name COLLATE NOCASE`,
    whole.values,
  );
  return {
    students: list(
      students.map(({ person_id, name, photo, count }) => ({
        ...{ id: person_id, person_id, name, display_name: name, count },
        profile_photo_url: photoUrl(service, photo),
      })),
    ),
    item_count: countPosts(request, whole),
  };
}

export function blogFolders(request: ApiRequest<Session>) {
  const row = readableBlog(request);
  const whole = blogScope(request, row.class_id).whole!;
  // A post with two tags counts in both folders, and one without tags in none, so these counts
  // needn't add up to the number of posts.
  const folders = request.db.all<{ id: string; name: string; color: string; count: number }>(
    `SELECT tag_id AS id, tag_name AS name, tag_color AS color, count(*) AS count
     FROM item JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id)
     WHERE ${whole.condition} GROUP BY tag_id ORDER BY tag_name COLLATE NOCASE`,
    whole.values,
  );
  // With folders switched off the reply keeps its shape and has an empty list.
  return {
    tags: list(
      (row.show_folders ? folders : []).map((folder) => ({
        ...folder,
        ...{ tag_id: folder.id, tag_name: folder.name, tag_color: folder.color },
      })),
    ),
  };
}

export function countVisit(request: ApiRequest<Session>): void {
  // This throws for whoever may not read the blog, so a refused request leaves the number alone.
  // The sum is done in the statement itself, so no visit is lost between reading and writing.
  const { blog_id } = readableBlog(request);
  request.db.run("UPDATE blog SET num_visits = num_visits + 1 WHERE blog_id = @blog_id", { blog_id });
}
