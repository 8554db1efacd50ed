import { hasDistrictActivityLibrary } from "../../console/account/districts";
import { orTell } from "../../console/alerts/or_tell";
import { openPdf } from "../../console/alerts/printouts";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { LIBRARY_TABS, type Activity, type LibraryInfo } from "../../core/records/activity";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import {
  confirmDeletionFromLibrary,
  confirmRemovalFromLibrary,
  confirmRemovalFromSchoolLibrary,
} from "../confirmations";
import { openActivityShareMenu } from "../dialogs";
import { libraryFrame } from "../library/frame";
import { libraryLocations } from "../library/locations";
import { copyAndEdit, removeActivityFromOrg, unbookmarkActivity } from "../library_requests";
import { getActivityById } from "../../console/data/activities";

export interface ActivityDetailsProps {
  activity: Activity;
  classId?: string;
  /** Of a page with more of its kind. */
  relatedActivitiesUrl?: string;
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
  const { permissions = {}, prompt_id } = activity;
  const hasDistrict = hasDistrictActivityLibrary();
  const entries: [permission: keyof typeof permissions, title: string, deed: () => unknown][] = [
    ["can_add_to_collection", "Add to Collection", () => openCollectionPicker(prompt_id)],
    ["can_copy_edit", "Copy and Edit Activity", () => editCopy(props)],
    ["can_edit", "Edit Activity", () => edit(props)],
    ["can_print", "Print Activity", () => openPdf({ kind: "prompt", id: prompt_id })],
    ["can_remove_from_personal_library", "Remove from My Library", () => removeFromMyLibrary(props)],
    ["can_delete", "Delete Activity", () => deleteFromMyLibrary(props)],
    [
      "can_remove_from_org_library",
      hasDistrict ? "Remove from School/District" : "Remove from School Library",
      () => removeFromSchool(activity, hasDistrict),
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
  const copy = await orTell(withSpinner("Copying...", copyAndEdit(activity.prompt_id)));
  if (copy) onEdit(copy);
}

/** Somebody else may have changed it since the page came, so the editor begins with what holds now. */
async function edit({ activity, onEdit }: ActivityDetailsProps): Promise<void> {
  const current = await orTell(withSpinner(undefined, getActivityById(activity.prompt_id)));
  if (!current) return;
  const isPublished = current.community_submission_status === "approved";
  if (!isPublished || (await confirmNewApproval())) onEdit(current);
}

function confirmNewApproval(): Promise<boolean> {
  return ask({
    title: "Edit Community Library Activity?",
    message:
      "If you edit this activity, it will need to be re-approved by the Kivora Editorial Team before it shows up again in the Community Library.",
  });
}

export async function removeFromMyLibrary(props: ActivityDetailsProps): Promise<void> {
  if (await confirmRemovalFromLibrary()) await leaveMyLibrary(props, "Removing...");
}

async function deleteFromMyLibrary(props: ActivityDetailsProps): Promise<void> {
  if (await confirmDeletionFromLibrary()) await leaveMyLibrary(props, "Deleting...");
}

async function leaveMyLibrary({ activity, onBack }: ActivityDetailsProps, spinner: string): Promise<void> {
  const { prompt_id } = activity;
  const info: LibraryInfo | undefined = await orTell(withSpinner(spinner, unbookmarkActivity(prompt_id)));
  if (!info) return;
  libraryFrame.bridge?.promptWasDeleted(prompt_id);
  onBack();
  libraryLocations.keepInfo(info);
}

async function removeFromSchool({ prompt_id }: Activity, hasDistrict: boolean): Promise<void> {
  if (!(await confirmRemovalFromSchoolLibrary(hasDistrict, false))) return;
  if (!(await orTell(withSpinner(undefined, removeActivityFromOrg(prompt_id))))) return;
  const place = hasDistrict ? "School and District Libraries" : "School Library";
  if (await tell({ title: `The activity has been removed from your ${place}.` })) {
    libraryLocations.goToTabWithDefaultGrade(LIBRARY_TABS.school);
  }
}
