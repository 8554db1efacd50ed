import { reaction } from "mobx";
import { isChatbotButtonVisible, setChatbotButtonVisible } from "../../console/navigation/chat_button";
import { router } from "../../console/router/console_router";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** While a dialog fills the page the chat rests. Whoever goes on to another place, or back, leaves the dialog. */
export function coverPage(dialog: OpenDialog): () => void {
  const hadChat = isChatbotButtonVisible();
  setChatbotButtonVisible(false);
  const stop = reaction(
    () => router.location.path,
    () => dialog.dismiss(),
  );
  return () => {
    stop();
    if (hadChat) setChatbotButtonVisible(true);
  };
}
