import { MAX_TEXT_LENGTH } from "../../src/core/records/creation_limits";
import type { CommentsReply, ItemComment } from "../../src/core/records/item";
import { isTrustedToComment, type ItemRow, type Viewer } from "../access/posts";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { newId } from "../ids";
import { allow, type Actor } from "../rights";
import { FIRST_NAME } from "../people/rows";
import type { Service } from "../service";
import { takeFiles } from "./item_files";
import { itemRow, itemRows, permittedItem, visibleItem, type CommentRow, type SeenItem } from "./items";
import { presentComment, presentItem, presentItems, readComments } from "./presenters";
import type { Scope } from "./scopes";
import { receiveVoice } from "./upload/voice";

export function addComment(request: ApiRequest<Actor>, made?: CommentsReply): Promise<CommentsReply> {
  const { personId: author_id } = request.session;
  return keepComment(request, permittedItem(request, "can_comment"), { author_id }, made);
}

/** From the class's blog as its own people read it in the app. */
export function addBlogComment(request: ApiRequest<Actor>, made?: CommentsReply): Promise<CommentsReply> {
  const writer = { author_id: request.session.personId, is_blog_comment: true };
  return keepComment(request, permittedItem(request, "can_comment"), writer, made);
}

/** Of one person on a post, and of visitors as many as may wait for a teacher: whoever opens the post gets them all. */
const MOST_COMMENTS = 200;

type Writer = Partial<Pick<CommentRow, "author_id" | "visitor_name">> & { is_blog_comment?: boolean };

/** A text as form text, or a voice recording as a file of a multipart form. */
export async function keepComment(
  request: ApiRequest,
  { item, viewer }: Pick<SeenItem, "item" | "viewer">,
  writer: Writer,
  made?: CommentsReply,
): Promise<CommentsReply> {
  const { service, db, parameters } = request;
  const isVoice = parameters.optionalText("type") === "audio";
  const text = isVoice ? undefined : commentText(request);
  const audio = isVoice ? await receiveVoice(request, item) : undefined;
  const comment_id = made?.comment_id ?? newId("comment");
  db.transaction(() => {
    if (!itemRow(db, item.item_id)) throw new ServiceError(404, "This post no longer exists.");
    // A teacher who has the first words before them doesn't approve the others.
    const before = db.get<CommentRow>("SELECT * FROM item_comment WHERE comment_id = @comment_id", {
      comment_id,
    });
    if (!made) refuseFlood(db, item, writer);
    db.put("item_comment", {
      comment_id,
      item_id: item.item_id,
      class_id: item.class_id,
      ...writer,
      text,
      audio,
      is_approved: isTrustedToComment(viewer),
      version: (before?.version ?? 0) + 1,
      create_date: service.now(),
    });
    if (audio) takeFiles(service, item.item_id, comment_id, [audio]);
  });
  const { comments, num_comments } = commentsOf(service, item, viewer);
  if (viewer.isKnown || isTrustedToComment(viewer)) return { comments, num_comments, comment_id };
  // Neither blogs nor devices that a class shares show what waits, but whoever wrote it must see that it has arrived.
  const name = viewer.relation === "public" ? FIRST_NAME : undefined;
  const [written] = findComments(service, [comment_id], () => viewer, name);
  const objects = [...comments.objects, written!];
  return { comments: { objects }, num_comments: num_comments + 1, comment_id };
}

function refuseFlood(db: Database, { item_id }: ItemRow, { author_id }: Writer): void {
  const count = db.count(
    `SELECT count(*) FROM item_comment
     WHERE item_id = @item_id AND author_id IS @author_id AND (author_id IS NOT NULL OR NOT is_approved)`,
    { item_id, author_id },
  );
  if (count < MOST_COMMENTS) return;
  throw author_id
    ? new ServiceError(400, "You have written very much here.", "Please go on with another post.")
    : new ServiceError(
        400,
        "Many comments wait here already.",
        "Please try again when the teacher has read them.",
      );
}

export function editComment(request: ApiRequest<Actor>): ItemComment {
  const { service, db } = request;
  const { comment, item, viewer } = requestedComment(request);
  allow(comment.permissions.can_edit_comment);
  db.run(
    `UPDATE item_comment SET text = @text, version = version + 1, is_approved = @isApproved
     WHERE comment_id = @id`,
    { id: comment.comment_id, text: commentText(request), isApproved: isTrustedToComment(viewer) },
  );
  const { comments } = commentsOf(service, item, viewer);
  return comments.objects.find(({ comment_id }) => comment_id === comment.comment_id)!;
}

export function deleteComment(request: ApiRequest<Actor>): CommentsReply {
  const { service, db } = request;
  const { comment, item, viewer } = requestedComment(request);
  allow(comment.permissions.can_delete_comment);
  db.remove("item_comment", { comment_id: comment.comment_id });
  return commentsOf(service, item, viewer);
}

/** The comment as the person sees it, with what they may do with it. */
export function requestedComment(request: ApiRequest<Actor>) {
  const { service, db, parameters } = request;
  const row = db.get<CommentRow>("SELECT * FROM item_comment WHERE comment_id = @id", {
    id: parameters.text("comment_id"),
  });
  if (!row) throw new ServiceError(404, "This comment no longer exists.");
  const { item, viewer } = visibleItem(request, row.item_id);
  const { comments } = commentsOf(service, item, viewer);
  const comment = comments.objects.find(({ comment_id }) => comment_id === row.comment_id);
  allow(comment !== undefined);
  return { comment, item, viewer };
}

function commentsOf(service: Service, item: ItemRow, viewer: Viewer): CommentsReply {
  const { comments, num_comments } = presentItem(service, item, viewer);
  return { comments, num_comments };
}

function commentText({ parameters }: ApiRequest): string {
  const text = parameters.typed("comment_text") ?? "";
  if (!text) throw new ServiceError(400, "A valid comment must contain at least 1 character.");
  return text.slice(0, MAX_TEXT_LENGTH);
}

/** Comments by their ids, each with the post that it stands under. */
export function findComments(
  service: Service,
  ids: string[],
  viewerOf: Scope["viewerOf"],
  name?: string,
): ItemComment[] {
  const rows = readComments(service, ids, name);
  const items = itemRows(
    service.db,
    rows.map(({ item_id }) => item_id),
  );
  const posts = new Map(presentItems(service, items, viewerOf).map((item) => [item.item_id, item]));
  return rows.map((row) => {
    const { item_id, class_id, main_image_resize_key, people_tags } = posts.get(row.item_id)!;
    return {
      ...presentComment(service, viewerOf(row), row.class_id, row),
      item: { item_id, class_id, main_image_resize_key, people_tags },
    };
  });
}
