import { router } from "../../console/router/console_router";
import { dialog } from "../../design/dialogs/open_dialog";

export const openAddChildModal = dialog(() => import("./children/add_child"), {
  name: "addChild",
  maxWidth: "xs",
});

export const openNewFamilyModal = dialog(() => import("./welcome/family_welcome"), {
  name: "familyWelcome",
  fullWidth: false,
  maxWidth: "xs",
});

/** Of a school, whose dashboard opens it. */
export const openBulkFamilyInvitesModal = dialog(() => import("./school/school_families_dialog"), {
  name: "schoolFamilies",
  "aria-label": "Family Connections",
  fillsPhones: true,
});

/** Opens a class to families, and then invites them. */
export const openFamilyAccess = dialog(() => import("./approvals/family_access"), {
  name: "familyAccess",
  fullWidth: false,
});

export const openManageFamilies = dialog(() => import("./manage_families"), {
  name: "manageFamilies",
  fillsPhones: true,
});

const openPendingFamilies = dialog(() => import("./approvals/pending_families"), { name: "pendingFamilies" });

/** Families that wait to be let in: into the class on show, unless told otherwise. */
export function openPendingFamiliesModal(classId = router.current?.params.classId ?? "") {
  return openPendingFamilies({ classId });
}
