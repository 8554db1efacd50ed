import { accountStore } from "../../core/account/account_store";
import type { SchoolRecord } from "../../core/records/school";
import { dialog } from "../../design/dialogs/open_dialog";
import type { SchoolPage } from "./school_choice";

const schoolChoice = dialog(
  () => import("./school_choice_dialog"),
  { name: "schoolChoice", maxWidth: "xs", fillsPhones: true },
  // Teachers choose their school once.
  accountStore.isAnyAdmin,
);

/** The school of a teacher, or one that is proposed to them. Closes with theirs. */
export const openSchoolSelectionModal = (
  schoolId?: string,
  school?: SchoolRecord | null,
  startPage?: SchoolPage,
) => schoolChoice({ options: { schoolId, school, startPage } });
