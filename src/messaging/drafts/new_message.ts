import { tabStorage } from "../../core/store/tab_storage";
import type { DraftContent, Recipients } from "./draft";
import { hasMessage, newMessagesApart } from "./draft_storage";

/** Whose it is; of which conversation, or of a new one; of a message that is edited, or the place apart of a new one. */
export type Scope = readonly [personId: string, conversationId: string, messageId?: string];

/** As long as it is open, a tab knows where the one is that somebody has written in it. */
const noteOf = ([personId, draftId]: Scope) => `messaging:ownNewMessage:${personId}:${draftId}`;

/**
 * After a reload a tab finds its own one, any other that which all tabs show. One that was kept apart for a tab which is closed by
 * now is found as soon as there is no other.
 */
export function findNewMessage(scope: Scope): { scope: Scope; isOwn: boolean } {
  const [personId, draftId] = scope;
  const note = tabStorage.get(noteOf(scope));
  const apart = newMessagesApart(personId, draftId);
  const place = apart.find((one) => one === note) ?? (hasMessage(personId, draftId) ? "" : (apart[0] ?? ""));
  return { scope: [personId, draftId, place], isOwn: place === note };
}

export function noteOwnMessage(scope: Scope): void {
  tabStorage.set(noteOf(scope), scope[2] ?? "");
}

export function moveApart([personId, draftId]: Scope): Scope {
  const scope: Scope = [personId, draftId, crypto.randomUUID()];
  noteOwnMessage(scope);
  return scope;
}

/** It is sent or thrown away. Answers where the next one is. */
export function leaveOwnMessage(scope: Scope): Scope {
  tabStorage.remove(noteOf(scope));
  return [scope[0], scope[1]];
}

/** Whether a new message is still the one that was left: to the same people, if any were chosen, and with most of its words. */
export function isSameMessage(
  left: DraftContent,
  { text = "", ...recipients }: Partial<DraftContent>,
): boolean {
  const people = reachOf(left);
  if (people && people !== reachOf(recipients)) return false;
  const words = left.text.split(/\s+/).filter(Boolean);
  return !words.length || words.filter((word) => text.includes(word)).length > words.length / 2;
}

/** Whom it reaches, in whatever order they were chosen. Nobody is an empty text. */
export function reachOf({ personRecipients = [], classRoleKeyRecipients = [] }: Partial<Recipients>): string {
  const classes = classRoleKeyRecipients.map(({ classFilter, role }) => `${classFilter.id} ${role}`);
  return [...personRecipients.map(({ id }) => id), ...classes].sort().join();
}
