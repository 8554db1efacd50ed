import { reaction } from "mobx";
import { router } from "../../console/router/console_router";
import { utilService } from "../../console/utils/util_service";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** While a dialog fills the page the chat rests. Whoever goes on to another place, or back, leaves the dialog. */
export function coverPage(dialog: OpenDialog): () => void {
  const hadChat = utilService.isChatbotButtonVisible();
  utilService.setChatbotButtonVisible(false);
  const stop = reaction(
    () => router.location.path,
    () => dialog.dismiss(),
  );
  return () => {
    stop();
    if (hadChat) utilService.setChatbotButtonVisible(true);
  };
}
