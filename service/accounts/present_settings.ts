/*
 * Turns a person's row and settings into the account record that a certain viewer may see. Each
 * exported function serves one kind of viewer and adds its own fields to a common base from
 * presentToAll. A field that is added to that base therefore reaches owners and administrators
 * alike.
 */
import type { AccountInfo, CommunityStatus } from "../../src/core/records/account_settings";
import { list } from "../http/record_list";
import { photoUrl } from "../people/icons";
import { personSettings } from "../people/person_settings";
import { presentAuthUser } from "../people/present_account";
import { administersSchoolOf } from "../people/rights";
import { outsideIds } from "../people/roster_ids";
import { personRow, type PersonRow } from "../people/rows";
import type { Service } from "../service";

/** Who sees what of an account, field by field: whatever isn't named for them stays private. */

const COMMUNITY_STATUSES: Record<CommunityStatus, string> = {
  pioneer: "Kivora Pioneer",
  ambassador: "Kivora Ambassador",
  certified_educator: "Kivora Certified Educator",
};

/** For its owner: everything that the account settings show. */
export function presentAccount(service: Service, personId: string): AccountInfo {
  // The person has to exist, here as in the functions below: the exclamation mark checks nothing
  // while the code runs.
  const person = personRow(service.db, personId)!;
  const settings = personSettings(person);
  // The status picks the environment variable below, "pioneer" becoming PIONEER within its name.
  // Without a status no variable is read and the password stays undefined.
  const { community_status: status } = settings;
  return {
    ...presentAuthUser(service, personId),
    ...presentToAll(service, person),
    mobile_number: person.mobile_number ?? "",
    email_notification_enabled: settings.email_notification_enabled,
    sms_notification_enabled: settings.sms_notification_enabled,
    marketing_emails_enabled: settings.marketing_emails_enabled,
    include_in_school_directory: settings.include_in_school_directory,
    parent_email_notification_setting: settings.parent_email_notification_setting,
    parent_push_notification_setting: settings.parent_push_notification_setting,
    office_hours: settings.office_hours,
    // Kept here, so that only those who have the status ever get it.
    community_toolkit_password: status && process.env[`KIVORA_${status.toUpperCase()}_TOOLKIT_PASSWORD`],
  };
}

/** For an administrator of a teacher's school, who sees no other school's classes. */
export function presentManagedTeacher(service: Service, teacherId: string, adminId: string): AccountInfo {
  const person = personRow(service.db, teacherId)!;
  const settings = personSettings(person);
  // Only these two fields are taken from the full record. Spreading all of it, as for the owner,
  // would bring the unfiltered classes along.
  const { teaches, org_teaches_orgs_ids } = presentAuthUser(service, teacherId);
  // Tested class by class, since a teacher may have classes at several schools: with two here and
  // one elsewhere, two are left. The teacher needs a list of classes, even an empty one, or this
  // line throws.
  const managed = teaches!.objects.filter(({ class_id }) =>
    administersSchoolOf(service.db, adminId, class_id),
  );
  // The list and its ids are both built from the filtered classes, so that they agree and no id of
  // a left-out class slips through.
  return {
    ...presentToAll(service, person),
    teaches: list(managed),
    teaches_ids: managed.map(({ class_id }) => class_id),
    org_teaches_orgs_ids,
    email_notification_enabled: settings.email_notification_enabled,
    push_notification_enabled: settings.push_notification_enabled,
    sms_notification_enabled: settings.sms_notification_enabled,
    marketing_emails_enabled: settings.marketing_emails_enabled,
  };
}

/** For an administrator of a school at which somebody has a child. */
export function presentManagedFamily(service: Service, parentId: string): AccountInfo {
  const person = personRow(service.db, parentId)!;
  // A missing number becomes an empty text, as it does for the owner.
  return { ...presentToAll(service, person), mobile_number: person.mobile_number ?? "" };
}

/**
 * The base for every viewer in these functions. Settings such as notifications and office hours
 * stay out of it, and are added by those functions whose viewer may see them.
 */
function presentToAll(service: Service, person: PersonRow): AccountInfo {
  const { db } = service;
  // Without a community status its readable name is undefined as well, as the table of names is
  // asked only for a status that is there. A null address or account type also becomes undefined,
  // which JSON leaves out.
  const { community_status, first_became_community_status } = personSettings(person);
  return {
    person_id: person.person_id,
    display_name: person.display_name,
    first_name: person.first_name,
    last_name: person.last_name,
    email: person.email ?? undefined,
    profile_photo_url: photoUrl(service, person.photo),
    language: person.language,
    integration_type: person.account_type ?? undefined,
    clever_ids: outsideIds(db, person.person_id, "clever"),
    classlink_ids: outsideIds(db, person.person_id, "classlink"),
    community_status,
    readable_community_status: community_status && COMMUNITY_STATUSES[community_status],
    first_became_community_status,
  };
}
