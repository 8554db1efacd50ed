import { dialog } from "../../design/dialogs/open_dialog";

/** For a class that shares a device: nobody could say whose messages these are. */
export const openMessagesUnavailable = dialog(() => import("./messages_unavailable"), {
  name: "messagesUnavailable",
  maxWidth: "xs",
  fullWidth: true,
  closesOnBackdrop: true,
});
