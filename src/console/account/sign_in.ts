import { when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { openAccount } from "../../core/account/open_account";
import { BackendError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import type { Role } from "../../core/records/account";
import type { SignedInClass, SignedInPerson } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { orTell } from "../alerts/or_tell";
import { isSignInPath } from "../constants/routes";
import { whileConsoleRuns } from "../lifetime";
import { router } from "../router/console_router";
import { NO_ACCESS_REASON } from "../start/logout_reasons";
import { changeSession } from "./account_session";
import {
  endAccountSwitch,
  finishAccountSwitchAfterNavigation,
  startAccountSwitch,
} from "./account_switch_mark";
import { refreshDashboardInfo } from "./dashboard";
import { withReturnPath } from "./return_path";
import { signOut } from "./sign_out";

/** What the service answers to a finished sign-in: of a person, or of a whole class. */
export type LoginResponse = SignedInPerson | SignedInClass;

let current: { token: string; finished: Promise<void> } | null = null;
let stopWaiting = () => {};
whileConsoleRuns(() => () => stopWaiting());

/**
 * Opens the account that the service has let in. `onDone` runs when its dashboard has come or failed. Rejects with an
 * `ApiError` when nobody is signed in afterwards.
 */
export async function completeSignIn(reply: LoginResponse, role: Role, onDone?: () => void): Promise<void> {
  const token = "class_token" in reply ? reply.class_token : reply.user_token;
  const goOn = async () => {
    if ((await refreshDashboardInfo(false)) !== "gone") onDone?.();
  };
  stopWaiting();
  // Two screens may sign the same person in, one on top of the other.
  if (current?.token !== token) current = { token, finished: enter(reply, role) };
  const signIn = current;
  try {
    await signIn.finished;
  } catch (error) {
    // The page itself tells of a lost connection, and offers to try again: that finishes this sign-in.
    stopWaiting = when(
      () => accountStore.isLoggedIn() && accountStore.authToken === token,
      () => void goOn(),
    );
    throw error;
  } finally {
    if (current === signIn) current = null;
  }
  void goOn();
}

async function enter(reply: LoginResponse, role: Role): Promise<void> {
  const isClass = "class_token" in reply;
  startAccountSwitch();
  try {
    if (isClass) {
      const { class_id } = reply.class;
      await openAccount({ classId: class_id, authToken: reply.class_token, role: "student" });
    } else {
      const { person_id } = reply.person;
      await openAccount({ personId: person_id, authToken: reply.user_token, role });
    }
    await checkSignIn();
  } catch (error) {
    endAccountSwitch();
    throw error;
  }
  if (isClass) changeSession({ signInMode: reply.class.student_sign_in_mode_v2 });
  else changeSession({ seenFeatureNux: reply.person.seen_feature_nux ?? null });
  finishAccountSwitchAfterNavigation();
}

async function checkSignIn(): Promise<void> {
  if (accountStore.isLoggedIn() && accountStore.currentRole) return;
  const failure = new BackendError(accountStore.isLoggedIn() ? { error_message: NO_ACCESS_REASON } : {});
  // Where the connection was lost, the page itself asks how to go on.
  if (accountStore.isLoggedIn()) await signOut({ reason: "no role for the console" });
  throw failure;
}

/** A student picks their name on the class's device. Rejects when that came to nothing. */
export async function setCurrentStudentId(personId: string): Promise<void> {
  const { authToken, authClass } = accountStore;
  const classId = authClass?.class_id;
  await openAccount({ personId, classId, authToken, role: "student", replaceClass: true });
  // The page itself tells of a lost connection, and offers to try again: that finishes this sign-in.
  await when(() => !accountStore.loadAuthRequest.isLoading && !accountStore.loadAuthRequest.error);
  if (accountStore.currentStudentId === personId) return;
  // Their teacher may have changed how the class signs in, which ends the sign-in of its devices.
  if (accountStore.status === "LOGGED_OUT" && !isSignInPath(router.location.path)) {
    const search = { force_login: "signin", logout_reason: t("common:requireLoginErrorMessage") };
    router.location.setPath(withReturnPath("/login")).setSearch(search);
  }
  // Or they have corrected themselves meanwhile, or given up.
  throw new Error("Somebody else was picked, or nobody.");
}

/** True when the mail is on its way, and the person has read so. */
export async function sendPasswordResetEmail(email: string, family_invite_id?: string): Promise<boolean> {
  const message =
    "Password reset email sent. Check your email to reset your password. Be sure to check your SPAM folder.";
  return (
    Boolean(await orTell(post("/api/auth/reset_password", { email, family_invite_id }))) && tell({ message })
  );
}
