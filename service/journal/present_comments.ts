/*
 * Turns the comments on posts into records for one viewer per post, in two passes. The first reads
 * just the columns needed to judge who sees what, and its filtered rows give the count. The second
 * fetches text, author and the rest for the comments that are really sent. Both passes sort by
 * date and then rowid, so the newest come last and ties keep a fixed order.
 */
import type { CommentsReply, ItemComment } from "../../src/core/records/item";
import { commentPermissions, seesComment, type JudgedComment } from "../access/comments";
import type { ItemRow, Viewer } from "../access/posts";
import { grouped } from "../database/grouped";
import { fileUrl } from "../files/stored_files";
import { list } from "../http/record_list";
import { FIRST_NAME } from "../people/rows";
import type { Service } from "../service";
import type { CommentRow } from "./items";
import { translationFields } from "./languages";
import type { Detail } from "./present_content";
import { presentPerson, type NamedPerson } from "./present_person";

/**
 * Of 12 comments that a viewer may see, a feed gets the last 5, while num_comments still says 12.
 */
const COMMENTS_IN_FEEDS = 5;

type Commented = Pick<ItemRow, "item_id">;

/** What people have said to posts, as their viewers may read it: asked for once for all of them. */
export function presentComments<Post extends Commented>(
  service: Service,
  items: Post[],
  viewerOf: (item: Post) => Viewer,
  { isWhole, isOnBlog }: Detail = {},
): (item: Post) => CommentsReply {
  const writtenOn = service.db.related<Pick<CommentRow, "item_id" | "comment_id"> & JudgedComment>(
    "item_id",
    items.map(({ item_id }) => item_id),
    `SELECT item_id, comment_id, author_id, audio, is_approved, is_blog_comment,
       EXISTS (SELECT 1 FROM class_member AS former WHERE former.class_id = item_comment.class_id
         AND person_id = author_id AND role = 'student' AND leave_date IS NOT NULL) AS is_by_former_student
     FROM chosen JOIN item_comment USING (item_id)
     ORDER BY create_date, item_comment.rowid`,
  );
  // The post object itself is the key, so the returned function must get one of the objects in
  // items: an equal copy would find no entry and fail at the count.
  const seen = new Map(
    items.map((item) => [item, writtenOn(item.item_id).filter((row) => seesComment(viewerOf(item), row))]),
  );
  // A post may have thousands, whose texts take long to read.
  const shown = [...seen.values()].flatMap((rows) => rows.slice(isWhole ? 0 : -COMMENTS_IN_FEEDS));
  const ids = shown.map(({ comment_id }) => comment_id);
  const commentsOf = grouped(readComments(service, ids, isOnBlog), ({ item_id }) => item_id);
  // A post without comments to show has no group, and gets an empty list.
  return (item) => ({
    comments: list(
      (commentsOf.get(item.item_id) ?? []).map((row) => presentComment(service, viewerOf(item), row)),
    ),
    num_comments: seen.get(item)!.length,
  });
}

/** All that somebody may read below one post. */
export function commentsOn(service: Service, item: Commented, viewer: Viewer): CommentsReply {
  // Public viewers get FIRST_NAME in place of the display name.
  const detail = { isWhole: true, isOnBlog: viewer.relation === "public" };
  return presentComments(service, [item], () => viewer, detail)(item);
}

type WrittenComment = CommentRow & NamedPerson;

/** With who has written them. Visitors of a blog have no account, only the name that they have given. */
export function readComments({ db }: Service, ids: string[], isOnBlog = false): WrittenComment[] {
  // The left join keeps comments that match no person. IN doesn't keep the order of the ids, hence
  // the sorting. They travel as one JSON parameter, so an empty list simply finds nothing.
  return db.all<WrittenComment>(
    `SELECT item_comment.*, person_id, photo,
       coalesce(visitor_name, ${isOnBlog ? FIRST_NAME : "display_name"}) AS display_name
     FROM item_comment LEFT JOIN person ON person_id = author_id
     WHERE comment_id IN (SELECT value FROM json_each(@ids)) ORDER BY item_comment.create_date, item_comment.rowid`,
    { ids: JSON.stringify(ids) },
  );
}

/**
 * Whether the viewer may see the row is settled before this call; here the viewer only shapes the
 * permissions.
 */
export function presentComment(service: Service, viewer: Viewer, row: WrittenComment): ItemComment {
  return {
    comment_id: row.comment_id,
    class_id: row.class_id ?? undefined,
    type: row.audio ? "audio" : "text",
    text: row.text ?? undefined,
    ...translationFields(row.text),
    audio_url: row.audio ? fileUrl(service, row.audio) : undefined,
    create_date: row.create_date,
    is_approved: Boolean(row.is_approved),
    is_blog_comment: Boolean(row.is_blog_comment),
    version: row.version,
    author: presentPerson(service, row),
    permissions: commentPermissions(viewer, row),
  };
}
