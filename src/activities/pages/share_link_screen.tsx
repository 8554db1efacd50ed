/*
 * Takes the id and token of a shared activity from the link and leads on to the page that opens
 * it, or to the account's home. The screen itself draws only a heading with an exit while the
 * dashboard is refreshed.
 */
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { defineScreen, ScreenController } from "../../console/screen";
import { flagStore } from "../../core/flags/flag_store";
import { tell } from "../../design/dialogs/ask";

/** A colleague has shared an activity: the library saves it. */
class ShareLinkController extends ScreenController {
  override start(): void {
    void this.#goOn();
  }

  async #goOn(): Promise<void> {
    // Taken before the first await, so that it stands for the place where the link was opened.
    const isHere = watchPlace();
    const { promptId, promptToken } = this.route.params;
    if (!["teacher", "org_admin"].includes(accountStore.currentRole ?? "")) {
      void tell({
        title: "Cannot Save Activity",
        message: "Sorry, saving activities to the Activity Library is only for teachers and school admins.",
      });
    }
    const isLoaded = (await refreshDashboardInfo()) === "loaded";
    // Whoever left during the refresh must not be pulled away from where they are now.
    if (!isHere()) return;
    // A refresh that ends in anything but "loaded" leads home, even if the flag is on.
    const canShare = isLoaded && flagStore.isOn("enable_prompt_sharing");
    if (canShare && promptId && promptToken) classService.openSharedActivityPage(promptId, promptToken);
    else navService.goToAccountHome().replace();
  }
}

export default defineScreen(
  ShareLinkController,
  () => (
    <ModalHeader title="Activity Library">
      <ExitButton onClick={() => navService.goToAccountHome()} />
    </ModalHeader>
  ),
  { frame: { fillsWindow: true } },
);
