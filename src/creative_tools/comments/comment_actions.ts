/*
 * Sends changes to the post's comments to the server and brings the answers back into
 * editor.comments. The requests go through settle, which turns a rejection into an error in the
 * result and reads commentsShown once the answer is there. Adding and deleting replace the whole
 * list with the one in the reply, while approving and editing patch a single comment by its id.
 */
import { runInAction } from "mobx";
import { ClientRequestError, type ApiError } from "../../core/api/api_error";
import { keyOf } from "../../core/api/deed_keys";
import { postAsUser } from "../../core/api/request_as_user";
import { getFileFromBlob } from "../../core/assets/asset_data";
import { getFileExtensionFromMimeType } from "../../core/assets/file_types";
import type { CommentsReply, ItemComment } from "../../core/records/item";
import { tell } from "../../design/dialogs/ask";
import { transcodeToMp3, type VoiceRecording } from "../../media";
import type { EditorStore } from "../editor_store";

export interface CommentActionResult {
  error?: ApiError;
  /** The panel still shows: who has closed it hears nothing more. */
  open: boolean;
}

export async function addComment(editor: EditorStore, text: string): Promise<CommentActionResult> {
  const form = { ...authorOf(editor), comment_text: text };
  return settle(editor, postAsUser<CommentsReply>("/api/item/add_comment", {}, { form }), showAll(editor));
}

export async function addAudioComment(
  editor: EditorStore,
  recording: VoiceRecording,
  durationMs: number,
): Promise<CommentActionResult> {
  // A MIME type without a known extension counts as mp3.
  const format = getFileExtensionFromMimeType(recording.mimeType) ?? "mp3";
  const body = new FormData();
  // Making the file can fail before there is a request for settle to watch. The error is wrapped
  // here, so the caller finds an ApiError in the result in this case too.
  try {
    body.append("audio_file", await fileOf(recording, format));
  } catch (error) {
    return { error: new ClientRequestError(error), open: editor.commentsShown };
  }
  // The duration goes out in whole seconds, rounded down: 7900 ms gives 7, and anything under a
  // second gives 0.
  const params = {
    ...authorOf(editor),
    type: "audio",
    audio_duration: Math.floor(durationMs / 1000),
    format,
  };
  // The key comes from the recording's own file, not from the one built for the body, so a second
  // call with the same recording hands keyOf the same object.
  const request = postAsUser<CommentsReply>("/api/item/add_comment", params, {
    body,
    key: keyOf(recording.file!),
  });
  return settle(editor, request, showAll(editor));
}

/** The phone app records in a form that can be heard everywhere. */
async function fileOf({ file, sampleRate }: VoiceRecording, format: string): Promise<File> {
  // Transcoding needs the sample rate, so a recording without one goes as it is, like m4a. The
  // recording must have its file by now: nothing checks it.
  const voice = format === "m4a" || !sampleRate ? file! : await transcodeToMp3(file!, sampleRate);
  return getFileFromBlob(voice, "audio_comment");
}

export async function approveComment(
  editor: EditorStore,
  comment: ItemComment,
): Promise<CommentActionResult> {
  const { comment_id, class_id, version } = comment;
  const item_approval_info = JSON.stringify({ item_approval_info: [{ obj_id: comment_id, version }] });
  const params = { class_id, should_sleep: "false", item_approval_info };
  // The reply isn't read. The comment is marked as approved once the request has succeeded, so a
  // failure leaves the list as it was.
  return settle(editor, postAsUser("/api/class/bulk_approve_items_v3", params), () =>
    changeComment(editor, comment_id, { is_approved: true }),
  );
}

/** Shows the new text at once, and the old one again when it isn't taken. */
export async function editComment(
  editor: EditorStore,
  { comment_id, class_id, text: oldText }: ItemComment,
  text: string,
): Promise<CommentActionResult> {
  changeComment(editor, comment_id, { text });
  const form = { comment_id, comment_text: text, class_id };
  const request = postAsUser<ItemComment>("/api/item/edit_comment", {}, { form });
  // The text is on show already, so just the new version is taken from the reply. Without it a
  // later approval of this comment would send the old one.
  const result = await settle(editor, request, ({ version }) =>
    changeComment(editor, comment_id, { version }),
  );
  // Puts back the text alone, so whatever else has changed in the comment meanwhile stays.
  if (result.error) changeComment(editor, comment_id, { text: oldText });
  return result;
}

export async function deleteComment(
  editor: EditorStore,
  { comment_id }: ItemComment,
): Promise<CommentActionResult> {
  const params = { ...authorOf(editor), comment_id };
  return settle(editor, postAsUser<CommentsReply>("/api/item/delete_comment", params), showAll(editor));
}

export function tellFailure({ uiTitle, uiMessage }: ApiError): Promise<unknown> {
  return tell({ title: uiTitle, message: uiMessage, testId: ":error-alert-ok-button", isOverWork: true });
}

/** Who speaks about which post. */
function authorOf({ host, account }: EditorStore) {
  // A post must be open in the editor. Without one this throws before settle is reached, and the
  // caller's promise rejects instead of answering with an error.
  return { item_id: host.editedItem!.item_id, user_id: account.personId ?? undefined };
}

async function settle<Reply>(
  editor: EditorStore,
  request: Promise<Reply>,
  onSuccess: (reply: Reply) => void,
): Promise<CommentActionResult> {
  let reply: Reply;
  try {
    reply = await request;
  } catch (error) {
    return { error: error as ApiError, open: editor.commentsShown };
  }
  // Stands outside the try, so that an exception while the list is updated isn't reported as a
  // failed request.
  onSuccess(reply);
  return { open: editor.commentsShown };
}

/**
 * Takes the editor first and the reply later, which makes it fit settle's onSuccess. The action is
 * needed because the reply arrives after an await, outside any action that began the call.
 */
const showAll =
  (editor: EditorStore) =>
  ({ comments }: CommentsReply): void =>
    runInAction(() => void (editor.comments = comments.objects));

/**
 * Looks the comment up in the list as it is now, which may have been replaced since the request
 * began. An id that is gone changes no comment, and a list that isn't loaded stays undefined. The
 * changed comment is a new object, so the one the caller holds keeps its old values.
 */
function changeComment(editor: EditorStore, id: string, change: Partial<ItemComment>): void {
  runInAction(() => {
    editor.comments = editor.comments?.map((comment) =>
      comment.comment_id === id ? { ...comment, ...change } : comment,
    );
  });
}
