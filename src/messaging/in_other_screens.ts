import { consoleElement } from "../console/elements/console_element";
import { lazyComponent } from "../core/utils/load_on_demand";

/** In the header of the console. */
export const MessagingButton = lazyComponent(() => import("./entry/messaging_button"));

/** In the rows of a class's students. */
export const MessagesShortcut = consoleElement("MessagesShortcut", () => import("./entry/messages_shortcut"));

/** Below the report about a student. */
export const MessageFamilyButton = lazyComponent(() => import("./entry/message_family_button"));
