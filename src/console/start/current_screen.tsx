/*
 * Shows what the router holds at the moment: a progress ring while there is no screen or its
 * template is suspended, the template with its controller, or a panel with a refresh button when
 * drawing throws. The panel also marks the router's screen as broken.
 */
import { observer } from "mobx-react-lite";
import { Suspense, useEffect } from "react";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { ErrorBoundary } from "../../design/core/error_boundary";
import { joinClasses } from "../../design/core/join_classes";
import { useText } from "../../strings";
import { router } from "../router/console_router";
import styles from "./start.module.css";

const message = joinClasses(styles.message, styles.screen);

/** Draws the screen of the current address. */
export const CurrentScreen = observer(function CurrentScreen() {
  const { screen } = router;
  if (!screen) return <Waiting />;
  const { visit, route, controller, Template } = screen;
  // The key gives each visit a boundary of its own. Without it, an error caught on one screen
  // would still cover the next, and two visits with the same template would share component state.
  return (
    <ErrorBoundary key={visit} name={route.pattern} fallback={<BrokenScreen />}>
      <Suspense fallback={<Waiting />}>
        <Template controller={controller} />
      </Suspense>
    </ErrorBoundary>
  );
});

function Waiting() {
  return <CircularProgress className={styles.waiting} aria-label={useText()("common:loadingEllipses")} />;
}

function BrokenScreen() {
  const t = useText();
  // Runs after the panel is drawn, because drawing itself must not change shared state. The screen
  // may be gone by then, hence the test.
  useEffect(() => {
    if (router.screen) router.screen.isBroken = true;
  }, []);
  // The button loads the whole page again, not just this screen.
  return (
    <div className={message} role="alert">
      <h2>{t("common:genericErrorTitle")}</h2>
      <Button variant="contained" onClick={() => window.location.reload()}>
        {t("common:refresh")}
      </Button>
    </div>
  );
}
