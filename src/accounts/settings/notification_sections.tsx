/*
 * Shows the notification settings in two sections: one for what happens in classes, one for how
 * often family members hear of posts. The rows read their values from `settings.userInfo` and send
 * each change to `settings.edit` as a patch with a single field, so there is no save button and no
 * state kept here. Being observers, the components render again when the observable values they
 * read change. Text messages have one row component, placed in both sections.
 */
import { observer } from "mobx-react-lite";
import { ChoiceRow, SettingsSection, SwitchRow } from "../../console/elements/settings_rows";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { NotificationFrequency } from "../../core/records/account_settings";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { PageRow } from "../../console/paged_dialog/page_row";
import { useText } from "../../strings";
import { officeHoursText } from "../office_hours/office_hours_text";
import type { AccountSettingsController } from "./account_settings_controller";

type Props = { settings: AccountSettingsController };

const FREQUENCIES: { value: NotificationFrequency; label: string }[] = [
  { value: "ALL", label: "All" },
  { value: "DAILY", label: "Once per Day" },
  { value: "NEVER", label: "Never" },
];

/** Where those who work with classes, and students, hear of what happens there. */
export const ClassNotifications = observer(function ClassNotifications({ settings }: Props) {
  const t = useText("accountSettings");
  // `edit` is called below without `settings` in front of it, so it has to work without a `this`
  // from the call.
  const { edit, userInfo } = settings;
  // Concerns the heading alone. Office hours and product updates aren't part of this check and may
  // still have rows, so the section is rendered with an empty title instead of being left out.
  const hasAny = !settings.isHidden("email_notifications", "sms_notifications", "push_notifications");
  return (
    <SettingsSection title={hasAny ? t("accountSettings:classNotifications") : ""}>
      <OfficeHoursRow settings={settings} />
      {!settings.isHidden("email_notifications") && (
        <SwitchRow
          label={t("accountSettings:notificationsOptions.emailNotifications")}
          checked={userInfo.email_notification_enabled}
          onChange={(email_notification_enabled) => edit({ email_notification_enabled })}
        />
      )}
      {!settings.isHidden("push_notifications") && (
        <SwitchRow
          label={t("accountSettings:notificationsOptions.pushNotifications")}
          checked={userInfo.push_notification_enabled}
          onChange={(push_notification_enabled) => edit({ push_notification_enabled })}
        />
      )}
      {!settings.isHidden("sms_notifications") && <SmsRow settings={settings} />}
      {!settings.isHidden("product_updates") && (
        <SwitchRow
          label={t("accountSettings:notificationsOptions.tipsTricksAndUpdate")}
          checked={userInfo.marketing_emails_enabled}
          onChange={(marketing_emails_enabled) => edit({ marketing_emails_enabled })}
        />
      )}
    </SettingsSection>
  );
});

/** The same choice, wherever it stands. */
const SmsRow = observer(function SmsRow({ settings }: Props) {
  // Both places read and write `sms_notification_enabled`, so switching it in one section changes
  // the other as well. It is a plain switch even among the parent rows, which otherwise offer a
  // frequency.
  const t = useText("accountSettings");
  return (
    <SwitchRow
      label={t("accountSettings:notificationsOptions.smsNotifications")}
      checked={settings.userInfo.sms_notification_enabled}
      onChange={(enabled) => {
        trackScreenEvent("clickChangeSMSNotificationSettings", "accountSettings", { enabled });
        settings.edit({ sms_notification_enabled: enabled });
      }}
    />
  );
});

const OfficeHoursRow = observer(function OfficeHoursRow({ settings }: Props) {
  // Offered to instructors in their own settings while the flag is on. The row's label is the text
  // of the current hours, so one can read them without opening the step.
  const isOffered = settings.isOwn && accountStore.isInstructor() && flagStore.isOn("teacher-office-hours");
  if (!isOffered) return null;
  return (
    <PageRow
      model={settings}
      page="officeHours"
      label={officeHoursText(settings.userInfo.office_hours)}
      testId=":open-office-hours-acct-settings"
    />
  );
});

/**
 * `as const` keeps the literal types, which lets `setting` index `userInfo` and `label` complete a
 * text key. Another channel needs an entry here, a matching field in `userInfo` and a text under
 * `notificationsOptions`.
 */
const CHANNELS = [
  {
    setting: "parent_email_notification_setting",
    label: "emailNotifications",
    event: "clickChangeParentEmailNotificationSettings",
  },
  {
    setting: "parent_push_notification_setting",
    label: "pushNotifications",
    event: "clickChangeParentPushNotificationSettings",
  },
] as const;

const PARENT_NOTIFICATIONS_ID = "kv-parent_notifications";

/** How often family members hear of their children's posts. */
export const ParentNotifications = observer(function ParentNotifications({ settings }: Props) {
  const t = useText("accountSettings");
  return (
    <SettingsSection id={PARENT_NOTIFICATIONS_ID} title={t("accountSettings:parentNotifications")}>
      {CHANNELS.map(({ setting, label, event }) => {
        // Read while rendering, so the handler still has the former value to report. If none is
        // set, the row gets "", which matches none of the frequencies, and the event carries the
        // missing value as it is.
        const changedFrom = settings.userInfo[setting];
        return (
          <ChoiceRow
            key={setting}
            label={`${t(`accountSettings:notificationsOptions.${label}`)}:`}
            value={changedFrom ?? ""}
            options={FREQUENCIES}
            onChange={(changedTo) => {
              trackScreenEvent(event, "accountSettings", { changedFrom, changedTo });
              // The key is computed: choosing "Once per Day" for email sends {
              // parent_email_notification_setting: "DAILY" }.
              settings.edit({ [setting]: changedTo });
            }}
          />
        );
      })}
      <SmsRow settings={settings} />
    </SettingsSection>
  );
});
