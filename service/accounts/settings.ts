import type { AccountInfo, CommunityStatus } from "../../src/core/records/account_settings";
import type { AccountSetting, AccountSettingsPermissions } from "../../src/core/records/dashboard";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import type { Parameters } from "../http/parameters";
import { allow, type Actor, type PersonSession } from "../rights";
import { isOnlyStudent } from "../people/only_student";
import { presentAuthUser } from "../people/present_account";
import { list } from "../http/record_list";
import { rolesOf } from "../people/roles";
import { outsideIds } from "../people/roster_ids";
import { personRow } from "../people/rows";
import { administersSchoolOf, administersSchoolOfPerson } from "../people/rights";
import { THEMES } from "../people/themes";
import type { Service } from "../service";
import { keepConsents, parseConsents } from "./consents";
import {
  changePersonSettings,
  FREQUENCIES,
  personSettings,
  type PersonSettings,
} from "../people/person_settings";
import { accountSettingsPermissions } from "./settings_permissions";

const COMMUNITY_STATUSES: Record<CommunityStatus, string> = {
  pioneer: "Kivora Pioneer",
  ambassador: "Kivora Ambassador",
  certified_educator: "Kivora Certified Educator",
};

const EMPTY_NAMES = {
  first_name: "The first name is empty.",
  last_name: "The last name is empty.",
  display_name: "The display name is empty.",
};

/** Everything that the account settings show. */
export function presentAccount(service: Service, personId: string): AccountInfo {
  const { db } = service;
  const person = personRow(db, personId)!;
  const { theme_id: _theme, password_before_google: _secret, ...shown } = personSettings(person);
  const { community_status, ...settings } = shown;
  return {
    ...presentAuthUser(service, personId),
    ...settings,
    ...(community_status && {
      community_status,
      readable_community_status: COMMUNITY_STATUSES[community_status],
      // Kept here, so that only those who have the status ever get it.
      community_toolkit_password: process.env[`KIVORA_${community_status.toUpperCase()}_TOOLKIT_PASSWORD`],
    }),
    mobile_number: person.mobile_number ?? "",
    integration_type: person.account_type ?? undefined,
    clever_ids: outsideIds(db, personId, "clever"),
    classlink_ids: outsideIds(db, personId, "classlink"),
  };
}

/**
 * For an administrator of a school that looks after the account. The owner's family, what they got for helping others,
 * and what they do elsewhere stay theirs.
 */
export function presentManagedAccount(service: Service, personId: string, adminId: string): AccountInfo {
  const account = presentAccount(service, personId);
  const isManaged = (classId: string) => administersSchoolOf(service.db, adminId, classId);
  const managed = (classes: AccountInfo["teaches"]) =>
    list((classes?.objects ?? []).filter(({ class_id }) => isManaged(class_id)));
  return {
    ...account,
    teaches: managed(account.teaches),
    teaches_ids: account.teaches_ids?.filter(isManaged),
    archived_teaches_ids: account.archived_teaches_ids?.filter(isManaged),
    attends: managed(account.attends),
    attends_ids: account.attends_ids?.filter(isManaged),
    archived_attends_ids: account.archived_attends_ids?.filter(isManaged),
    children: undefined,
    children_ids: undefined,
    community_toolkit_password: undefined,
    access_to_classes: undefined,
    access_to_classes_ids: undefined,
    org_family_org_ids: undefined,
  };
}

export function accountInfo({ service, session }: ApiRequest<PersonSession>): { user: AccountInfo } {
  return { user: presentAccount(service, session.personId) };
}

/** One's own settings, or those of a family member at a school that one administers. */
export function updateSettings({ service, db, parameters, session }: ApiRequest<PersonSession>): AccountInfo {
  const personId = parameters.optionalText("user_id") ?? session.personId;
  const isOwn = personId === session.personId;
  allow(
    isOwn ||
      (rolesOf(db, personId).includes("parent") && administersSchoolOfPerson(db, session.personId, personId)),
  );
  const permissions = accountSettingsPermissions(db, personId);
  // Names, number and theme stay the family member's own.
  if (!isOwn)
    for (const name of ["first_name", "last_name", "display_name", "phone", "theme"] as const) {
      permissions[name] = "readonly";
    }
  saveSettings(service, personId, parameters, permissions);
  if (!isOwn) return presentManagedAccount(service, personId, session.personId);
  keepConsents(service, personId, parseConsents(parameters.optionalText("data_protection_requirements")));
  return presentAccount(service, personId);
}

/** Every save sends the whole form: what the person may not change is passed over without a word. */
export function saveSettings(
  { db }: Service,
  personId: string,
  parameters: Parameters,
  permissions: AccountSettingsPermissions,
): void {
  const ifEditable = (setting: AccountSetting, value: string | undefined) =>
    permissions[setting] === "editable" ? value : undefined;
  const person = personRow(db, personId)!;
  const language = parameters.optionalText("language");
  const name = (part: "first_name" | "last_name" | "display_name") => {
    const typed = ifEditable(part, parameters.typed(part)) ?? person[part];
    // Some people have only one name, but nobody loses one by accident.
    if (!typed && person[part]) throw refused("Please enter a name.", EMPTY_NAMES[part]);
    return typed.slice(0, 200);
  };
  db.put("person", {
    ...person,
    first_name: name("first_name"),
    last_name: name("last_name"),
    display_name: name("display_name"),
    mobile_number: ifEditable("phone", readPhone(parameters)) ?? person.mobile_number,
    language: language && /^[a-z]{2,3}(-\w{2,4})?$/i.test(language) ? language : person.language,
  });

  const changes: Partial<PersonSettings> = {};
  for (const [key, setting] of [
    ["email_notification_enabled", "email_notifications"],
    ["sms_notification_enabled", "sms_notifications"],
    ["marketing_emails_enabled", "product_updates"],
    ["include_in_school_directory", "school_record"],
  ] as const) {
    if (permissions[setting] === "editable") changes[key] = parameters.optionalFlag(key);
  }
  for (const key of ["parent_email_notification_setting", "parent_push_notification_setting"] as const) {
    const chosen = ifEditable("parent_notification_settings", parameters.optionalText(key));
    changes[key] = FREQUENCIES.find((frequency) => frequency === chosen);
  }
  const themeId = ifEditable("theme", parameters.optionalText("theme_id"));
  changes.theme_id = THEMES.find(({ theme_id }) => theme_id === themeId)?.theme_id;
  changePersonSettings(db, personId, changes);
}

/** Also on the device of a class, but not for adults who learn there. */
export function updatePushSettings({ db, parameters, session }: ApiRequest<Actor>): void {
  allow(session.kind === "person" || isOnlyStudent(db, session.personId));
  changePersonSettings(db, session.personId, { push_notification_enabled: parameters.flag("enabled") });
}

/** People part the digits in many ways, and some add an extension. */
function readPhone(parameters: Parameters): string | undefined {
  const typed = parameters.typed("phone")?.trim();
  if (typed && !/^[+(]?\d[\d\s()./-]{4,24}(\s*(x|ext\.?)\s*\d{1,6})?$/i.test(typed)) {
    throw refused("This is no telephone number.", "Please check it.");
  }
  return typed;
}
