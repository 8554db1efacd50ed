/*
 * Carries out what the library's pages ask of the console. answerPages puts a handler on window,
 * and answerMessage looks up the message's action in a table, checks the parameter it needs, runs
 * it and sends the result back under the message's id. Actions work through the controller, the
 * shared libraryLocations and libraryNews, or dialogs and menus. An action not in the table leads
 * to a prompt to update the app or refresh the browser.
 */
import { addSeenFeatureNux } from "../../console/account/seen_hints";
import { orTell } from "../../console/alerts/or_tell";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { buildSettings } from "../../core/build_settings";
import { isAndroidWebviewApp, isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { tell, withSpinner } from "../../design/dialogs/ask";
import { openItemModal } from "../../journal";
import { confirmRemovalFromLibrary } from "../confirmations";
import { openEditorialSettings } from "../dialogs";
import { copyAndEdit, createCollection, unbookmarkActivity } from "../library_requests";
import { bookmarkActivity, getActivityById } from "../../console/data/activities";
import type { LibraryController } from "./library_controller";
import { libraryFrame, relatedFrame, type LibraryMessage, type PageParameters } from "./frame";
import { libraryLocations } from "./locations";
import { libraryNews } from "./news";
import { openCollectionMenu, openCollectionPicker, openLessonRowMenu, openProfileMenu } from "./page_menus";
import { share, shareContained } from "./sharing";
import { watchPage } from "./watch_page";

interface Deed {
  library: LibraryController;
  parameters: PageParameters;
  message: LibraryMessage;
}

/** What comes back is the page's answer; nothing for what has none, or was cancelled. */
type Action = (deed: Deed) => unknown;

/**
 * "needs" names the one parameter without which a message is dropped unanswered; an empty string
 * counts as missing. The non-null assertions in the run functions rest on that check, so removing
 * a "needs" means handling the absent value in run.
 */
const ACTIONS: Record<string, { needs?: keyof PageParameters; run: Action }> = {
  viewPromptDetails: {
    run: ({ library, parameters: { promptId, userPromptId } }) => library.showDetails(promptId, userPromptId),
  },
  createNewPrompt: { run: () => classService.goToCreateActivity() },

  bookmarkPrompt: {
    needs: "promptId",
    // Answers false when saving fails, otherwise the new copy's prompt_id, or the whole copy if
    // the page set returnPromptObj. Earlier news is hidden first, so it doesn't stand there during
    // the request or after a failure.
    async run({ library, parameters: { promptId, showSpinner, returnPromptObj } }) {
      libraryNews.hide();
      const request = bookmarkActivity(promptId!, null, library.classId);
      const saved = await orTell(showSpinner ? withSpinner("Saving...", request) : request);
      if (!saved) return false;
      libraryLocations.keepInfo(saved.libraryInfo);
      libraryNews.show({ kind: "saved", activity: saved.duplicatedActivity });
      return returnPromptObj ? saved.duplicatedActivity : saved.duplicatedActivity.prompt_id;
    },
  },
  removePromptFromMyLibrary: {
    needs: "userPromptId",
    async run({ library, parameters: { userPromptId, collectionUrl, currentUrl } }) {
      // Cancelling gives undefined, so the page hears nothing, whereas a failed request answers
      // false.
      if (!(await confirmRemovalFromLibrary())) return undefined;
      const isHere = watchPage();
      const info = await orTell(withSpinner("Removing…", unbookmarkActivity(userPromptId!)));
      if (!info) return false;
      libraryNews.hide();
      libraryLocations.keepInfo(info);
      library.tellOfRemoval(userPromptId!);
      // The removal has succeeded by now, so the page is told true either way; isHere() only
      // decides whether to navigate as well.
      if (!isHere()) return true;
      // The last path segment names the product: "kivora/product/abc" opens the library with
      // product "abc".
      if (collectionUrl) libraryLocations.open({ product: collectionUrl.split("/").at(-1) });
      else if (!currentUrl) navService.goBack();
      return true;
    },
  },

  showCollectionPickerForPrompt: {
    needs: "userPromptId",
    // "void" discards the promise, so run returns undefined at once and no answer is sent for this
    // message.
    run: ({ library, parameters }) => void openCollectionPicker(library, parameters.userPromptId!),
  },
  viewCollectionMenu: {
    needs: "promptCollectionId",
    run: ({ library, message }) => openCollectionMenu(library, message),
  },
  createNewCollection: {
    needs: "collectionName",
    // A failure must become false here, since an undefined result would send no answer at all.
    run: async ({ parameters }) =>
      (await orTell(withSpinner(undefined, createCollection(parameters.collectionName!)))) ?? false,
  },
  viewPublicProfileMenu: {
    needs: "publicProfileId",
    run: ({ message }) => openProfileMenu(message, true),
  },
  viewOtherUserPublicProfileMenu: {
    needs: "publicProfileId",
    run: ({ message }) => openProfileMenu(message, false),
  },

  goToTab: {
    run: ({ parameters }) => libraryLocations.goToTabWithDefaultGrade(parameters.tabId ?? ""),
  },
  followAddress: { run: ({ library }) => library.followPage() },
  goToPublicProfile: {
    needs: "publicProfilePath",
    run: ({ library, parameters }) => library.goToPage(parameters.publicProfilePath!),
  },
  goToLessonDetails: {
    // With tab set to "school", getCurrentTabId assigns a premium_activity address to the kivora
    // tab; without it, to my_library.
    run: ({ parameters }) =>
      libraryLocations.open({ premium_activity: parameters.promptId, tab: "school", path: "community" }),
  },

  sharePrompt: { run: ({ parameters }) => void share(parameters) },
  shareContainedPrompt: { run: ({ parameters }) => void shareContained(parameters) },
  viewLessonContainerRowMenu: {
    needs: "promptId",
    run({ library, message }) {
      // Removal from the menu re-enters answerMessage with the same messageId, so its result
      // answers the page's original message. The removal's own "needs" applies too: without a
      // userPromptId nothing happens.
      const remove = () => answerMessage(library, { ...message, action: "removePromptFromMyLibrary" });
      openLessonRowMenu(library, message, () => void remove());
    },
  },

  openItemModal: {
    needs: "itemId",
    run({ parameters }) {
      openItemModal(parameters.itemId!);
      return true;
    },
  },
  openItemModalWithTitle: {
    needs: "itemId",
    run({ library, parameters: { itemId, promptId, promptTitle } }) {
      const canPresent = flagStore.isOn("kivora-lessons-present-with-creative-tools");
      // Presenting needs both the flag and a promptId, and answers true. Otherwise the item opens
      // in a modal and the page gets no answer.
      if (canPresent && promptId) {
        library.presentation.enter(promptId);
        return true;
      }
      openItemModal(itemId!, { promptTitle });
      return undefined;
    },
  },
  openItemModalForPreview: {
    needs: "promptId",
    run: ({ library, parameters }) => void library.presentation.preview(parameters),
  },

  editPrompt: {
    needs: "userPromptId",
    async run({ library, parameters }) {
      const activity = await orTell(withSpinner(undefined, getActivityById(parameters.userPromptId!)));
      // The answer waits until the controller calls finish, so the page's request stays open for
      // as long as the editing lasts.
      return activity ? new Promise((finish) => library.edit(activity, finish)) : false;
    },
  },
  copyAndEditPrompt: {
    async run({ library, parameters: { libraryPromptId, userPromptId } }) {
      // Either id will do, which one "needs" entry cannot express, so the check is made here. A
      // userPromptId wins if both are given, and the second argument of copyAndEdit is true only
      // when the source is the libraryPromptId.
      const sourceId = userPromptId ?? libraryPromptId;
      if (!sourceId) return false;
      const isHere = watchPage();
      const copy = await orTell(withSpinner("Copying...", copyAndEdit(sourceId, !userPromptId)));
      // The editor is not opened if the copying failed or isHere() says no once it is done; the
      // page gets false in both cases.
      if (!copy || !isHere()) return false;
      const isSaved = await new Promise<boolean>((finish) => library.edit(copy, finish));
      // Gives false if the editing ended unsaved, otherwise the copy's id.
      return isSaved && copy.prompt_id;
    },
  },
  manageEditorialSettings: {
    needs: "userPromptId",
    async run({ parameters }) {
      const activity = await orTell(withSpinner(undefined, getActivityById(parameters.userPromptId!)));
      // The dialog's result matters only as defined or not: undefined answers false, anything else
      // true.
      return activity ? (await openEditorialSettings({ activity }).result) !== undefined : false;
    },
  },
  dismissLessonsPreviewBanner: { run: () => addSeenFeatureNux("LESSONS_PREVIEW") },
};

/** Does what the pages ask for, until the function that this answers is called. */
export function answerPages(library: LibraryController): () => void {
  // There is one handler per window, so a later call replaces an earlier one, and the returned
  // function deletes whichever is set. Undo the old one before installing another.
  window.processPromptLibraryMessage = (message) => answerMessage(library, message);
  window.isMobileWebviewApp = isMobileWebviewApp();
  return () => delete window.processPromptLibraryMessage;
}

async function answerMessage(library: LibraryController, message: LibraryMessage): Promise<void> {
  const { action, messageId, parameters = {} } = message;
  // Looking only at own keys keeps an action such as "toString" from finding a method inherited
  // from Object.prototype; it is treated as unknown instead.
  const known = Object.hasOwn(ACTIONS, action) ? ACTIONS[action] : undefined;
  if (!known) {
    await askToUpdate(message);
    return;
  }
  if (known.needs && !parameters[known.needs]) return;
  const answer = await known.run({ library, parameters, message });
  // Undefined means no answer, while false is a real one and is sent.
  if (answer === undefined) return;
  // The result is offered to both frames under the same messageId. A frame without a bridge is
  // skipped, which matters because actions may take long.
  libraryFrame.bridge?.respond(messageId, answer);
  relatedFrame.bridge?.respond(messageId, answer);
}

/** The page is newer than the console around it. */
async function askToUpdate(message: LibraryMessage): Promise<void> {
  loggingService.warn("Activity library controller received unknown message", { message });
  const isApp = isMobileWebviewApp();
  await tell({
    title: "Update Kivora",
    message: isApp
      ? "Please update the Kivora app to continue."
      : "Please refresh your browser and try again.",
    ok: isApp ? "Update" : "Refresh",
  });
  const { appStoreUrl, googlePlayUrl } = buildSettings.phoneApp;
  // Reached only once the dialog has settled. In the app, the store link for the platform is
  // opened; in a browser, the page reloads.
  if (isApp) openURLInNewWindow(isAndroidWebviewApp() ? googlePlayUrl : appStoreUrl);
  else window.location.reload();
}
