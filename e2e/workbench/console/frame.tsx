// The frame around screens of its own, which ask of it what screens of all features do.
import { runInAction } from "mobx";
import { createRoot } from "react-dom/client";
import { connectAllFeatures } from "../../../src/app/connect_features";
import { ConsoleFrame } from "../../../src/console/frame/console_frame";
import type { Frame } from "../../../src/console/frame/frame";
import { beginConsole } from "../../../src/console/lifetime";
import { navService } from "../../../src/console/navigation/nav_service";
import type { RouteTable } from "../../../src/console/router/console_route";
import { router } from "../../../src/console/router/console_router";
import { defineScreen, ScreenController } from "../../../src/console/screen";
import { setSiteError, showSuccess } from "../../../src/console/alerts/page_notices";
import { CurrentScreen } from "../../../src/console/start/current_screen";
import { FrameHooks } from "../../../src/console/start/router_hooks";
import { accountStore } from "../../../src/core/account/account_store";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { I18NProvider } from "../../../src/strings";

/**
 * Each call makes a controller class of its own, so `start` belongs to that screen alone.
 * `Leavable` is declared further down and is first needed when `screen` is called, so calls must
 * stay below that class. A `content` in `frame` would replace the default one.
 */
const screen = (words: string, frame?: Frame, start?: (controller: Leavable) => void) =>
  defineScreen(
    class extends Leavable {
      override start() {
        start?.(this);
      }
    },
    () => (
      <div id="main-content" style={{ padding: 24 }}>
        {words}
      </div>
    ),
    { frame: { content: "#main-content", ...frame } },
  );

class Leavable extends ScreenController {
  /** As the editor does while a post isn't saved. */
  askBeforeLeaving() {
    // The question sits in a function, so it is put when the guard is asked and not when the
    // screen starts.
    this.onLeave(
      // eslint-disable-next-line no-alert
      router.location.addLeaveGuard(() => window.confirm("Leave without saving?")),
    );
  }
}

const trail: Frame = {
  hasBackButton: true,
  title: [
    {
      image: "/images/icons/archive.svg",
      linkText: "Room 12",
      callback: () => navService.goToPath("/journal"),
    },
    { text: "Felix Marchetti", selector: true, callback: () => {} },
  ],
};
/**
 * Passed as the `start` of "/trail", so the error and the success notice are both set by that one
 * screen.
 */
function showNotices(): void {
  setSiteError("Some posts are missing.");
  showSuccess("Your child's journal is ready.");
}
/**
 * The guard of "/never" gives a promise that never settles, which keeps that route waiting.
 * "/class/:classId" takes any class id, though its words stay "Class 12 feed".
 */
const routes: RouteTable = {
  "/": { screen: screen("Home") },
  "/journal": { screen: screen("Journal", { title: "Room 12 Explorers", hasClassPanel: true }) },
  "/trail": { screen: screen("Trail", trail, showNotices) },
  "/login": { screen: screen("Sign In", { hidesAccount: true }) },
  "/never": { screen: screen("Never"), guard: () => new Promise(() => {}) },
  "/class/:classId": { screen: screen("Class 12 feed") },
  "/editor": {
    screen: screen("Editor", { fillsWindow: true }, (controller) => controller.askBeforeLeaving()),
  },
};

// As one MobX action, these changes reach observers together: none reacts to the signed-in status
// before the person is there.
runInAction(() => {
  // `slice(6)` drops "class.", so "class.12" becomes "Class 12". The ids and the objects below
  // come from this one list and so agree.
  const teaches = ["class.1", "class.12"].map((class_id) => ({
    class_id,
    name: `Class ${class_id.slice(6)}`,
  }));
  // The repeated part brings the display name to 17 + 5 * 29 = 162 characters.
  Object.assign(accountStore, {
    status: "AUTHED_USER",
    currentRole: "teacher",
    authUser: {
      person_id: "person.1",
      display_name: `Priya Raghunathan${" of the Very Long Family Name".repeat(5)}`,
      roles: ["teacher"],
      teaches_ids: teaches.map(({ class_id }) => class_id),
      teaches: { objects: teaches },
    },
  });
});

connectAllFeatures();
beginConsole();
// The routes are connected before the router starts, and the account is filled in above, so the
// first route already meets a signed-in teacher.
router.connect(routes, new FrameHooks());
router.start();

createRoot(document.getElementById("root")!).render(
  <I18NProvider>
    <ConsoleFrame>
      <CurrentScreen />
    </ConsoleFrame>
    <OverlayHost />
  </I18NProvider>,
);
