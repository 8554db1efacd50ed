import { lazyComponent, scriptOnDemand } from "../core/utils/load_on_demand";

/** In the header of the console. */
export const MessagingButton = lazyComponent(() => import("./entry/messaging_button"));

/** In the rows of a class's students. */
export const MessagesShortcutButton = lazyComponent(() => import("./entry/messages_shortcut_button"));

/** Below the report about a student. */
export const MessageFamilyButton = lazyComponent(() => import("./entry/message_family_button"));

const fetchPeople = scriptOnDemand(() => import("./people/people_cache"));

type People = Awaited<ReturnType<typeof fetchPeople>>;

/** What one may start with each of them, and with their families. */
export const fetchCanMessage: People["peopleCache"]["fetchCanMessage"] = async (ids) =>
  (await fetchPeople()).peopleCache.fetchCanMessage(ids);
