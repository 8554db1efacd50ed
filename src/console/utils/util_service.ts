import { dialogStack } from "../../design/dialogs/open_dialog";
import * as gradeTexts from "./grade_texts";
import * as names from "./names";
import * as page from "./page";
import * as pictures from "./pictures";
import * as requestErrors from "./request_errors";

/** The helpers that screens know by one name. */
export const utilService = {
  ...requestErrors,
  ...page,
  ...names,
  ...gradeTexts,
  ...pictures,
  /** Nobody has answered them, so none of their callbacks runs. */
  closeAllModals: () => dialogStack.takeAllAway(),
};
