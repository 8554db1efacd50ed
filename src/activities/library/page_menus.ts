/*
 * Builds the dropdown menus for collections, profiles and lesson rows in the library, and carries
 * out what is picked from them. A message from the frame brings the place of the press and the ids
 * that decide which entries appear. The entries open dialogs or send requests when they are
 * clicked, not when the menu opens. What comes of them goes back to the frame, through its bridge
 * or a reload, or to the library's news, details and address.
 */
import { orTell } from "../../console/alerts/or_tell";
import { openFixedDropdownModal, type FixedDropdownEntry } from "../../console/dialogs/fixed_dropdown";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import { ask, withSpinner } from "../../design/dialogs/ask";
import {
  openEditorialSettings,
  openCollections,
  openCollectionEditor,
  openProfileEditor,
  openLessonCopyDialog,
  openLink,
} from "../dialogs";
import { removeFromSchoolLibrary, schoolRemovalTitle } from "./deeds";
import { getActivityById } from "../../console/data/activities";
import { loadForEditing } from "../load_for_editing";
import { libraryFrame, type LibraryMessage, type PageParameters } from "./frame";
import type { LibraryController } from "./library_controller";
import { libraryLocations } from "./locations";
import { libraryNews } from "./news";
import { saveLesson, share } from "./sharing";
import { watchPage } from "./watch_page";

/** Below the control in the frame that was pressed. */
function openMenu(entries: FixedDropdownEntry[], { x = 0, y = 0 }: LibraryMessage): void {
  // The message counts from the frame's corner, the dropdown from the window's top and right
  // edges. In a window 1200 wide with the frame 60 from the top, a press at x 1150, y 40 gives
  // right 50 and top 100. An x beyond the window's width gives 0, not a negative distance.
  openFixedDropdownModal(entries, { right: Math.max(window.innerWidth - x, 0), top: y + libraryFrame.top });
}

/** For those who aren't signed in, too. */
function publicAddress(): string {
  // The route is what follows the first "#", so the address must have one: "#/activities/library"
  // becomes "/class_app_redirect/activities/library" on the same origin.
  return `${window.location.origin}/class_app_redirect${router.location.absoluteUrl.split("#")[1]}`;
}

/**
 * Needs the id of the teacher's own copy, not the library's id. A dialog closed without a result
 * changes nothing.
 */
export async function openCollectionPicker(library: LibraryController, userPromptId: string): Promise<void> {
  const pick = await openCollections({ promptId: userPromptId }).result;
  if (!pick) return;
  const { addedCollection, removedCollection, promptCollections } = pick;
  // Both calls stand behind a check of their argument, which the non-null assertion rests on.
  const idOf = (collection: typeof addedCollection) => collection!.prompt_collection_id;
  if (addedCollection) {
    libraryNews.show({ kind: "addedToCollection", collection: addedCollection });
    libraryFrame.bridge?.promptWasAddedToCollection(userPromptId, idOf(addedCollection));
  } else if (removedCollection) {
    libraryNews.hide();
    libraryFrame.bridge?.promptWasRemovedFromCollection(userPromptId, idOf(removedCollection));
  }
  // The details may show another activity, or none, so they take the new list only if they are
  // about this one.
  if (library.details?.prompt_id === userPromptId)
    library.changeDetails({ collections: { objects: promptCollections } });
}

export function openCollectionMenu(library: LibraryController, message: LibraryMessage): void {
  const { promptCollectionId, isOwner, universalLink } = message.parameters!;
  const edit = async () => {
    if (await openCollectionEditor({ collectionId: promptCollectionId! }).result) libraryFrame.reload();
  };
  const entries: FixedDropdownEntry[] = isOwner
    ? [
        { text: "Edit Collection", onClickFn: () => void edit() },
        {
          text: "Delete Collection",
          isDangerAction: true,
          // Runs only for owners, whose message must carry the collection's id.
          onClickFn: () => void removeCollection(library, promptCollectionId!),
        },
      ]
    : [
        {
          text: "Share Collection",
          onClickFn: () => void openLink({ url: universalLink ?? publicAddress(), kind: "Collection" }),
        },
      ];
  openMenu(entries, message);
}

/**
 * Asks first, then deletes. The news and the frame hear of a deletion even if the teacher has
 * moved on meanwhile; only the change of page depends on where they are.
 */
async function removeCollection(library: LibraryController, prompt_collection_id: string): Promise<void> {
  const isSure = await ask({
    title: "Delete Collection",
    message: "Are you sure you want to delete this collection?",
    ok: "Delete",
    tone: "DANGER",
  });
  if (!isSure) return;
  // Taken before the request goes out, so that the check after it compares with the page on which
  // the deletion was confirmed.
  const isHere = watchPage();
  const request = post("/api/prompt/collection/delete", { prompt_collection_id });
  if (!(await orTell(withSpinner("Deleting...", request)))) return;
  libraryNews.hide();
  libraryFrame.bridge?.collectionWasDeleted();
  if (!isHere()) return;
  const tabs = libraryLocations.info?.tabs.objects ?? [];
  // The deleted collection's page can't stay open. A tab whose name begins with "My Library" comes
  // first, then the first tab, and without tabs the way back.
  const home = tabs.find(({ display_name }) => display_name.startsWith("My Library")) ?? tabs[0];
  if (home) library.goToPage(home.page_path);
  else navService.goBack();
}

export function openProfileMenu(message: LibraryMessage, isOwn: boolean): void {
  const edit = async () => {
    if (await openProfileEditor({ profileId: message.parameters!.publicProfileId! }).result)
      libraryFrame.reload();
  };
  openMenu(
    [
      ...(isOwn ? [{ text: "Edit My Profile", onClickFn: () => void edit() }] : []),
      {
        text: `Share ${isOwn ? "My" : "Author"} Profile`,
        onClickFn: () => void openLink({ url: publicAddress(), kind: "Author Profile" }),
      },
    ],
    message,
  );
}

/** For a lesson, or for one of its activities. */
export function openLessonRowMenu(
  library: LibraryController,
  message: LibraryMessage,
  remove: () => void,
): void {
  const parameters = message.parameters!;
  const { promptId, containerId, showEditorialSettingsOption } = parameters;
  // A lesson's row names itself as its container: "a" in "a" gets the lesson's entries, "b" in "a"
  // gets "Edit Activity".
  const isLesson = promptId === containerId;
  const editorial = async () => {
    const activity = await orTell(withSpinner(undefined, getActivityById(promptId!)));
    if (activity) openEditorialSettings({ activity });
  };
  openMenu(
    [
      ...(isLesson
        ? lessonEntries(library, parameters, remove)
        : [{ text: "Edit Activity", onClickFn: () => void editContained(library, parameters) }]),
      ...(showEditorialSettingsOption
        ? [{ text: "[Internal] Editorial Settings", onClickFn: () => void editorial() }]
        : []),
    ],
    message,
  );
}

function lessonEntries(
  library: LibraryController,
  parameters: PageParameters,
  remove: () => void,
): FixedDropdownEntry[] {
  const { promptId, userPromptId, canRemoveFromOrgLibrary, showEditorialSettingsOption } = parameters;
  const rename = async () => {
    const lesson = await orTell(withSpinner(undefined, getActivityById(promptId!)));
    // The frame reloads only after a save, so giving up the edit leaves the page as it was.
    if (lesson) library.edit(lesson, (isSaved) => isSaved && libraryFrame.reload());
  };
  return [
    { text: "Assign All Activities", onClickFn: () => void share(parameters) },
    {
      text: "Share Lesson",
      // The added flag makes `share` open the menu for other teachers instead of assigning. It is
      // set on a copy, so the entry above still assigns.
      onClickFn: () => void share({ ...parameters, shareToOtherTeachers: true }),
    },
    ...(userPromptId
      ? [
          { text: "Make a Copy", onClickFn: () => void copyLesson(parameters) },
          {
            text: "Add to Collection",
            onClickFn() {
              libraryNews.hide();
              void openCollectionPicker(library, userPromptId);
            },
          },
          {
            text: "Remove from My Library",
            isDangerAction: true,
            onClickFn: remove,
          },
        ]
      : []),
    ...(canRemoveFromOrgLibrary
      ? [
          {
            text: schoolRemovalTitle(),
            onClickFn: () => void removeFromSchoolLibrary(promptId!, "Lesson"),
          },
        ]
      : []),
    ...(showEditorialSettingsOption
      ? [{ text: "[Internal] Edit Lesson Name / Thumbnail", onClickFn: () => void rename() }]
      : []),
  ];
}

async function copyLesson({ promptId, userPromptId, promptName = "" }: PageParameters): Promise<void> {
  // With different ids the page shows a library's lesson beside the teacher's copy: "p1" and "u7"
  // give true, "u7" twice gives false. The dialog gets the page's id either way.
  const isExternal = userPromptId !== promptId;
  const copy = await openLessonCopyDialog({ lessonId: promptId!, isExternal, parentName: promptName }).result;
  if (copy) libraryLocations.open({ premium_activity: copy.prompt_id });
}

/** Changing an activity of a lesson makes the lesson the teacher's own. */
async function editContained(library: LibraryController, parameters: PageParameters): Promise<void> {
  // Without a copy, the whole lesson is saved first, which yields the id of this activity's copy.
  // If that fails or the activity has left the lesson, there is no id and no editor opens.
  const ownId = parameters.userPromptId ?? (await saveLesson(parameters));
  const activity = ownId && (await loadForEditing({ prompt_id: ownId }));
  if (!activity) return;
  // The loaded copy knows its lesson best, even one saved just now; the page's value only fills
  // in. After a save that lesson opens, not the single activity.
  const lessonId = activity.container_prompt_id ?? parameters.containerUserPromptId;
  library.edit(activity, (isSaved) => isSaved && libraryLocations.open({ premium_activity: lessonId }));
}
