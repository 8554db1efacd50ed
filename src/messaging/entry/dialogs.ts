import { dialog } from "../../design/dialogs/open_dialog";

/** For a class that shares a device: nobody could say whose messages these are. */
export const openMessagesUnavailable = dialog(() => import("./messages_unavailable"), {
  name: "messagesUnavailable",
  maxWidth: "xs",
  closesOnBackdrop: true,
});

/** Resolves to those who were kept, or to nothing. */
export const openChooseRecipients = dialog(() => import("./choose_recipients_dialog"), {
  name: "chooseRecipients",
  fillsPhones: true,
});
