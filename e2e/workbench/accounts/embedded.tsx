// The sign-in inside other screens, and the pickers for shared devices.
import { createRoot } from "react-dom/client";
import { FamilyLogin, TeacherLogin } from "../../../src/accounts";
import { openStudentPicker } from "../../../src/accounts/dialogs";
import { completeSignIn } from "../../../src/console/account/sign_in";
import { beginConsole } from "../../../src/console/lifetime";
import { router } from "../../../src/console/router/console_router";
import { defineScreen, ScreenController } from "../../../src/console/screen";
import { accountStore } from "../../../src/core/account/account_store";
import { post } from "../../../src/core/api/request";
import type { SignedInClass, SignedInPerson } from "../../../src/core/records/sign_in";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { I18NProvider } from "../../../src/strings";

const ignore = () => {};
const hooks = { locationChanged: ignore, routeStarts: ignore, routeSucceeded: ignore, routeFailed: ignore };
beginConsole();
// One route takes every single-part path and its screen draws nothing. The router serves only to
// read the path, which picks the piece below.
router.connect({ "/:piece": { screen: defineScreen(ScreenController, () => null) } }, hooks);
router.start();

/** What the pieces say, for the tests. */
const told = document.body.appendChild(document.createElement("output"));
/**
 * Appends instead of replacing, so a test can read everything that was told, in order.
 */
const tell = (words: string) => told.append(`${words}. `);
const events = {
  // The name comes from the account store and not from the event, so it shows who is signed in by
  // the time `onLogin` is called.
  onLogin: ({ isNewAccount }: { isNewAccount: boolean }) =>
    tell(`${accountStore.authUser?.display_name} ${isNewAccount ? "is new" : "is back"}`),
  onAnalyticsEvent: tell,
};

/**
 * The keys are paths as the router gives them, slash included. A path without an entry leaves
 * `main` empty.
 */
const PIECES: Record<string, () => React.ReactNode> = {
  "/teacher": () => <TeacherLogin {...events} />,
  "/family": () => (
    <FamilyLogin
      {...events}
      showRegistrationOption
      initialState="login"
      onAcceptInvite={(params) => post<SignedInPerson>("/api/person/parent/create", params)}
      loginRequest={(params) => post<SignedInPerson>("/api/auth/login", params)}
    />
  ),
  "/pickers": () => (
    <>
      <button onClick={() => pick()}>All</button>
      <button onClick={() => pick(["person.felix", "person.nobody"])}>Some</button>
    </>
  ),
};

/**
 * Without a list the picker gets `undefined`, and with one it gets just those ids. A dialog that
 * ends without a student is told as "nobody".
 */
function pick(studentIdList?: string[]) {
  const dialog = openStudentPicker({ classId: "class.room-12", studentIdList });
  void dialog.result.then((student) => tell(student?.display_name ?? "nobody"));
}

/** A device that a whole class shares. */
async function signInClass() {
  const reply = await post<SignedInClass>("/api/auth/join_class/class_code", { class_code: "ROOM12" });
  await completeSignIn(reply, "student");
}

// The pickers need a signed-in class, so rendering waits for that sign-in. The other pieces render
// without one, as they show the sign-in itself.
void (router.location.path === "/pickers" ? signInClass() : Promise.resolve()).then(() =>
  createRoot(document.getElementById("root")!).render(
    <I18NProvider>
      <main style={{ maxWidth: 400, margin: "24px auto" }}>{PIECES[router.location.path]?.()}</main>
      <OverlayHost />
    </I18NProvider>,
  ),
);
