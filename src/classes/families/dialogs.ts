import { router } from "../../console/router/console_router";
import { dialog } from "../../design/dialogs/open_dialog";

export const openAddChildModal = dialog(() => import("./children/add_child"), {
  name: "addChild",
  maxWidth: "xs",
  fullWidth: true,
});

export const openNewFamilyModal = dialog(() => import("./welcome/family_welcome"), {
  name: "familyWelcome",
  maxWidth: "xs",
});

/** Of a school, whose dashboard opens it. */
export const openBulkFamilyInvitesModal = dialog(() => import("./school/school_families_dialog"), {
  name: "schoolFamilies",
  "aria-label": "Family Connections",
  fullWidth: true,
  fillsPhones: true,
});

/** Opens a class to families, and then invites them. */
export const openFamilyAccess = dialog(() => import("./approvals/family_access"), { name: "familyAccess" });

export const openManageFamilies = dialog(() => import("./manage_families"), {
  name: "manageFamilies",
  fullWidth: true,
  fillsPhones: true,
});

const openPendingFamilies = dialog(() => import("./approvals/pending_families"), {
  name: "pendingFamilies",
  fullWidth: true,
});

/** Families that wait to be let in: into the class on show, unless told otherwise. */
export function openPendingFamiliesModal(classId = router.current?.params.classId ?? "") {
  return openPendingFamilies({ classId });
}
