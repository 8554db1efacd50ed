/*
 * Asks the shared flag store whether a messaging feature is on, and accepts only names from a
 * closed union, so a misspelt flag fails to compile.
 */
import { flagStore } from "../core/flags/flag_store";

/** What the service may switch off in messaging. */
type MessagingFlag =
  | "allow-manual-closing-of-conversations"
  | "announcement-reply-snippet-v2"
  | "gc-apply-messaging-settings-to-class-group-conversations"
  | "gc-indicate-users-cannot-view-conversation"
  | "gc-relationship-context-show-multiple-children"
  | "messaging-gc-context-visual-improvements"
  | "messaging-gc-relationship-context-refactor"
  | "messaging-gc-welcome-message"
  | "messaging-reply-education"
  | "show-more-related-people-on-search"
  | "suggested-recipients-for-families"
  | "teacher-office-hours-banner";

/** Not before the flags have come. */
export function isOn(flag: MessagingFlag): boolean {
  // Only a strict `true` counts, so undefined or a value of another kind reads as off.
  return flagStore.variation(flag) === true;
}
