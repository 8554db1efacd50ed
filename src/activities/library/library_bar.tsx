import { ExitButton } from "../../console/elements/exit_button";
import { BackButton } from "../../console/elements/square_buttons";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { useText } from "../../strings";
import styles from "./library_screen.module.css";

interface LibraryBarProps {
  onBack(): void;
  onExit(): void;
  hidesBack?: boolean;
}

/** The top of the library. Browsers have a back button of their own. */
export function LibraryBar({ onBack, onExit, hidesBack }: LibraryBarProps) {
  const isBackOff = featureFlagsService.variation(FEATURE_FLAGS.HIDE_ACTIVITY_LIBRARY_BACK_BUTTON);
  return (
    <header className={styles.bar}>
      {isMobileWebviewApp() && !hidesBack && !isBackOff && <BackButton onClick={onBack} />}
      <h1>{useText()("activityLibrary:activityLibraryPageTitle")}</h1>
      <ExitButton onClick={onExit} disableCloseModalGesture />
    </header>
  );
}
