/*
 * Builds the menu on an activity's card from a table of permissions, titles and deeds. First it is
 * decided whether there is a menu at all; then the rows stay that both the activity's permissions
 * and the reader's role allow. They keep the order of the table, so moving a row there moves it in
 * the menu.
 */
import { openPdf } from "../../console/alerts/printouts";
import { classService } from "../../console/navigation/class_service";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { openFoldersEditor } from "../../journal";
import { t } from "../../strings";
import { confirmDeletionFromClass } from "../confirmations";
import { openActivityLinks } from "../dialogs";
import { archiveActivity, deleteActivity, pinActivity, unarchiveActivity, unpinActivity } from "../requests";
import { loadForEditing } from "../load_for_editing";
import { isOfClass, isOwn } from "./card_texts";

/**
 * The page opens only when loadForEditing answers with something truthy; otherwise the reader
 * stays where they are.
 */
export async function editActivity(activity: Activity): Promise<void> {
  if (await loadForEditing(activity)) classService.openEditActivityPage(activity.prompt_id);
}

async function deleteFromClass(activity: Activity): Promise<void> {
  if (await confirmDeletionFromClass(activity)) await deleteActivity(activity);
}

/**
 * A function, so that the flag is read anew for the title when the menu is built and for the
 * audience on the click.
 */
const hasStudentLink = () => flagStore.isOn("student-activity-link");

type Deed = (activity: Activity) => unknown;

/** What a teacher may do with the activity of a class, each under the permission that it asks for. */
const DEEDS: [permission: keyof NonNullable<Activity["permissions"]>, title: () => string, deed: Deed][] = [
  ["can_delete", () => t("moreOptionsMenu:deleteActivity"), deleteFromClass],
  ["can_archive", () => t("moreOptionsMenu:archiveActivity"), archiveActivity],
  ["can_unarchive", () => t("moreOptionsMenu:unarchiveActivity"), unarchiveActivity],
  ["can_edit", () => t("moreOptionsMenu:editActivity"), editActivity],
  ["can_edit", () => t("moreOptionsMenu:editFolders"), (activity) => openFoldersEditor({ activity })],
  [
    "can_get_share_link",
    () => t(hasStudentLink() ? "moreOptionsMenu:getStudentLink" : "moreOptionsMenu:getActivityLink"),
    (activity) => openActivityLinks({ activity, reader: hasStudentLink() ? "students" : "teachers" }),
  ],
  ["can_pin", () => t("moreOptionsMenu:pin"), pinActivity],
  ["can_unpin", () => t("moreOptionsMenu:unpinActivity"), unpinActivity],
  [
    "can_print",
    () => t("moreOptionsMenu:printActivity"),
    ({ prompt_id }) => openPdf({ kind: "prompt", id: prompt_id }),
  ],
];

/** Nothing where there is no menu. */
export function menuOf(activity: Activity): MoreOptionsMenuAction[] {
  // Without permissions no row passes the filter, and the menu is empty.
  const { permissions = {} } = activity;
  const isManaged = isOfClass(activity) || isOwn(activity);
  if (isLtiSession() || !isManaged) return [];
  // Others may only have it on paper.
  const mayDo = (permission: string) => accountStore.isInstructor() || permission === "can_print";
  // One permission may bring several rows, as can_edit does for editing and for folders. Someone
  // who is no instructor and has can_edit and can_print gets just the printing row.
  return DEEDS.filter(([permission]) => permissions[permission] && mayDo(permission)).map(
    ([permission, title, deed]) => ({
      title: title(),
      isDangerAction: permission === "can_delete",
      onClick: () => void deed(activity),
    }),
  );
}
