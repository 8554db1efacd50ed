import { ask } from "../design/dialogs/ask";

// What several screens ask before they remove an activity. True when the teacher agrees.

/** What somebody has written themselves, and shared with nobody, is gone with it. */
export function confirmRemovalFromLibrary(isOnlyOne = false): Promise<boolean> {
  const message =
    "Are you sure you want to remove this activity from your Library? Copies you've shared to classes won't be affected.";
  return ask({
    title: "Remove from My Library?",
    message: isOnlyOne ? `${message} It is in no other library, so it will be deleted.` : message,
    ok: "Remove",
    tone: "DANGER",
    testId: ":remove-from-library-btn",
  });
}

export function confirmDeletionFromLibrary(): Promise<boolean> {
  return ask({
    title: "Delete Activity?",
    message:
      "Are you sure you want to delete this activity? Copies you've shared to classes won't be affected.",
    ok: "Delete",
    tone: "DANGER",
  });
}

export function confirmDeletionFromClass(): Promise<boolean> {
  return ask({
    title: "Delete Activity from Class?",
    message: "Deleting will delete this activity from this class. It will not be deleted from your library.",
    ok: "Delete",
    tone: "DANGER",
  });
}
