import { accountStore } from "../../core/account/account_store";
import { post, type Params } from "../../core/api/request";
import type { AccountInfo } from "../../core/records/account_settings";
import { availableLocales } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";

/** They arrive although the page is closed meanwhile. */
const KEPT = { keepalive: true };

/** Sends what the main menu shows, all at once. Rejects with an `ApiError`. */
export async function saveSettings(settings: AccountSettingsController): Promise<void> {
  const { menuType } = settings.accountSettingsData;
  if (menuType === "adminEditingTeacherSettings") return saveTeacher(settings);
  const isOwn = menuType === "editingOwnSettings";
  // Students of a class only choose whether they are told.
  const hasAccount = accountStore.isAuthedUser();
  await Promise.all([hasAccount && savePerson(settings, isOwn), isOwn && savePush(settings, hasAccount)]);
}

async function savePerson(settings: AccountSettingsController, isOwn: boolean): Promise<void> {
  const params = settingsOf(settings);
  const { person_id } = settings.userInfo;
  // Without the id, the administrator's own settings would take these values.
  const others = { org_id: settings.orgId, user_id: person_id, ...frequenciesOf(settings.userInfo) };
  settings.merge(
    await post<AccountInfo>("/api/person/update_settings", isOwn ? params : { ...params, ...others }, KEPT),
  );
}

async function savePush({ userInfo }: AccountSettingsController, hasAccount: boolean): Promise<void> {
  const params = {
    enabled: userInfo.push_notification_enabled ?? false,
    user_id: hasAccount ? undefined : userInfo.person_id,
  };
  await post("/api/person/update_push_notification_settings", params, KEPT);
}

async function saveTeacher(settings: AccountSettingsController): Promise<void> {
  const { userInfo } = settings;
  settings.merge(
    await post<AccountInfo>(
      "/api/org/update_teacher_settings",
      {
        ...settingsOf(settings),
        ...(settings.isEditorStaff && rosterIdsOf(settings)),
        org_id: settings.orgId,
        teacher_id: userInfo.person_id,
        push_enabled: userInfo.push_notification_enabled,
      },
      KEPT,
    ),
  );
}

function settingsOf(settings: AccountSettingsController): Params {
  const { userInfo } = settings;
  const { first_name, last_name, display_name, language = "" } = userInfo;
  return {
    first_name,
    last_name,
    display_name: display_name || [first_name, last_name].filter(Boolean).join(" "),
    phone: userInfo.mobile_number ?? "",
    language: availableLocales.some((locale) => locale === language) ? language : undefined,
    email_notification_enabled: userInfo.email_notification_enabled,
    sms_notification_enabled: userInfo.sms_notification_enabled,
    marketing_emails_enabled: userInfo.marketing_emails_enabled,
    include_in_school_directory: userInfo.include_in_school_directory,
    ...(settings.permission("parent_notification_settings") === "editable" && frequenciesOf(userInfo)),
  };
}

function frequenciesOf({
  parent_email_notification_setting,
  parent_push_notification_setting,
}: AccountInfo): Params {
  return { parent_email_notification_setting, parent_push_notification_setting };
}

/** The ids by which Clever and ClassLink know the teacher. */
function rosterIdsOf({ accountSettingsData, userInfo }: AccountSettingsController): Params {
  const clever = accountSettingsData.cleverIds.trim();
  const classlink = accountSettingsData.classlinkIds.trim();
  const { clever_ids, classlink_ids } = userInfo;
  const stored = (classlink_ids ?? []).join(",");
  return {
    clever_ids: clever || undefined,
    remove_clever_ids: (!clever && Boolean(clever_ids?.length)) || undefined,
    classlink_ids: classlink && classlink !== stored ? classlink : undefined,
    remove_classlink_ids: (!classlink && Boolean(classlink_ids?.length)) || undefined,
  };
}
