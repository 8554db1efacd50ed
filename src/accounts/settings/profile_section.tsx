/*
 * Shows the profile part of the settings: names, picture, theme, email, language, roster ids,
 * phone and the ways to sign in. Each row turns the permission for its field into a form: left out
 * if hidden, plain text if it can't be changed, otherwise an input or a link to a step. For some
 * fields the section itself does the hiding, for others the row does, so a row used elsewhere may
 * need its check brought along. Inputs save through `settings.edit` one field at a time, except
 * for roster ids, which have a method of their own.
 */
import { observer } from "mobx-react-lite";
import { ChoiceRow, SettingsSection, TextRow, ValueRow } from "../../console/elements/settings_rows";
import { ThemeName } from "../../console/elements/theme_picker";
import { PageRow } from "../../console/paged_dialog/page_row";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { AccountSetting } from "../../core/records/dashboard";
import { plainNumber } from "../../core/utils/plain_number";
import { Avatar } from "../../design/core/avatar";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { availableLocales, findText, useText } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./main_menu.module.css";

type Props = { settings: AccountSettingsController };

/** Who somebody is, and how they sign in. */
export const ProfileSection = observer(function ProfileSection({ settings }: Props) {
  const t = useText("accountSettings");
  const { isOwn } = settings;
  // The list of sessions needs all three: one's own settings, a signed-in user that passes
  // `isAuthedUser`, and the flag.
  const hasSessions =
    isOwn && accountStore.isAuthedUser() && flagStore.isOn("enable-account-activity-details");
  // `ThemeRow` also needs `themed`, since without it there is nothing whose theme could be shown.
  // The row for two-factor sign-in sits inside the password condition, so hiding the password
  // hides it too.
  return (
    <SettingsSection title={t("accountSettings:profile")}>
      <NameRow settings={settings} name="first_name" label={t("accountSettings:profileOptions.firstName")} />
      <NameRow settings={settings} name="last_name" label={t("accountSettings:profileOptions.lastName")} />
      <NameRow
        settings={settings}
        name="display_name"
        label={t("accountSettings:profileOptions.displayName")}
      />
      {!settings.isHidden("icon") && <IconRow settings={settings} />}
      {!settings.isHidden("theme") && settings.themed && <ThemeRow settings={settings} />}
      {!settings.isHidden("email") && <EmailRow settings={settings} />}
      {flagStore.isOn("enable-internationalization") && <LanguageRow settings={settings} />}
      <RosterIdRows settings={settings} />
      {settings.accountSettingsData.menuType !== "adminEditingTeacherSettings" && (
        <PhoneRow settings={settings} />
      )}
      {/* These steps change the account of whoever is signed in. */}
      {isOwn && !settings.isHidden("password") && (
        <>
          <PageRow
            model={settings}
            page="updatePassword"
            label={t("accountSettings:profileOptions.password")}
          />
          {!settings.isHidden("app_two_factor_authentication", "email_two_factor_authentication") && (
            <PageRow
              model={settings}
              page="twoFactorAuthentication"
              label={t("multiFactorAuth:multiFactorAuth")}
            />
          )}
        </>
      )}
      {hasSessions && (
        <PageRow
          model={settings}
          page="accountActivityDetails"
          label={t("accountSettings:profileOptions.accountActivityDetails")}
          testId=":open-acct-activity-details"
        />
      )}
    </SettingsSection>
  );
});

interface NameRowProps extends Props {
  /**
   * The name serves both as a key of `userInfo` and as a setting to ask permission for; the
   * intersection limits it to values valid as both.
   */
  name: AccountSetting & ("first_name" | "last_name" | "display_name");
  label: string;
}

const NameRow = observer(function NameRow({ settings, name, label }: NameRowProps) {
  // A missing name becomes "", so the input always gets a string.
  const value = settings.userInfo[name] ?? "";
  const permission = settings.permission(name);
  // Settles the hidden case here, which is why the section renders the three name rows without a
  // check. What is neither hidden nor readonly can be edited.
  if (permission === "hidden") return null;
  if (permission === "readonly") return <ValueRow label={label}>{value}</ValueRow>;
  return (
    <TextRow
      label={label}
      placeholder={label}
      required
      value={value}
      onChange={(text) => settings.edit({ [name]: text })}
    />
  );
});

/**
 * The picture shows for anyone who gets this row, but the menu for replacing it needs the
 * "editable" permission. Its two actions open different pages that lead to the same photo step.
 */
const IconRow = observer(function IconRow({ settings }: Props) {
  const t = useText("accountSettings");
  const { userInfo } = settings;
  return (
    <ValueRow label={t("accountSettings:profileOptions.icon")}>
      <span className={styles.icon}>
        <Avatar src={userInfo.profile_photo_url} altText="Profile Icon" />
        {settings.permission("icon") === "editable" && (
          <MoreOptionsMenu
            ariaLabel={t("accountSettings:profileOptions.editProfileIcon")}
            actions={[
              { title: "Camera", onClick: () => settings.open("profileCameraUpload") },
              { title: "Upload Image", onClick: () => settings.open("profileFileUpload") },
            ]}
          />
        )}
      </span>
    </ValueRow>
  );
});

const ThemeRow = observer(function ThemeRow({ settings }: Props) {
  const t = useText("accountSettings");
  const label = t("accountSettings:profileOptions.theme");
  const theme = <ThemeName theme={settings.themed?.theme} />;
  // The same theme name appears either way; the permission decides whether it is plain text or
  // leads to the picker.
  if (settings.permission("theme") !== "editable") return <ValueRow label={label}>{theme}</ValueRow>;
  return (
    <PageRow model={settings} page="edit_theme" label={`${label}:`}>
      {theme}
    </PageRow>
  );
});

const EmailRow = observer(function EmailRow({ settings }: Props) {
  const t = useText("accountSettings");
  const label = t("accountSettings:profileOptions.email");
  const { email } = settings.userInfo;
  // Goes by `canOpenEmail` instead of asking for a permission as the neighbouring rows do. The
  // address is shown in both cases.
  if (!settings.canOpenEmail) return <ValueRow label={label}>{email}</ValueRow>;
  return (
    <PageRow model={settings} page="updateEmail" label={`${label}:`}>
      {email}
    </PageRow>
  );
});

/** A language without texts of its own stays, until somebody chooses another one. */
const LanguageRow = observer(function LanguageRow({ settings }: Props) {
  const t = useText("accountSettings");
  const { language = "" } = settings.userInfo;
  // The set drops the current language if it is already among the locales, and `filter(Boolean)`
  // drops an empty one. With locales "en" and "es", a language of "fr" gives three options and
  // "es" gives two. A code without a name among the texts is shown as the code itself.
  const codes = [...new Set([...availableLocales, language])].filter(Boolean);
  return (
    <ChoiceRow
      label={`${t("accountSettings:profileOptions.preferredLanguage")}:`}
      placeholder={t("accountSettings:profileOptions.languageOptions.chooseLanguage")}
      value={language}
      options={codes.map((code) => ({
        value: code,
        label: findText(`accountSettings:profileOptions.languageOptions.${code}`) ?? code,
      }))}
      onChange={(code) => settings.edit({ language: code })}
    />
  );
});

/**
 * Each pair joins an `integration_type` with the field holding its ids. That field name is also
 * the end of the text key, so the two must stay the same.
 */
const ROSTERS = [
  ["clever", "cleverIds"],
  ["classlink", "classlinkIds"],
] as const;

const RosterIdRows = observer(function RosterIdRows({ settings }: Props) {
  const t = useText("accountSettings");
  const { accountSettingsData, isEditorAdministrator, isEditorStaff, userInfo } = settings;
  // Only those of a school's teacher are saved.
  const isEditable = isEditorStaff && accountSettingsData.menuType === "adminEditingTeacherSettings";
  return ROSTERS.map(([roster, name]) => {
    // Staff see both rows. An administrator sees the one that matches the person's integration:
    // with "clever" that is the Clever ids, and with another type or none there is no row. For a
    // row not shown the map yields false, which React skips.
    const isShown = isEditorStaff || (isEditorAdministrator && userInfo.integration_type === roster);
    return (
      isShown && (
        <TextRow
          key={roster}
          label={t(`accountSettings:profileOptions.${name}`)}
          placeholder={isEditable ? "Comma Separated List" : undefined}
          readOnly={!isEditable}
          value={accountSettingsData[name]}
          onChange={(ids) => settings.editRosterIds({ [name]: ids })}
        />
      )
    );
  });
});

const PhoneRow = observer(function PhoneRow({ settings }: Props) {
  const t = useText("accountSettings");
  const label = t("accountSettings:profileOptions.phone");
  // The default covers a missing number, so the input starts empty and stays controlled.
  const { mobile_number = "" } = settings.userInfo;
  const permission = settings.permission("phone");
  // The section has already left this row out when an administrator edits a teacher; the
  // permission decides in the other menus.
  if (permission === "hidden") return null;
  if (permission === "readonly") return <ValueRow label={label}>{mobile_number}</ValueRow>;
  // What is typed passes through `plainNumber` before it is saved, so the stored number can differ
  // from the text entered.
  return (
    <TextRow
      label={label}
      type="tel"
      autoComplete="tel"
      value={mobile_number}
      onChange={(number) => settings.edit({ mobile_number: plainNumber(number) })}
    />
  );
});
