import { classDataManager } from "../../console/data/class_data_manager";
import { dialog, type OpenDialog } from "../../design/dialogs/open_dialog";

const SHEET = { maxWidth: "sm", fillsPhones: true } as const;

export const openClassCodeInstructions = dialog(() => import("./class_code_instructions"), {
  ...SHEET,
  name: "classCodeInstructions",
});
export const openEmailInstructions = dialog(() => import("./email_instructions"), {
  ...SHEET,
  name: "emailInstructions",
});

/** How the students of the class get in, whichever way that is. */
export function openLoginInstructionsModal(classId: string): OpenDialog {
  return classDataManager.isClassEmailSignIn(classId)
    ? openEmailInstructions({ classId })
    : openClassCodeInstructions({ classId });
}

/** Only the code, as large as it gets. */
export const openClassCode = dialog(() => import("./class_code_dialog"), {
  name: "classCode",
  maxWidth: "xs",
});

/** The letter that invites students with accounts. */
export const openInviteStudentEmailInstructions = dialog(() => import("./invitation_mail"), {
  ...SHEET,
  name: "invitationMail",
});

/** A student with an account joins one more class. */
export const openJoinClassModal = dialog(() => import("./join_class"), { name: "joinClass", maxWidth: "xs" });

/** Codes for signing in at home, from the settings of a class or the dashboard of a school. */
export const openHomeLearningStudentCodesModal = dialog(
  () => import("./home_learning/home_learning_dialog"),
  {
    name: "homeLearning",
    maxWidth: "md",
    fillsPhones: true,
  },
);
