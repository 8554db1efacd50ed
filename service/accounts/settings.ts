/*
 * Shows and saves account settings. Everything that arrives with the settings form goes through
 * saveSettings, whose caller supplies a table of permissions; updateSettings picks that table by
 * whose account it is. Names, phone and language are written to the person's row, the remaining
 * choices are gathered and handed to changePersonSettings. The push switch has its own request and
 * uses no such table.
 */
import type { AccountInfo } from "../../src/core/records/account_settings";
import type { AccountSetting, AccountSettingsPermissions } from "../../src/core/records/dashboard";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import type { Parameters } from "../http/parameters";
import { allow, type Actor, type PersonSession } from "../rights";
import { isOnlyStudent } from "../people/only_student";
import { personRow } from "../people/rows";
import { administersSchoolOfFamily } from "../people/rights";
import { THEMES } from "../people/themes";
import type { Service } from "../service";
import { keepConsents, parseConsents } from "./consents";
import { changePersonSettings, FREQUENCIES, type PersonSettings } from "../people/person_settings";
import { presentAccount, presentManagedFamily } from "./present_settings";
import { accountSettingsPermissions, managedFamilyPermissions } from "./settings_permissions";

const EMPTY_NAMES = {
  first_name: "The first name is empty.",
  last_name: "The last name is empty.",
  display_name: "The display name is empty.",
};

export function accountInfo({ service, session }: ApiRequest<PersonSession>): { user: AccountInfo } {
  return { user: presentAccount(service, session.personId) };
}

/** One's own settings, or those of a family member at a school that one administers. */
export function updateSettings({ service, db, parameters, session }: ApiRequest<PersonSession>): AccountInfo {
  const personId = parameters.optionalText("user_id") ?? session.personId;
  if (personId !== session.personId) {
    allow(administersSchoolOfFamily(db, session.personId, personId));
    // This table marks nothing as editable, so of the form only the language, which asks for no
    // permission, can reach the person's row.
    saveSettings(service, personId, parameters, managedFamilyPermissions(db, personId));
    return presentManagedFamily(service, personId);
  }
  saveSettings(service, personId, parameters, accountSettingsPermissions(db, personId));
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
  // Undefined stands for both "not sent" and "not editable", so callers can fall back to the
  // stored value with ??.
  const ifEditable = (setting: AccountSetting, value: string | undefined) =>
    permissions[setting] === "editable" ? value : undefined;
  const person = personRow(db, personId)!;
  const language = parameters.optionalText("language");
  const name = (part: "first_name" | "last_name" | "display_name") => {
    // An empty text isn't undefined and therefore survives the ??. Clearing a stored "Ada" is
    // refused below, while an empty last name that was empty before passes.
    const typed = ifEditable(part, parameters.typed(part)) ?? person[part];
    // Some people have only one name, but nobody loses one by accident.
    if (!typed && person[part]) throw refused("Please enter a name.", EMPTY_NAMES[part]);
    return typed.slice(0, 200);
  };
  // The stored row is spread first, so columns not named here keep their values. An emptied phone
  // field clears the number, because ?? replaces only undefined or null. For the language, "en"
  // and "pt-BR" fit the pattern; "english" doesn't, and the old one stays.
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
    // A setting that isn't editable gets no key in changes at all.
    if (permissions[setting] === "editable") changes[key] = parameters.optionalFlag(key);
  }
  for (const key of ["parent_email_notification_setting", "parent_push_notification_setting"] as const) {
    const chosen = ifEditable("parent_notification_settings", parameters.optionalText(key));
    // Only a listed frequency gets through: an unknown, absent or forbidden choice finds no match
    // and becomes undefined. The theme below is matched against its list in the same way.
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
  // After an optional + or bracket and a first digit come 4 to 24 digits or separators, so "1234"
  // is too short and "12345" passes, as does "+1 (555) 010-0199 ext. 12". An empty text skips the
  // check and is returned as it is, which lets people remove their number. The check runs before
  // permissions are considered, so a malformed number is refused even where the phone isn't
  // editable.
  if (typed && !/^[+(]?\d[\d\s()./-]{4,24}(\s*(x|ext\.?)\s*\d{1,6})?$/i.test(typed)) {
    throw refused("This is no telephone number.", "Please check it.");
  }
  return typed;
}
