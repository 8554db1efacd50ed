/*
 * Adds, edits and deletes comments on posts, and checks the texts written there. New comments go
 * through keepComment, whoever writes them, while editing and deleting start with
 * requestedComment, which settles what the person may see and do. Whether a comment must wait for
 * a teacher is decided anew at each writing or edit. Adding and deleting answer with the comments
 * as the viewer now sees them.
 */
import { MAX_TEXT_LENGTH } from "../../src/core/records/creation_limits";
import type { CommentsReply, ItemComment } from "../../src/core/records/item";
import { checkMayComment, isTrustedToComment, seesComment } from "../access/comments";
import type { ItemRow } from "../access/posts";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { newId } from "../ids";
import { allow, type Actor } from "../rights";
import { takeFiles } from "./item_files";
import { itemRow, visibleItem, type CommentRow, type SeenItem } from "./items";
import { commentsOn, presentComment, readComments } from "./present_comments";
import { receiveVoice } from "./upload/voice";

export function addComment(request: ApiRequest<Actor>): Promise<CommentsReply> {
  const { personId: author_id } = request.session;
  return keepComment(request, visibleItem(request), { author_id });
}

/** Of one person on a post, and of visitors as many as may wait for a teacher: whoever opens the post gets them all. */
const MOST_COMMENTS = 200;

/**
 * Spread into the new row as it stands. Without an author_id the comment counts as a visitor's in
 * refuseFlood.
 */
type Writer = Partial<Pick<CommentRow, "author_id" | "visitor_name">> & { is_blog_comment?: boolean };

/** Of everybody, wherever they write. A text as form text, or a voice recording as a file of a multipart form. */
export async function keepComment(
  request: ApiRequest,
  { item, viewer }: Pick<SeenItem, "item" | "viewer">,
  writer: Writer,
): Promise<CommentsReply> {
  // Comes before the recording is received, so that nobody uploads one in vain.
  checkMayComment(viewer);
  const { service, db, parameters } = request;
  const isVoice = parameters.optionalText("type") === "audio";
  const text = isVoice ? undefined : writtenText(request, "comment_text");
  const audio = isVoice ? await receiveVoice(request, item) : undefined;
  const comment_id = newId("comment");
  db.transaction(() => {
    // The post may have been deleted while the recording came in, so it is looked up again. The
    // limit is counted after that wait, too, next to the insert that it guards.
    if (!itemRow(db, item.item_id)) throw gone("This post no longer exists.");
    refuseFlood(db, item, writer);
    db.put("item_comment", {
      comment_id,
      item_id: item.item_id,
      class_id: item.class_id,
      ...writer,
      text,
      audio,
      is_approved: isTrustedToComment(viewer, writer.is_blog_comment),
      version: 1,
      create_date: service.now(),
    });
    if (audio) takeFiles(service, item.item_id, comment_id, [audio]);
  });
  const { comments, num_comments } = commentsOn(service, item, viewer);
  if (comments.objects.some((comment) => comment.comment_id === comment_id)) {
    return { comments, num_comments, comment_id };
  }
  // Neither blogs nor devices that a class shares show what waits, but whoever wrote it must see that it has arrived.
  const [written] = readComments(service, [comment_id], viewer.relation === "public");
  const objects = [...comments.objects, presentComment(service, viewer, written!)];
  // num_comments comes from the list that lacks this comment: 4 there become 5 here.
  return { comments: { objects }, num_comments: num_comments + 1, comment_id };
}

function refuseFlood(db: Database, { item_id }: ItemRow, { author_id }: Writer): void {
  // IS also matches null with null, which = wouldn't, so all visitors of a post share one count.
  // Theirs covers just what waits: at 200 they are refused, and one approval makes room for one
  // more. An author's approved comments go on counting.
  const count = db.count(
    `SELECT count(*) FROM item_comment
     WHERE item_id = @item_id AND author_id IS @author_id AND (author_id IS NOT NULL OR NOT is_approved)`,
    { item_id, author_id },
  );
  if (count < MOST_COMMENTS) return;
  throw author_id
    ? refused("You have written very much here.", "Please go on with another post.")
    : refused("Many comments wait here already.", "Please try again when the teacher has read them.");
}

export function editComment(request: ApiRequest<Actor>): ItemComment {
  const { service, db } = request;
  const { comment, viewer } = requestedComment(request);
  checkMayComment(viewer);
  allow(comment.permissions.can_edit_comment);
  const { comment_id, is_blog_comment } = comment;
  // An approved comment waits again if its writer isn't trusted. The raised version keeps a
  // teacher from approving the new text after having seen the old one. A text that writtenText
  // refuses throws before the update runs.
  db.run(
    `UPDATE item_comment SET text = @text, version = version + 1, is_approved = @isApproved
     WHERE comment_id = @comment_id`,
    {
      comment_id,
      text: writtenText(request, "comment_text"),
      isApproved: isTrustedToComment(viewer, is_blog_comment),
    },
  );
  return presentComment(service, viewer, readComments(service, [comment_id])[0]!);
}

export function deleteComment(request: ApiRequest<Actor>): CommentsReply {
  const { service, db } = request;
  const { comment, item, viewer } = requestedComment(request);
  allow(comment.permissions.can_delete_comment);
  db.remove("item_comment", { comment_id: comment.comment_id });
  return commentsOn(service, item, viewer);
}

/** The comment as the person sees it, with what they may do with it. */
export function requestedComment(request: ApiRequest<Actor>) {
  const { service, parameters } = request;
  const [row] = readComments(service, [parameters.text("comment_id")]);
  if (!row) throw gone("This comment no longer exists.");
  // The post is taken from the comment's own row, not from the request, and must be visible before
  // the comment itself is judged.
  const { item, viewer } = visibleItem(request, row.item_id);
  allow(seesComment(viewer, row));
  return { comment: presentComment(service, viewer, row), item, viewer };
}

/** What somebody says to a post. Never cut: they would lose its end without a word. */
export function writtenText({ parameters }: ApiRequest, name: string): string {
  const text = parameters.typed(name) ?? "";
  if (!text) throw refused("Please write something first.");
  // Exactly the maximum still passes. The length is in UTF-16 units, so most emoji count as two or
  // more.
  if (text.length <= MAX_TEXT_LENGTH) return text;
  throw refused("This text is too long.", `It can have up to ${MAX_TEXT_LENGTH} characters.`);
}
