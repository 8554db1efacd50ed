import { dialog } from "../../design/dialogs/open_dialog";

/** What staff keep about a school for each other. Closes with the note as it now is. */
export const openInternalNotes = dialog(() => import("./internal_notes_dialog"), {
  name: "internalNotes",
  maxWidth: "sm",
  closesOnEscape: false,
});
