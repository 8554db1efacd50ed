/*
 * Connects the office hours panel to the account settings: saved hours are merged into them, and
 * `opensForm` is fixed at mount, so later moves between pages don't change it.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { features } from "../../console/features";
import type { AccountSettingsController } from "./account_settings_controller";

export default observer(function OfficeHours({ settings }: { settings: AccountSettingsController }) {
  // Whoever was led straight here has come to set them.
  const [opensForm] = useState(() => settings.isFirstPage);
  return (
    <features.OfficeHoursPanel
      hours={settings.userInfo.office_hours}
      opensForm={opensForm}
      onSaved={(office_hours) => settings.merge({ office_hours })}
    />
  );
});
