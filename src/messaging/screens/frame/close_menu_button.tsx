import { Button } from "../../../design/core/button";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import styles from "./close_menu_button.module.css";

/** Ends a menu that rises from below, which the youngest don't know how to close. */
export function CloseMenuButton({ onClick, testId }: { onClick: () => void; testId: string }) {
  if (useIsWidescreen()) return null;
  return (
    <div className={styles.bar}>
      <Button variant="outlined" fullWidth testId={testId} onClick={onClick}>
        {t("messaging:createNew.closeMenu")}
      </Button>
    </div>
  );
}
