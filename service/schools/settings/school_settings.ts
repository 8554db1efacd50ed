import type { ClassSettings } from "../../../src/core/records/class_settings";
import type { OrgInfo, SchoolDefaults } from "../../../src/core/records/school";
import type { ChangedSchool } from "../../../src/core/records/school_settings";
import { isNetwork, readNetworks } from "../../../src/core/shared/networks";
import { withChanges } from "../../../src/core/shared/with_changes";
import { changeSettings } from "../../classes/settings/change_settings";
import { orgInfo } from "../present_school";
import { featureFlags } from "../../core/feature_flags";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken, refused } from "../../http/errors";
import { lockedMessagingSettings, MESSAGING_SETTINGS } from "../../messaging/start_rights";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { changedClassSettings } from "../../people/class_settings";
import { keepFamilyAccess } from "../../people/families/access";
import { orgRow, type ClassRow } from "../../people/rows";
import { isStaff } from "../../people/rights";
import { CLASS_CHOICES, schoolChoices } from "../../people/school_choices";
import { changeSchoolSettings, schoolSettings, type SchoolSettings } from "../../people/school_settings";
import { noteDeed } from "../../core/deeds";

type Request = ApiRequest<PersonSession>;

function change(request: Request, orgId: string, changes: Partial<SchoolSettings>): OrgInfo {
  changeSchoolSettings(request.db, orgId, changes);
  return orgInfo(request);
}

const ROLES = ["", "org_admin", "org_admin,teacher", "org_admin,teacher,student"];

/**
 * What a school sets for all its classes, also those that come. Whether a class is open to families isn't written into
 * it: each keeps its own choice for the day when teachers decide again.
 */
export function setSchoolDefaults(request: Request): ChangedSchool {
  const { service, db, parameters, session } = request;
  const orgId = administeredSchool(request);
  const former = schoolChoices(db, orgId);
  // What is missing is left to teachers; but the page never sends the stars where their flag hides them.
  const showsStars = featureFlags(service, session.personId, orgId)["show-rating-scale-class-setting"];
  const rolesOf = (name: keyof SchoolDefaults) => {
    const roles = parameters.typed(name);
    if (roles !== undefined && !ROLES.includes(roles)) throw refused("There are no such roles.");
    return roles;
  };
  const flags = Object.keys(CLASS_CHOICES).map((name) => [name, parameters.optionalFlag(name)]);
  const defaults = {
    ...(Object.fromEntries(flags) as Record<keyof typeof CLASS_CHOICES, boolean | undefined>),
    rating_scale: showsStars
      ? parameters.number("rating_scale")
      : (former.rating_scale as number | undefined),
    parent_access_enabled: parameters.optionalFlag("parent_access_enabled"),
    auth_email_2fa_required_roles: rolesOf("auth_email_2fa_required_roles"),
    sso_required_roles: rolesOf("sso_required_roles"),
  } satisfies Record<keyof SchoolDefaults, unknown>;
  if (![undefined, 3, 4, 5, 6].includes(defaults.rating_scale)) {
    throw refused("A rating has 3 to 6 stars.");
  }
  const decides = (choices: Record<string, unknown>) => choices.parent_access_enabled !== undefined;
  return db.transaction(() => {
    if (decides(former) !== decides(defaults)) keepFamilyAccess(db, orgId);
    // Whole, as what is missing now is left to teachers again.
    db.change("org", { org_id: orgId, settings: { default_class_settings: null } });
    const org = change(request, orgId, { default_class_settings: defaults });
    const confirmsAll = !parameters.has("changed_setting");
    changeClasses(request, orgId, choicesForClasses(former, defaults, confirmsAll));
    return { org };
  });
}

/**
 * Pages send all that a school has decided. Only what is new reaches the classes: what their teachers have chosen since
 * is theirs. Whoever confirms all of them once more wants all classes to have them again.
 */
function choicesForClasses(
  former: Record<string, unknown>,
  defaults: Record<string, unknown>,
  confirmsAll: boolean,
): Partial<ClassSettings> {
  const changed = Object.keys(defaults).filter((name) => defaults[name] !== former[name]);
  return Object.fromEntries(
    Object.entries(CLASS_CHOICES)
      .filter(([name]) => (confirmsAll && !changed.length) || changed.includes(name))
      // JSON leaves out what is left to teachers.
      .map(([name, setting]) => [setting, defaults[name]]),
  );
}

/** The older form of the same: it also sets how students sign in. */
export function editClassSettings(request: Request): void {
  const { db, session } = request;
  const orgId = administeredSchool(request);
  // Kivora's staff type the id.
  if (!db.has("SELECT 1 FROM org WHERE org_id = @orgId", { orgId })) {
    throw gone("There is no school with this id.");
  }
  const { parent_access_enabled, parent_sharing_enabled } = request.parameters.all();
  const own = schoolChoices(db, orgId).parent_access_enabled;
  if (
    parent_access_enabled &&
    own !== undefined &&
    own !== request.parameters.flag("parent_access_enabled")
  ) {
    throw overtaken(
      "The school decides about family access itself.",
      "Please change it in the school's settings. Nothing was changed.",
    );
  }
  const changes = changedClassSettings(request.parameters);
  if (parent_access_enabled) changes.parent_access = request.parameters.flag("parent_access_enabled");
  if (parent_sharing_enabled) {
    changes.parent_item_sharing_enabled = request.parameters.flag("parent_sharing_enabled");
  }
  changeClasses(request, orgId, changes);
  if (isStaff(db, session.personId)) noteDeed(request, orgId, "settings of all classes changed");
}

/** Those of the school, and those that come. */
function changeClasses({ service, db }: Request, orgId: string, changes: Partial<ClassSettings>): void {
  db.transaction(() => {
    // What is left to teachers again goes.
    const entries = Object.entries(changes).map(([name, value]) => [name, value ?? null]);
    changeSchoolSettings(db, orgId, { new_class_settings: Object.fromEntries(entries) });
    if (!Object.values(changes).some((value) => value !== undefined)) return;
    const classes = db.all<ClassRow>("SELECT * FROM class WHERE org_id = @orgId", { orgId });
    for (const row of classes) changeSettings(service, row, changes);
  });
}

export function setTrustedNetworks(request: Request): ChangedSchool {
  const orgId = administeredSchool(request);
  const trusted_ips = readNetworks(request.parameters.optionalText("trusted_ips") ?? "");
  const wrong = trusted_ips.find((network) => !isNetwork(network));
  if (wrong) throw refused("This is no network.", `"${wrong}" isn't in the CIDR format.`);
  // The page says what it began with: another administrator may have added or removed some meanwhile.
  const former = request.parameters.typed("former_trusted_ips");
  const { trusted_ips: stored } = schoolSettings(orgRow(request.db, orgId));
  const before = former === undefined ? stored : readNetworks(former);
  return {
    org: change(request, orgId, { trusted_ips: withChanges(stored, { before, after: trusted_ips }) }),
  };
}

export function setHistoricAccess(request: Request): { school: OrgInfo } {
  const teacher_historic_data_access = request.parameters.flag("teacher_hist_data_access_enabled");
  return { school: change(request, administeredSchool(request), { teacher_historic_data_access }) };
}

/** What the district has fixed for all its schools stays. */
export function setMessagingPermissions(request: Request): { school: OrgInfo } {
  const { db, parameters } = request;
  const orgId = administeredSchool(request);
  const locked = lockedMessagingSettings(db, orgId);
  const free = Object.keys(MESSAGING_SETTINGS).filter((name) => !locked.includes(name));
  const changes = Object.fromEntries(
    free.flatMap((name) => {
      const value = parameters.optionalText(name);
      if (value && !/^[A-Z_]{1,40}$/.test(value)) throw refused("There is no such choice.");
      return value ? [[name, value]] : [];
    }),
  );
  return { school: change(request, orgId, changes) };
}

/** People with an address there may be brought to the school. So only Kivora's staff decide about them. */
export const changeDomains =
  (isAdded: boolean) =>
  (request: Request): ChangedSchool => {
    const { db, parameters, session } = request;
    allow(isStaff(db, session.personId));
    const orgId = administeredSchool(request);
    const typed = parameters.text("domain");
    const domain = isAdded ? checkedDomain(typed) : typed.trim().toLowerCase();
    const { valid_domains } = schoolSettings(orgRow(db, orgId));
    const others = valid_domains.filter((other) => other !== domain);
    noteDeed(request, orgId, `domain ${domain} ${isAdded ? "added" : "removed"}`);
    return { org: change(request, orgId, { valid_domains: isAdded ? [...others, domain] : others }) };
  };

export function checkedDomain(typed: string): string {
  const domain = typed.trim().toLowerCase();
  if (/^[a-z0-9-]+(\.[a-z0-9-]+)+$/.test(domain)) return domain;
  throw refused("This is no domain.", "Please write it like school.example.");
}
