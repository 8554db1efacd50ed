import { dialog } from "../../../design/dialogs/open_dialog";

/** Both hold many names that took long to gather: a slip of the finger doesn't close them. */
const LOOK = { maxWidth: "sm", closesOnEscape: false } as const;

export const openAmbassadorUpdate = dialog(() => import("./ambassadors_dialog"), {
  ...LOOK,
  name: "ambassadorUpdate",
});

export const openTeacherTransfer = dialog(() => import("./transfer_dialog"), {
  ...LOOK,
  name: "teacherTransfer",
});
