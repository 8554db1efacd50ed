import { accountStore } from "../../../core/account/account_store";
import { isOrgAdmin, isTeacher } from "../../../core/account/roles";
import { flagStore } from "../../../core/flags/flag_store";
import { conversations } from "../../conversations/conversations";

// What the signed-in person may begin, for an `observer`.

export function canCreateAnnouncement(): boolean {
  const { authUser } = accountStore;
  return authUser !== undefined && (isTeacher(authUser) || isOrgAdmin(authUser));
}

/** Nothing as long as it isn't known. */
export function canStartNewConversation(): boolean | undefined {
  const isUpToSchool = flagStore.isOn("gc-apply-messaging-settings-to-class-group-conversations");
  return isUpToSchool ? conversations.person?.canInitiateConversations : accountStore.authUser !== undefined;
}

/** Whether the screens explain to beginners who can answer what. */
export function hasReplyEducation(): boolean {
  return flagStore.isOn("messaging-reply-education");
}
