/*
 * Finds out whom a conversation reaches, and asks peopleCache for the people who are on the
 * screen.
 */
import { useEffect } from "react";
import { accountStore } from "../../../core/account/account_store";
import { useOnlineStatus } from "../../../core/network/use_online_status";
import { classRoleMemberIds } from "../../conversations/conversation_utils";
import type { ConversationRecord } from "../../graphql/records";
import { peopleCache } from "../../people/people_cache";

/** Everybody whom the conversation reaches, once and without the signed-in person. */
export function collectConversationPersonIds(conversation: ConversationRecord, limit = Infinity): string[] {
  // Either connection may be missing and then adds nobody. The set keeps a person who is listed
  // directly and through a class from counting twice.
  const { peopleConnection, classesConnection } = conversation;
  const ids = new Set(peopleConnection?.edges.map(({ personId }) => personId));
  for (const edge of classesConnection?.edges ?? []) {
    for (const role of edge.roles) {
      for (const id of classRoleMemberIds(edge.class, role)) ids.add(id);
    }
  }
  // Removed before the cut, so the limit counts other people only: from me, A and B, a limit of 2
  // leaves A and B.
  ids.delete(accountStore.authUser?.person_id ?? "");
  return [...ids].slice(0, limit);
}

/** Names and relationships of those who stand on the screen. */
export function usePeopleOnShow(personIds: readonly string[]): void {
  // A string compares by value, so a new array with the same ids in the same order causes no new
  // request. Ids must not contain spaces, as the effect splits the key at them. Coming back online
  // runs it again.
  const key = [...new Set(personIds)].join(" ");
  const isOnline = useOnlineStatus();
  useEffect(() => {
    if (key && isOnline) void peopleCache.updateBasicPeopleCache(key.split(" "));
  }, [key, isOnline]);
}
