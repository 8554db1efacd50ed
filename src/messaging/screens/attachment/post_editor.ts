import { accountStore } from "../../../core/account/account_store";
import { queryPreservingHistory } from "../../../core/routing/history";
import { addSearchParam, deleteSearchParam, getReturnRefQuery } from "../../../core/routing/routing_utils";
import { tabStorage } from "../../../core/store/tab_storage";
import { offlineWords, tellFailure } from "../../../design/dialogs/tell_failure";
import { draftOf, type Draft } from "../../drafts/draft";
import { stepBack } from "../frame/menu_route";

/** Says for which composer the editor makes a post. Any link can bring an `itemId`, of any post. */
const MAKING_FOR = "messaging:makingPostFor";

const placeOf = (conversationId: string, messageId = "") => `${conversationId} ${messageId}`;

/** The editor belongs to the console. It leads back here, with the post if there is one. */
export function makePost(conversationId: string, messageId?: string): void {
  if (!navigator.onLine) return void tellFailure(offlineWords());
  tabStorage.set(MAKING_FOR, placeOf(conversationId, messageId));
  // It is for those who stand above a new message now, whatever another tab begins meanwhile.
  draftOf(conversationId, messageId).write({});
  openEditor("/item/new/message");
}

export function editPost(draft: Draft): void {
  if (!navigator.onLine) return void tellFailure(offlineWords());
  const { itemId = "" } = draft;
  // Should the message be removed meanwhile, nobody looks any more whether its post comes back changed.
  draft.write({ original: undefined });
  const personId = accountStore.authUser?.person_id ?? "";
  openEditor(`/item/${encodeURIComponent(itemId)}/edit/user/${encodeURIComponent(personId)}`);
}

function openEditor(path: string): void {
  const { location } = queryPreservingHistory;
  queryPreservingHistory.replace({
    ...addSearchParam(location, "attachingItem", "true"),
    state: { leadsToEditor: true },
  });
  queryPreservingHistory.push({ pathname: "/", hash: `#${path}${getReturnRefQuery()}` });
}

/**
 * Back from the editor: the new post, if there is one, joins the message for which it was made. Tells whether somebody has come
 * back to this conversation, with a post or without.
 */
export function takeMadePost(conversationId: string): boolean {
  const { location } = queryPreservingHistory;
  const search = new URLSearchParams(location.search);
  const itemId = search.get("itemId");
  const place = tabStorage.get(MAKING_FOR);
  tabStorage.remove(MAKING_FOR);
  if (itemId) queryPreservingHistory.replace(deleteSearchParam(location, "itemId"));
  const [madeFor, messageId] = place?.split(" ") ?? [];
  if (madeFor !== conversationId) return false;
  if (itemId) {
    // Another tab may have ended the edit meanwhile, and nobody would find the post in it.
    const isEdited = draftOf(conversationId).editingMessageId === messageId;
    draftOf(conversationId, isEdited ? messageId : undefined).write({ itemId, itemEditCount: -1 });
  }
  return search.has("attachingItem");
}

/** Whether somebody comes back from the editor, and finds the list as it was. Asked once, when the screen opens. */
export function comesFromEditor(): boolean {
  const { search, state } = queryPreservingHistory.location;
  const isBack = new URLSearchParams(search).get("attachingItem") !== null;
  const tidy = () => {
    const { location } = queryPreservingHistory;
    queryPreservingHistory.replace({ ...deleteSearchParam(location, "attachingItem"), state: null });
  };
  if (!isBack) return false;
  // The editor has led on to the conversation from which it was opened: there it would be twice, and one Back do nothing.
  if ((state as { leadsToEditor?: boolean } | null)?.leadsToEditor) tidy();
  else void stepBack().then(tidy);
  return true;
}
