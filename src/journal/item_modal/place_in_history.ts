import { isLtiSession } from "../../core/account/lti_launch";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { browserHistory } from "../../core/routing/history";
import { dialogStack, type OpenDialog } from "../../design/dialogs/open_dialog";

const isHere = () => Boolean((browserHistory.location.state as { isPostOpen?: boolean } | null)?.isPostOpen);

const enter = () => {
  if (!isHere()) browserHistory.push({ ...browserHistory.location, state: { isPostOpen: true } });
};

/**
 * An open post fills the window like a page, and phones have Back for that. So it takes a place in the history, at the
 * address of the page below it. Answers what gives the place up.
 */
export function takePlaceInHistory(post: Pick<OpenDialog, "dismiss">): () => void {
  // The phone app and learning platforms have a way back of their own.
  if (!deviceInfo.isTouchEnabled || isMobileWebviewApp() || isLtiSession()) return () => {};
  enter();
  const stop = browserHistory.listen(() => {
    if (isHere()) return;
    const front = dialogStack.open.at(-1);
    if (!front || front === post) {
      post.dismiss();
      return;
    }
    // One thing after the other.
    if (front.closesOnEscape) front.dismiss();
    enter();
  });
  return () => {
    stop();
    // What has closed it may lead on to another screen.
    setTimeout(() => isHere() && browserHistory.goBack());
  };
}
