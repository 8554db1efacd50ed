/*
 * Offers one switch for being listed in the school's directory: it shows the value held in the
 * settings and hands each change to `edit` straight away, without a button or a request of its
 * own.
 */
import { observer } from "mobx-react-lite";
import type { AccountSettingsController } from "./account_settings_controller";
import { SwitchRow } from "../../console/elements/settings_rows";
import styles from "./step.module.css";

/** Saved with the main menu. */
export default observer(function SchoolDirectory({ settings }: { settings: AccountSettingsController }) {
  return (
    <div className={styles.step}>
      <p>
        The Kivora School Directory allows you to more easily connect with other teachers using Kivora at your
        school.
      </p>
      <SwitchRow
        label="Include my display name in the directory"
        checked={settings.userInfo.include_in_school_directory}
        onChange={(include_in_school_directory) => settings.edit({ include_in_school_directory })}
      />
    </div>
  );
});
