/*
 * Builds the menu for an activity and carries out what its entries promise. menuOf filters a fixed
 * table by the activity's permissions, and the entries keep hold of the props, so results go back
 * to the page through its callbacks. Removing and deleting both ask first and then share
 * leaveMyLibrary, which tells the rest of the library and leads back.
 */
import { orTell } from "../../console/alerts/or_tell";
import { openPdf } from "../../console/alerts/printouts";
import { post } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { Activity } from "../../core/records/activity";
import { withSpinner } from "../../design/dialogs/ask";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { confirmDeletionFromLibrary, confirmRemovalFromLibrary } from "../confirmations";
import { openActivityShareMenu } from "../dialogs";
import { libraryFrame } from "../library/frame";
import { libraryLocations } from "../library/locations";
import { libraryNews } from "../library/news";
import { watchPage } from "../library/watch_page";
import { copyAndEdit, unbookmarkActivity } from "../library_requests";
import { removeFromSchoolLibrary, schoolRemovalTitle } from "../library/deeds";
import { loadForEditing } from "../load_for_editing";

export interface ActivityDetailsProps {
  activity: Activity;
  classId?: string;
  /** Of a page with more of its kind. */
  relatedActivitiesUrl?: string;
  /**
   * Gets the fresh copy or the activity as it was just loaded for editing, so the argument need
   * not be the activity of these props.
   */
  onEdit(activity: Activity): void;
  onPresent(activity: Activity): void;
  onAssign(activity: Activity): void;
  onBack(): void;
  /** The teacher's own copy, just saved. */
  onSaved(copy: Activity): void;
  openCollectionPicker(promptId: string): void;
  goToPage(path: string): void;
}

/** What a teacher may do with an activity of a library, each under the permission that it asks for. */
export function menuOf(props: ActivityDetailsProps): MoreOptionsMenuAction[] {
  const { activity, openCollectionPicker } = props;
  // An activity that comes without permissions gets an empty menu.
  const { permissions = {}, prompt_id } = activity;
  // The order here is the order in the menu. The first element is typed by the permissions
  // themselves, so a misspelt one does not compile.
  const entries: [permission: keyof typeof permissions, title: string, deed: () => unknown][] = [
    ["can_add_to_collection", "Add to Collection", () => openCollectionPicker(prompt_id)],
    ["can_copy_edit", "Copy and Edit Activity", () => editCopy(props)],
    ["can_edit", "Edit Activity", () => edit(props)],
    ["can_print", "Print Activity", () => openPdf({ kind: "prompt", id: prompt_id })],
    ["can_remove_from_personal_library", "Remove from My Library", () => removeFromMyLibrary(props)],
    ["can_delete", "Delete Activity", () => deleteFromMyLibrary(props)],
    [
      "can_remove_from_org_library",
      schoolRemovalTitle(),
      () => removeFromSchoolLibrary(prompt_id, "Activity"),
    ],
    ["can_get_share_link", "Share Activity", () => openActivityShareMenu({ activity })],
  ];
  return entries
    .filter(
      ([permission]) => permissions[permission] && !(permission === "can_print" && isMobileWebviewApp()),
    )
    .map(([permission, title, deed]) => ({
      title,
      isDangerAction: permission === "can_delete" || permission === "can_remove_from_personal_library",
      onClick: () => void deed(),
    }));
}

async function editCopy({ activity, onEdit }: ActivityDetailsProps): Promise<void> {
  // Has to be taken before the wait, since it marks the page on which the teacher asked. Whoever
  // has moved on by the time the copy is there is not pulled into the editor.
  const isHere = watchPage();
  const copy = await orTell(withSpinner("Copying...", copyAndEdit(activity.prompt_id)));
  if (copy && isHere()) onEdit(copy);
}

async function edit({ activity, onEdit }: ActivityDetailsProps): Promise<void> {
  // Editing starts from what is loaded now, not from the activity on show. If nothing comes back,
  // no editor opens.
  const current = await loadForEditing(activity);
  if (current) onEdit(current);
}

export async function removeFromMyLibrary(props: ActivityDetailsProps): Promise<void> {
  const { activity } = props;
  // The request starts only below this line, so a teacher who declines has sent nothing.
  if (!(await confirmRemovalFromLibrary(activity))) return;
  const request = unbookmarkActivity(activity.prompt_id);
  const info = await leaveMyLibrary(props, withSpinner("Removing...", request));
  if (info) libraryLocations.keepInfo(info);
}

/** From the libraries of others, too. */
async function deleteFromMyLibrary(props: ActivityDetailsProps): Promise<void> {
  const { prompt_id } = props.activity;
  if (!(await confirmDeletionFromLibrary(props.activity))) return;
  await leaveMyLibrary(props, withSpinner("Deleting...", post("/api/prompt/delete", { prompt_id })));
}

/**
 * Takes a request that is already under way, so callers must have asked for confirmation before.
 */
async function leaveMyLibrary<Reply>(
  { activity, onBack }: ActivityDetailsProps,
  request: Promise<Reply>,
): Promise<Reply | undefined> {
  const isHere = watchPage();
  const reply = await orTell(request);
  // An empty reply counts as failure: neither the news nor the frame hears of it, and the teacher
  // stays on the page.
  if (!reply) return undefined;
  libraryNews.hide();
  libraryFrame.bridge?.promptWasDeleted(activity.prompt_id);
  // The library is told in any case, because the activity is gone. Only the way back depends on
  // whether the teacher is still here.
  if (isHere()) onBack();
  return reply;
}
