import { accountSession } from "../../../console/account/account_session";
import { tell } from "../../../design/dialogs/ask";

/** Schools may leave these codes to their administrators. Who gets none is told whom to ask. */
export async function mayGetHomeLearningCodes(): Promise<boolean> {
  if (accountSession.canGenerateHomeStudentLoginCodes) return true;
  await tell({
    title: "Contact School Admin to Enable Home Learning Codes",
    message:
      'Your Kivora Campus administrator can enable teachers’ ability to get home learning codes.  Please reach out to them directly, and ask them to sign in to their admin account > click "Get Home Learning Student Codes" > turn ON "Let Teachers Get Codes" setting.',
  });
  return false;
}
