import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { CircularProgress } from "../../design/core/circular_progress";
import { Drawer } from "../../design/core/drawer";
import { ErrorBoundary } from "../../design/core/error_boundary";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { router } from "../router/console_router";
import styles from "./side_menu.module.css";
import { closeMenu, getMenuLabel, isMenuOpen } from "./side_menu_state";

// Whoever signs in has no use for it yet.
const MenuBody = lazyComponent(() => import("./menu_body"));

function giveUp(): void {
  closeMenu();
  void tellFailure();
}

/** The way to the other classes, schools and accounts. It covers the page until one has chosen. */
export const SideMenu = observer(function SideMenu() {
  return (
    <Drawer
      open={isMenuOpen() && !router.frame.fillsWindow}
      onClose={closeMenu}
      aria-label={getMenuLabel()}
      paperClassName={styles.menu}
    >
      <ErrorBoundary name="menu" onError={giveUp}>
        <Suspense fallback={<CircularProgress className={styles.waiting} />}>
          <MenuBody />
        </Suspense>
      </ErrorBoundary>
    </Drawer>
  );
});
