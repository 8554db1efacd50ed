/*
 * Turns messages from the library's pages into calls on the controller. answerMessage looks the
 * action up by name, runs it with the message's parameters and sends back what it returns, under
 * the same messageId. An action that returns undefined gets no reply, so the return value decides
 * whether the page hears anything.
 */
import { writeLessonCopies, type LibraryMessage } from "../../activities";
import { bookmarkActivity } from "../../console/data/activities";
import { orTell } from "../../console/alerts/or_tell";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { t } from "../../strings";
import type { LmsLibraryController } from "./library_controller";

/** How reports call it. */
export const SCREEN = "LMSActivityLibrary";

/**
 * The message may lack parameters; answerMessage then puts {} in their place, so actions can
 * destructure them freely.
 */
type Parameters = NonNullable<LibraryMessage["parameters"]>;
type Action = (library: LmsLibraryController, parameters: Parameters) => unknown;

/** What the pages of the library may ask for within a learning platform. All else is for other places. */
const ACTIONS: Record<string, Action> = {
  goToTab: (library, { tabId }) => library.goToTab(tabId ?? ""),

  async bookmarkPrompt(library, { promptId, returnPromptObj }) {
    // Without an id there is nothing to save, and undefined means no answer.
    if (!promptId) return undefined;
    trackScreenEvent("lmsActivityLibraryPromptBookmarked", SCREEN, { promptId });
    const saved = await orTell(bookmarkActivity(promptId, null, library.classId));
    // False is an answer, unlike undefined: the waiting page learns that saving failed.
    if (!saved) return false;
    return returnPromptObj ? saved.duplicatedActivity : saved.duplicatedActivity.prompt_id;
  },

  createNewPrompt: (library) => library.createActivity(),

  // Here void drops the promise, so the action yields undefined and no reply goes out.
  sharePrompt: (library, { promptId, userPromptId }) => void library.share({ promptId, userPromptId }),

  /** An activity of a lesson goes with the lesson: that is saved first, if the teacher hasn't done so. */
  async shareContainedPrompt(library, { promptId, userPromptId, containerId }) {
    if (!promptId || !containerId) return;
    // A copy that is already known spares the saving. Otherwise the lesson is saved as part of the
    // controller's work, and sharing starts only after that has ended.
    const copyId = userPromptId ?? (await library.work.run(() => saveLesson(library, containerId, promptId)));
    if (copyId) void library.share({ promptId, userPromptId: copyId });
  },

  viewPromptDetails(library, { promptId, userPromptId }) {
    if (promptId || userPromptId) void library.showDetails({ promptId, userPromptId });
  },
};

/** Answers only where the page waits for something. */
export async function answerMessage(library: LmsLibraryController, message: LibraryMessage): Promise<void> {
  const { action, messageId, parameters = {} } = message;
  // Own keys only: an action called "toString" would otherwise find the method every object
  // inherits.
  const run = Object.hasOwn(ACTIONS, action) ? ACTIONS[action] : undefined;
  const answer = await run?.(library, parameters);
  if (answer !== undefined) library.respond(messageId, answer);
}

async function saveLesson(
  { classId }: LmsLibraryController,
  containerId: string,
  promptId: string,
): Promise<string | undefined> {
  const saved = await orTell(bookmarkActivity(containerId, null, classId));
  if (!saved) return undefined;
  const { prompt_id, contained_prompt_ids = [] } = saved.duplicatedActivity;
  // Looks for the copy that belongs to promptId among those made with the lesson. Without one the
  // lesson remains saved, but the teacher is told that sharing failed and undefined stops it.
  const copyId = writeLessonCopies(prompt_id, contained_prompt_ids, promptId);
  if (!copyId) {
    void tellFailure({
      error_title: t("ltiIntegration:activityLibrary.sharePromptFailed.title"),
      error_message: t("ltiIntegration:activityLibrary.sharePromptFailed.message"),
    });
  }
  return copyId;
}
