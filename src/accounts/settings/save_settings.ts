import { accountStore } from "../../core/account/account_store";
import { post, type Params } from "../../core/api/request";
import type { AccountInfo } from "../../core/records/account_settings";
import { wholeName } from "../../core/shared/names";
import { availableLocales } from "../../strings";

/** They arrive although the page is closed meanwhile. */
const KEPT = { keepalive: true };

export type MenuType = "editingOwnSettings" | "adminEditingTeacherSettings" | "adminEditingFamilySettings";

/** Joined with commas, as one types them. */
export interface RosterIds {
  cleverIds: string;
  classlinkIds: string;
}

interface ChangedSettings {
  menuType: MenuType;
  userInfo: AccountInfo;
  edits: Partial<AccountInfo>;
  /** The school whose administrator changes them. */
  orgId?: string;
  /** What Kivora's staff have typed in the fields for them. */
  rosterIds: Partial<RosterIds>;
}

/**
 * Sends what was changed in the main menu, all at once. The rest may have changed elsewhere since the settings opened, and
 * stays. Resolves to what is stored then. Rejects with an `ApiError`.
 */
export async function saveSettings(settings: ChangedSettings): Promise<Partial<AccountInfo>> {
  if (settings.menuType === "adminEditingTeacherSettings") return saveTeacher(settings);
  const isOwn = settings.menuType === "editingOwnSettings";
  // Students of a class only choose whether they are told.
  const hasAccount = accountStore.isAuthedUser();
  const [stored] = await Promise.all([
    hasAccount ? savePerson(settings, isOwn) : {},
    isOwn && savePush(settings, hasAccount),
  ]);
  return stored;
}

function savePerson(settings: ChangedSettings, isOwn: boolean): Promise<AccountInfo> {
  const params = settingsOf(settings);
  // Without the id, the administrator's own settings would take these values.
  const others = { org_id: settings.orgId, user_id: settings.userInfo.person_id };
  return post("/api/person/update_settings", isOwn ? params : { ...params, ...others }, KEPT);
}

async function savePush({ userInfo, edits }: ChangedSettings, hasAccount: boolean): Promise<void> {
  if (edits.push_notification_enabled === undefined) return;
  const params = {
    enabled: edits.push_notification_enabled,
    user_id: hasAccount ? undefined : userInfo.person_id,
  };
  await post("/api/person/update_push_notification_settings", params, KEPT);
}

function saveTeacher(settings: ChangedSettings): Promise<AccountInfo> {
  const params = {
    ...settingsOf(settings),
    ...rosterIdsOf(settings.rosterIds),
    org_id: settings.orgId,
    teacher_id: settings.userInfo.person_id,
    push_enabled: settings.edits.push_notification_enabled,
  };
  return post("/api/org/update_teacher_settings", params, KEPT);
}

function settingsOf({ edits, userInfo }: ChangedSettings): Params {
  const { push_notification_enabled: _, mobile_number: phone, language, ...others } = edits;
  return {
    ...others,
    // Nobody is left without a name.
    ...(others.display_name === "" && { display_name: wholeName(userInfo) }),
    phone,
    language: availableLocales.find((locale) => locale === language),
  };
}

/** By which Clever and ClassLink know the teacher. */
function rosterIdsOf({ cleverIds, classlinkIds }: Partial<RosterIds>): Params {
  const changed = Object.entries({ clever_ids: cleverIds?.trim(), classlink_ids: classlinkIds?.trim() });
  return Object.fromEntries(
    changed.map(([name, ids]) => (ids === "" ? [`remove_${name}`, true] : [name, ids])),
  );
}
