import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { useText } from "../../strings";
import { isDashboardLoaded, refreshDashboardInfo } from "../account/dashboard";
import { features } from "../features";
import { watchPlace } from "../router/watch_place";
import { defineScreen, ScreenController } from "../screen";
import { navService } from "./nav_service";
import styles from "./redirect_screen.module.css";

/** The root address leads on to the home of whoever is signed in. */
class RedirectController extends ScreenController {
  @observable accessor hasFailed = false;
  readonly #isHere = watchPlace();

  override start(): void {
    void accountStore.whenKnown().then(() => (this.#isHere() ? this.goOn() : undefined));
  }

  goOn = async (): Promise<void> => {
    if (!accountStore.isLoggedIn()) {
      navService.goToPath("/logout").replace();
    } else if (isDashboardLoaded()) {
      this.#goHome();
      void offerUnfinishedPost();
    } else {
      this.hasFailed = false;
      // At the page's start the account has just come.
      const outcome = await refreshDashboardInfo(navService.hasNavigated);
      if (outcome === "loaded") this.#goHome();
      if (outcome === "failed") this.hasFailed = true;
    }
  };

  /** The browser's way back would only lead here again. */
  #goHome(): void {
    if (this.#isHere()) navService.goToAccountHome().replace();
  }
}

/** Another tab may have been closed over one since the account was made ready, when it was last looked for. */
async function offerUnfinishedPost(): Promise<void> {
  if (!(await features.unfinishedPosts.isAnswered())) features.unfinishedPosts.offer();
}

export default defineScreen(
  RedirectController,
  observer(function RedirectScreen({ controller }) {
    const t = useText();
    return (
      <div className={styles.screen}>
        {controller.hasFailed ? (
          <Button variant="contained" onClick={controller.goOn}>
            {t("common:retryButtonTitle")}
          </Button>
        ) : (
          <CircularProgress aria-label={t("common:loadingEllipses")} />
        )}
      </div>
    );
  }),
);
