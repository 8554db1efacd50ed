/*
 * Answers what a reader asks of a blog: its feed, one post, and the students, folders and days to
 * pick posts by. A request first passes readBlog, which throws for whoever may not read and
 * otherwise gives the blog with a function that tells as whom each post is seen. From both,
 * blogScope makes an SQL condition with named values, and the counts and lists here set that
 * condition into their own WHERE. A single post goes the other way round, from the item to the
 * blog of its class.
 */
import type {
  BlogCalendarReply,
  BlogDashboardReply,
  BlogFoldersReply,
  BlogRecord,
  BlogStudentsReply,
} from "../../src/core/records/blog";
import type { ItemRecord, JournalFeedPage } from "../../src/core/records/item";
import type { ItemRow, Viewer } from "../access/posts";
import { presentBlog, type BlogRow } from "../classes/blogs/class_blog";
import { DAY, daysOf } from "../days";
import type { ApiRequest } from "../http/api";
import { gone, ServiceError } from "../http/errors";
import { countDays } from "../journal/calendar";
import { readPage } from "../journal/feeds";
import { itemRow } from "../journal/items";
import { presentItem } from "../journal/presenters";
import { blogScope, type Scope } from "../journal/scopes";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import { FIRST_NAME } from "../people/rows";
import type { Service } from "../service";
import { blogOfClass, readBlog, type Reading } from "./readers";

const wholeBlog = (request: ApiRequest, { blog, viewerOf }: Reading): Scope =>
  blogScope(request, blog.class_id, viewerOf).whole!;

/**
 * The spread comes first, so show_student_names is true here whatever presentBlog says.
 */
function presentPublicBlog(service: Service, row: BlogRow): BlogRecord {
  return { ...presentBlog(service, row), show_student_names: true, num_visits: row.num_visits };
}

export function blogFeed(request: ApiRequest): JournalFeedPage & { dashboard_info?: object } {
  const { service, parameters } = request;
  const reading = readBlog(request);
  // Narrowing to a day copies the scope and leaves its whole as it was. The feed then shows one
  // day while item_count still counts the entire blog.
  const scope = onDay(request, blogScope(request, reading.blog.class_id, reading.viewerOf));
  return {
    items: readPage(request, scope, { isOnBlog: true }),
    ...(parameters.flag("include_dashboard") && {
      dashboard_info: {
        blog: presentPublicBlog(service, reading.blog),
        item_count: countPosts(request, scope.whole!),
      },
    }),
  };
}

/** Of the reader's own clock. */
function onDay(request: ApiRequest, scope: Scope): Scope {
  const day = request.parameters.number("day_timestamp");
  if (day === undefined) return scope;
  return {
    ...scope,
    condition: `${scope.condition} AND item.create_date >= @start AND item.create_date < @end`,
    values: { ...scope.values, ...daysOf(request).spanOf(Math.floor(day / DAY)) },
  };
}

function countPosts({ db }: ApiRequest, { condition, values }: Scope): number {
  return db.count(`SELECT count(*) FROM item WHERE ${condition}`, values);
}

/** All that the blog's own page shows around the posts. */
export function blogDashboard(request: ApiRequest): BlogDashboardReply {
  // Read once and handed on: without the second argument, blogFolders and blogStudents would each
  // read the blog again.
  const reading = readBlog(request);
  return {
    blog: presentPublicBlog(request.service, reading.blog),
    class_tags: blogFolders(request, reading).tags,
    class_students: blogStudents(request, reading).students,
    item_count: countPosts(request, wholeBlog(request, reading)),
  };
}

/** A post with all its pages and comments. */
export function blogPost(request: ApiRequest): { item: ItemRecord } {
  const { item, viewer } = postOnBlog(request);
  return { item: presentItem(request.service, item, viewer, { isWhole: true, isOnBlog: true }) };
}

/** Who knows the id of a post sees it here only while it is on a blog that they may read. */
export function postOnBlog(request: ApiRequest): { item: ItemRow; viewer: Viewer } {
  const { db, parameters } = request;
  const item = itemRow(db, parameters.text("item_id"));
  // An unknown post and a class without a blog both end in the same reply as a post that isn't
  // published, so the reply doesn't tell them apart.
  const blog = item && blogOfClass(db, item.class_id);
  if (!blog) throw notShown();
  const reading = readBlog(request, blog);
  const { condition, values } = wholeBlog(request, reading);
  // The condition follows an AND without brackets, so it must not have a bare OR at its top level.
  // itemId comes after the spread and wins over a value of that name.
  const isShown = db.has(`SELECT 1 FROM item WHERE item_id = @itemId AND ${condition}`, {
    ...values,
    itemId: item.item_id,
  });
  if (!isShown) throw notShown();
  return { item, viewer: reading.viewerOf(item) };
}

function notShown(): ServiceError {
  return gone("This post isn't shown at the moment.");
}

/** Who has a post of their own there. */
export function blogStudents(request: ApiRequest, reading = readBlog(request)): BlogStudentsReply {
  const { service, db } = request;
  const whole = wholeBlog(request, reading);
  // The joins give a row for each pair of post and student. HAVING keeps a student when at least
  // one of their posts has a blog_person row for them, but count still takes in the others: tagged
  // in three posts with such a row for one, they are listed with 3.
  const students = db.all<{ person_id: string; name: string; photo: string | null; count: number }>(
    `SELECT person_id, ${FIRST_NAME} AS name, photo, count(*) AS count
     FROM item JOIN item_person USING (item_id) JOIN person USING (person_id)
     WHERE ${whole.condition} GROUP BY person_id
     HAVING max(EXISTS (SELECT 1 FROM blog_person AS own
       WHERE own.item_id = item.item_id AND own.person_id = item_person.person_id))
     ORDER BY folded(name)`,
    whole.values,
  );
  return {
    students: list(
      students.map(({ person_id, name, photo, count }) => ({
        // Screens name the same in two ways.
        id: person_id,
        person_id,
        name,
        display_name: name,
        count,
        profile_photo_url: photoUrl(service, photo),
      })),
    ),
    item_count: countPosts(request, whole),
  };
}

/** Of all posts, or of one student's. */
export function blogFolders(request: ApiRequest, reading = readBlog(request)): BlogFoldersReply {
  const { db, parameters } = request;
  const { condition, values } = wholeBlog(request, reading);
  const folders = db.all<{ id: string; name: string; color: string; count: number }>(
    `SELECT tag_id AS id, tag_name AS name, tag_color AS color, count(*) AS count
     FROM item JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id)
     WHERE ${condition} AND (@studentId IS NULL
       OR item.item_id IN (SELECT item_id FROM item_person WHERE person_id = @studentId))
     GROUP BY tag_id ORDER BY folded(tag_name)`,
    { ...values, studentId: parameters.optionalText("person_id") },
  );
  return {
    tags: list(
      (reading.blog.show_folders ? folders : []).map((folder) => ({
        ...folder,
        tag_id: folder.id,
        tag_name: folder.name,
        tag_color: folder.color,
      })),
    ),
  };
}

export function blogCalendar(request: ApiRequest): BlogCalendarReply {
  const days = countDays(request, wholeBlog(request, readBlog(request)));
  return { counts: list([...days].map(([day, count]) => ({ timestamp: day * DAY, count }))) };
}
