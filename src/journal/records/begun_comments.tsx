import { useState, type ReactNode } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { AudioPlayer } from "../../console/elements/audio_player";
import { accountStore } from "../../core/account/account_store";
import { useUnmount } from "../../core/utils/use_unmount";
import { choose } from "../../design/dialogs/ask";
import { allBegunWords } from "./begun_words";
import { COMMENT_ENDPOINTS, newComment } from "./comments";
import { loadItem } from "./load_item";
import { posts } from "./posts";
import { begunVoices, sendVoice, voicePlace } from "./voice_comments";
import { voiceDraftFor } from "./voice_draft";

interface BegunComment {
  shown: ReactNode;
  /** False when it hasn't arrived, and its author has been told why. */
  send: () => Promise<boolean>;
}

/**
 * A post leaves its list when it is approved, and with it what the teacher has begun to say there, by text or voice: do they want to
 * send that, too? If not, it stays in its field. False when they turn back.
 */
export async function offerToSendBegunComments(itemIds: readonly string[]): Promise<boolean> {
  const begun = (await Promise.all(itemIds.map(findBegunComments))).flat();
  if (!begun.length) return true;
  const title =
    begun.length > 1
      ? `${begun.length} of your comments haven't been posted yet.`
      : "Your comment hasn't been posted yet.";
  const answer = await choose(
    { title, message: begun.map(({ shown }) => shown), onEscape: "stay" },
    {
      stay: undefined,
      approve: { text: "Only Approve", tone: "CANCEL" },
      post: { text: "Post and Approve", tone: "SUCCESS", autoFocus: true },
    },
  );
  if (answer !== "post") return answer === "approve";
  for (const { send } of begun) if (!(await send())) return false;
  return true;
}

async function findBegunComments(itemId: string): Promise<BegunComment[]> {
  const { currentUser, personId } = accountStore;
  if (!currentUser || !personId) return [];
  const endpoint = COMMENT_ENDPOINTS.journal;
  const isBegun = allBegunWords(personId).some(
    ({ isNote, id, ...words }) => !isNote && !id && words.itemId === itemId,
  );
  const known = posts.find(itemId);
  // What is on its way arrives by itself, and holds up no approval.
  const isSent = known && voiceDraftFor(endpoint, known, personId).isBusy;
  const voice = isSent
    ? undefined
    : await begunVoices.get(personId, voicePlace(endpoint, itemId)).catch(() => undefined);
  if (!isBegun && !voice) return [];
  // It may stand further down in the list than anybody has been.
  const post = known ?? (await loadItem(itemId).catch(() => undefined));
  if (!post) return [];
  const begun: BegunComment[] = [];
  const draft = newComment(post, currentUser);
  if (draft.canSend) begun.push({ shown: <p key={itemId}>{draft.text}</p>, send: draft.send });
  if (voice) {
    const send = async () =>
      Boolean(await orTell(sendVoice(endpoint, post, { user_id: personId }, voice, personId)));
    begun.push({ shown: <Voice key={`voice ${itemId}`} file={voice.audioFile} />, send });
  }
  return begun;
}

function Voice({ file }: { file: Blob }) {
  const [url] = useState(() => URL.createObjectURL(file));
  useUnmount(() => URL.revokeObjectURL(url));
  return <AudioPlayer audio={url} />;
}
