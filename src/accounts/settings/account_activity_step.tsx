/*
 * Shows the account's activity as a step of the settings and hands it the way to finish.
 */
import { AccountActivityDetails } from "../sessions/account_activity_details";
import type { AccountSettingsController } from "./account_settings_controller";

export default function AccountActivityStep({ settings }: { settings: AccountSettingsController }) {
  return <AccountActivityDetails onDeleteOthers={() => settings.finish("accountActivityDetails")} />;
}
