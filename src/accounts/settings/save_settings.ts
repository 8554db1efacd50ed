import { accountStore } from "../../core/account/account_store";
import { post, type Params } from "../../core/api/request";
import type { AccountInfo } from "../../core/records/account_settings";
import { availableLocales } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";

/** They arrive although the page is closed meanwhile. */
const KEPT = { keepalive: true };

/**
 * Sends what was changed in the main menu, all at once. The rest may have changed elsewhere since the settings opened, and
 * stays. Rejects with an `ApiError`.
 */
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
  const others = { org_id: settings.orgId, user_id: person_id };
  settings.merge(
    await post<AccountInfo>("/api/person/update_settings", isOwn ? params : { ...params, ...others }, KEPT),
  );
}

async function savePush({ userInfo, edits }: AccountSettingsController, hasAccount: boolean): Promise<void> {
  if (edits.push_notification_enabled === undefined) return;
  const params = {
    enabled: edits.push_notification_enabled,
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
        push_enabled: settings.edits.push_notification_enabled,
      },
      KEPT,
    ),
  );
}

function settingsOf({ edits, userInfo }: AccountSettingsController): Params {
  const { push_notification_enabled: _, mobile_number: phone, language, ...others } = edits;
  const { first_name, last_name } = userInfo;
  return {
    ...others,
    // Nobody is left without a name.
    ...(others.display_name === "" && { display_name: [first_name, last_name].filter(Boolean).join(" ") }),
    phone,
    language: availableLocales.find((locale) => locale === language),
  };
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
