/*
 * Lets someone pick a theme for their account or for a class, showing the choice at once and
 * undoing it when the save fails.
 */
import { observer } from "mobx-react-lite";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { ThemePicker } from "../../console/elements/theme_picker";
import { post } from "../../core/api/request";
import type { ThemeRecord } from "../../core/records/class_info";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

export default observer(function EditTheme({ settings }: { settings: AccountSettingsController }) {
  const { classId, themed, userInfo } = settings;
  const choose = async (theme: ThemeRecord) => {
    if (!themed) return;
    const { theme: former } = themed;
    // Set before the request, so the picker shows the new theme while it is being saved. `former`
    // goes back in if `once` yields nothing truthy.
    themed.theme = theme;
    const { theme_id } = theme;
    // When `themed` is the very object in `userInfo`, the account's own theme is being changed;
    // otherwise the edit goes to the class of `classId`.
    const work = () =>
      themed === userInfo
        ? post("/api/person/update_settings", { theme_id })
        : classDataManager.edit(classId!, { theme_id });
    if (!(await settings.once(() => orTell<unknown>(work())))) {
      themed.theme = former;
      return;
    }
    void refreshDashboardInfo();
    settings.finish("edit_theme");
  };
  return (
    <div className={styles.step}>
      <ThemePicker selected={themed?.theme} onSelect={(theme) => void choose(theme)} />
    </div>
  );
});
