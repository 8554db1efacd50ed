/*
 * Shows the library's title between the ways out of it, and leaves what back and exit do to its
 * caller.
 */
import { ExitButton } from "../../console/elements/exit_button";
import { BackButton } from "../../console/elements/square_buttons";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { useText } from "../../strings";
import styles from "./library_screen.module.css";

interface LibraryBarProps {
  onBack(): void;
  onExit(): void;
  /**
   * Left out, it counts as false and the back button may show.
   */
  hidesBack?: boolean;
}

/** The top of the library. Browsers have a back button of their own. */
export function LibraryBar({ onBack, onExit, hidesBack }: LibraryBarProps) {
  // The flag takes away the back button even in the mobile web view; the exit button stays in
  // every case.
  const isBackOff = flagStore.isOn("hide-activity-library-back-button");
  return (
    <header className={styles.bar}>
      {isMobileWebviewApp() && !hidesBack && !isBackOff && <BackButton onClick={onBack} />}
      <h1>{useText()("activityLibrary:activityLibraryPageTitle")}</h1>
      <ExitButton onClick={onExit} disableCloseModalGesture />
    </header>
  );
}
