import type { Activity } from "../core/records/activity";
import { ActivityLibraryAudience } from "../core/records/enums";
import { ask } from "../design/dialogs/ask";

// What several screens ask before they remove an activity, and what goes with it. True when the teacher agrees.

const LINKS_END = "links to it that you have sent will stop working.";

/**
 * What teachers have written themselves stays with those who have it, too, and else is gone. A list only knows that it
 * shows their copy of somebody else's.
 */
export function confirmRemovalFromLibrary(activity?: Activity): Promise<boolean> {
  const message =
    "Are you sure you want to remove this activity from your Library? Copies you've shared to classes won't be affected.";
  const isInOthers = (activity?.library_audiences?.objects.length ?? 1) > 1;
  const end = activity?.permissions?.can_delete
    ? "It is in no other library, so it will be deleted"
    : "Any changes you have made to it will be lost";
  return ask({
    title: "Remove from My Library?",
    message: isInOthers ? message : `${message} ${end}, and ${LINKS_END}`,
    ok: "Remove",
    tone: "DANGER",
    testId: ":remove-from-library-btn",
  });
}

export function confirmDeletionFromLibrary({ library_audiences }: Activity): Promise<boolean> {
  const places: string[] = ["author", ActivityLibraryAudience.COMMUNITY_SUBMISSION_QUEUE];
  const isInOthers = library_audiences?.objects.some((place) => !places.includes(place));
  const end = isInOthers ? "It will leave the other libraries that have it, and" : "But";
  return ask({
    title: "Delete Activity?",
    message: `Are you sure you want to delete this activity? Copies you've shared to classes won't be affected. ${end} ${LINKS_END}`,
    ok: "Delete",
    tone: "DANGER",
  });
}

export function confirmDeletionFromClass({ is_from_lms_session }: Activity): Promise<boolean> {
  const message =
    "Deleting will delete this activity from this class, with the changes made to it here. If it is in your library, too, it will not be deleted there.";
  return ask({
    title: "Delete Activity from Class?",
    message: is_from_lms_session
      ? `${message} Students can't open it in your learning platform any more then.`
      : message,
    ok: "Delete",
    tone: "DANGER",
  });
}
