/*
 * Loads the activity that the route names and hands it to openActivityResponses; the screen itself
 * draws nothing but a spinner.
 */
import { openActivityResponses } from "../../activities";
import { getActivityById } from "../../console/data/activities";
import { defineScreen, ScreenController } from "../../console/screen";
import { CircularProgress } from "../../design/core/circular_progress";
import "../../console/learning_platform/error_page";
import { orErrorPage } from "../../console/learning_platform/or_error_page";
import styles from "./activity.module.css";

/** The answers to an activity, in a tab with more room than the frame. */
class LmsResponsesController extends ScreenController {
  override start(): void {
    void this.#open();
  }

  async #open(): Promise<void> {
    const activity = await orErrorPage(getActivityById(this.route.params.promptId!));
    // The result can be empty, and then nothing is opened. The spinner depends on no state, so it
    // stays in either case.
    if (activity) openActivityResponses({ activity });
  }
}

export default defineScreen(
  LmsResponsesController,
  () => <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />,
  { frame: { fillsWindow: true } },
);
