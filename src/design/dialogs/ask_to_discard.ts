import { choose } from "./ask";

const IS_SURE = { message: "Are you sure you want to delete what you have begun?" };

/** One press must not cost anybody six pages. Nothing is answered when the page takes the question away. */
export const askToDiscard = (question: { title?: string; message: string } = IS_SURE) =>
  choose(
    { ...question, onEscape: "cancel" },
    {
      cancel: { text: "Cancel", tone: "CANCEL", autoFocus: true },
      delete: { text: "Delete", tone: "DANGER" },
    },
  );
