import { observer } from "mobx-react-lite";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { orTell } from "../../console/alerts/or_tell";
import { ThemePicker } from "../../console/elements/theme_picker";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import type { ThemeRecord } from "../../core/records/school";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

/** Families have a colour of their own; teachers change that of the class on show. */
export default observer(function EditTheme({ settings }: { settings: AccountSettingsController }) {
  const { theme: former } = settings.userInfo;
  const choose = async (theme: ThemeRecord) => {
    const isHere = settings.watchStep();
    settings.merge({ theme });
    const { theme_id } = theme;
    const work =
      accountStore.currentRole === "parent"
        ? post("/api/person/update_settings", { theme_id })
        : post("/api/class/edit", { theme_id, class_id: router.current?.params.classId });
    if (!(await orTell(work))) {
      settings.merge({ theme: former });
      return;
    }
    void refreshDashboardInfo();
    if (isHere()) settings.goBack();
  };
  return (
    <div className={styles.step}>
      <ThemePicker selected={settings.userInfo.theme} onSelect={(theme) => void choose(theme)} />
    </div>
  );
});
