/*
 * Holds the state of the form for a school account and carries out its saving, for a new account
 * as well as for one named by orgId. The address fills the form first; for an existing account,
 * what the service has then takes its place. A save runs in a fixed order: the school and district
 * are checked, the school record is written to the directory, the remaining fields are checked,
 * and then the account is created or edited, because that request needs the record's id. A refusal
 * or a failed request leaves saved unset, so the form stays for another try.
 */
import { observableRef } from "mobx";
import { confirmThat } from "../../console/alerts/browser_dialogs";
import { orTell } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { orgDataManager } from "../../console/data/org_data_manager";
import { LeaveQuestion } from "../../console/navigation/leave_question";
import { ScreenController } from "../../console/screen";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { OrgInfo, SchoolRecord } from "../../core/records/school";
import type { NewAdmin } from "../../core/records/staff_creation";
import { EditedRecord } from "../../core/store/edited_record";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { withChanges } from "../../core/shared/with_changes";
import { tell } from "../../design/dialogs/ask";
import { AdminRows } from "./admin_rows";
import { DistrictChoice } from "./district_choice";
import { orEmptied } from "./emptied";
import { RecordChoice } from "./school_record/record_choice";

/**
 * Both the starting values and what clear puts back.
 */
const EMPTY = { name: "", domains: "", cleverId: "", classLinkId: "" };

/** A new school, or one that is changed: then the address names it. */
export class SchoolForm extends ScreenController {
  /**
   * Whether this is set decides between editing and creating throughout the class. Fields are set
   * up in the order they stand in, so it must come before school, which reads it, just as #form
   * must come before change.
   */
  readonly orgId = this.route.params.orgId;
  readonly #form = new EditedRecord({ ...EMPTY, restrictsLessons: false });
  readonly change = this.#form.change;
  readonly admins = new AdminRows();
  readonly leaving = new LeaveQuestion();
  readonly district = new DistrictChoice();
  readonly school = new RecordChoice(this.route.params, Boolean(this.orgId));
  readonly saving = new OneAtATime();
  /** What was made or changed. The form is done with. */
  @observableRef accessor saved: OrgInfo | undefined;
  /**
   * The order counts. Country names must be there before school.begin turns the address's country
   * and state into words, and #take comes last so that the account's own school replaces what
   * begin has entered from the address.
   */
  readonly loaded = new Loaded(async () => {
    const org = this.orgId ? await orgDataManager.load(this.orgId, { fresh: true }) : undefined;
    await locationService.asyncUpdateLocationData();
    this.school.begin();
    if (org) this.#take(org);
    return true;
  });

  get fields() {
    return this.#form.edited;
  }

  /**
   * Parameters missing from the address become empty strings, so the boxes have text from the
   * start.
   */
  override start(): void {
    const { name = "", valid_domains: domains = "", clever_id: cleverId = "" } = this.route.params;
    this.change({ name, domains, cleverId });
    this.admins.reset(adminsIn(this.route.params));
    this.onLeave(this.leaving.end);
  }

  #take(org: OrgInfo): void {
    // An account that has a district keeps it: the choice is locked. One without a district
    // returns early and can still be given one.
    const { district_id: id, district_name: name = "", school_record } = org;
    // Whatever stood in the address was for a new one.
    this.#form.take(fieldsOf(org), this.fields);
    if (school_record) this.school.present(school_record);
    if (!id) return;
    this.district.choose({ id, name });
    this.district.isLocked = true;
  }

  /** Most schools are in the directory under the same name. */
  findRecord = (): void => {
    // A blank name would make search put up a message, so nothing is searched then.
    if (this.fields.name.trim()) this.school.search(this.fields.name);
  };

  clear = (): void => {
    // Nothing is touched until the question is answered with yes. school.clear leaves a blank
    // record, not none, so a save straight after it is refused for the missing name and city.
    if (!confirmThat("Are you sure you want to clear the form?")) return;
    this.change(EMPTY);
    this.district.choose();
    this.admins.reset();
    this.school.clear();
    this.leaving.end();
  };

  /** Most often for the same district: its people and domains stay. */
  createAnother = (): void => {
    // The school must be cleared along with the name, or the next account would be tied to the
    // same school record.
    this.change({ name: "", cleverId: "", classLinkId: "" });
    this.school.clear();
    this.saved = undefined;
  };

  /**
   * The question about leaving is called off only after success; after a refusal there is still
   * unsaved work.
   */
  save = (): Promise<void> =>
    this.saving.run(async () => {
      const saved = await this.#save();
      this.saved = saved;
      if (saved) this.leaving.end();
    });

  /**
   * The conditions run from left to right, so nothing is sent before the school and district have
   * passed. The checks in #mayChange and #mayCreate come after the record was saved.
   */
  async #save(): Promise<OrgInfo | undefined> {
    if (!this.#hasSchool() || !this.#hasDistrict() || !(await this.#saveRecord())) return undefined;
    if (this.orgId) return this.#mayChange() ? this.#edit(this.orgId) : undefined;
    return this.#mayCreate() ? this.#create() : undefined;
  }

  /**
   * The record can be there and still be blank, so its four needed texts are checked too. Text of
   * nothing but spaces counts as missing.
   */
  #hasSchool(): boolean {
    const { record } = this.school;
    if (!record) return refuse("Please associate this org with a school.");
    const { school_name, city, country, state } = record;
    if ([school_name, city, country, state].every((text) => text?.trim())) return true;
    return refuse("Please ensure that the school record has a name, city, state/province, and country!");
  }

  /**
   * Having no district is allowed, but not by accident. Text that was typed without choosing a
   * district is refused, and so is a Clever or ClassLink id without one: a cleverId of "12" and no
   * district stops the save.
   */
  #hasDistrict(): boolean {
    const { chosen, typed } = this.district;
    if (chosen) return true;
    if (typed.trim()) {
      return refuse(
        "Please select a district or clear out the input box to create the org with no district.",
        "Entered District Not Valid",
      );
    }
    const { cleverId, classLinkId } = this.fields;
    return (
      !(cleverId.trim() || classLinkId.trim()) || refuse("Please select a district.", "No District Selected")
    );
  }

  /**
   * The setting is a list parted by spaces; the filter drops the empty pieces that doubled spaces
   * would leave.
   */
  get #isOfStaff(): boolean {
    return this.admins.haveAddressWith(buildSettings.staffEmailDomains.split(" ").filter(Boolean));
  }

  /** It stays even where the school is refused, and the next try finds it. */
  async #saveRecord(): Promise<boolean> {
    // orTell gives nothing when the request failed, and that ends the save. On success keep notes
    // the id, so a second try edits this record and doesn't create a twin.
    const reply = await orTell(this.#sendRecord());
    if (reply) this.school.keep(reply.school_record);
    return Boolean(reply);
  }

  async #sendRecord(): Promise<{ school_record: SchoolRecord }> {
    // Must come before the record is read: renew puts a new object in its place, with the
    // directory's latest values under the changes made here.
    await this.school.renew();
    const record = this.school.record!;
    const { countryCode, stateCode } = record;
    // Codes go ahead of names: a country of "Canada" with the code "CA" is sent as "CA". A place
    // without a known code is sent as it was written.
    const sent = { ...record, country: countryCode || record.country, state: stateCode || record.state };
    if (record.school_record_id) return post("/api/school/edit_school_record", sent);
    const is_test_record = this.#isOfStaff && confirmThat("Create as a test school record");
    return post("/api/school/create_school_record", { ...sent, is_test_record });
  }

  /**
   * Admins aren't checked, since an edit doesn't send them.
   */
  #mayChange(): boolean {
    const { name, domains } = this.fields;
    if (!name.trim()) return refuse("School name required");
    if (domains.trim()) return true;
    return refuse("You must provide at least one valid domain when updating a school", "Missing Domain");
  }

  #mayCreate(): boolean {
    const { fields, admins } = this;
    if (!fields.name.trim()) return refuse("School name required");
    // Blank rows go first, so that an unused one doesn't count as incomplete. If none is left, one
    // is added again, to leave something to fill in.
    admins.dropBlank();
    if (!admins.rows.length || !admins.areComplete()) {
      if (!admins.rows.length) admins.append();
      return refuse("Please add at least 1 admin");
    }
    if (!fields.domains.trim()) {
      return refuse(
        "You must provide at least one valid domain when creating a new school",
        "Missing Domain",
      );
    }
    return !this.#isOfStaff || confirmThat("Are you sure you want to create this as a test school?");
  }

  /** What both requests say. */
  get #params() {
    // The ids are compared with the stored ones to tell an emptied box from an unused one. With
    // "12" stored, an empty box sends ""; with nothing stored, it leaves the id out. Reading this
    // needs a chosen record, which #hasSchool has made sure of.
    const { fields, district, school } = this;
    const { cleverId, classLinkId } = this.#form.stored;
    return {
      org_name: fields.name.trim(),
      school_record_id: school.record!.school_record_id,
      lesson_restriction_enabled: fields.restrictsLessons,
      clever_id: orEmptied(fields.cleverId, cleverId),
      classlink_sourced_id: orEmptied(fields.classLinkId, classLinkId),
      district_id: district.chosen?.id,
    };
  }

  async #create(): Promise<OrgInfo | undefined> {
    const params = {
      ...this.#params,
      domains: this.fields.domains,
      admin_list_json: this.admins.toText(),
    };
    return (await orTell(post<{ org: OrgInfo }>("/api/org/create_org", params)))?.org;
  }

  async #edit(org_id: string): Promise<OrgInfo | undefined> {
    const reply = await orTell(this.#sendChanges(org_id));
    // Other screens share this manager's data, so it gets the new account as soon as the service
    // has replied.
    if (reply) orgDataManager.updateOrgInfo(org_id, reply.org);
    return reply?.org;
  }

  async #sendChanges(org_id: string): Promise<{ org: OrgInfo }> {
    // What a colleague has changed meanwhile stays.
    const org = await orgDataManager.load(org_id, { fresh: true });
    const { stored, edited } = this.#form;
    const typed = { before: domainsIn(stored.domains), after: domainsIn(edited.domains) };
    const domains = withChanges(org.valid_domains ?? [], typed);
    this.#form.take(fieldsOf(org));
    this.change({ domains: domains.join(", ") });
    // Has to run before #params is read below, which takes the record's id from school.
    this.school.follow(org.school_record);
    const { high_value, salesforce_id } = org;
    return post("/api/org/edit_org", {
      ...this.#params,
      org_id,
      domains: JSON.stringify(this.fields.domains),
      high_value,
      salesforce_id,
    });
  }
}

/**
 * Returns false so that a check can tell the reason and fail in one expression. The dialog isn't
 * waited for; the save ends at once.
 */
function refuse(message: string, title?: string): false {
  void tell({ title, message });
  return false;
}

/**
 * With two Clever ids the box stays empty, and so does the stored value. Unless something is
 * typed, orEmptied then leaves the field out and the service keeps both.
 */
const fieldsOf = (org: Partial<OrgInfo>) => ({
  name: org.name ?? "",
  domains: org.valid_domains?.join(", ") ?? "",
  cleverId: onlyOne(org.clever_ids),
  classLinkId: onlyOne(org.classlink_sourced_ids),
  restrictsLessons: org.lesson_restriction_controls_enabled ?? false,
});

/** However they are typed. */
const domainsIn = (text: string): string[] =>
  text
    .toLowerCase()
    .split(/[\s,;@]+/)
    .filter(Boolean);

/** The form has one box. */
const onlyOne = (ids: readonly string[] = []): string => (ids.length === 1 ? ids[0]! : "");

/** "admin_email_1", "admin_first_name_1" and so on, as long as there is any of the next number. */
function adminsIn(params: Partial<Record<string, string>>): Partial<NewAdmin>[] {
  const admins: Partial<NewAdmin>[] = [];
  // Counting stops at the first number with no parameter at all: with admins 1 and 3 in the
  // address, just the first is taken. A number with an email alone still counts, its names being
  // blank.
  for (let number = 1; ; number++) {
    const [admin_email, admin_first_name, admin_last_name] = ["email", "first_name", "last_name"].map(
      (field) => params[`admin_${field}_${number}`],
    );
    if ([admin_email, admin_first_name, admin_last_name].every((text) => text === undefined)) return admins;
    admins.push({
      admin_email: admin_email ?? "",
      admin_first_name: admin_first_name ?? "",
      admin_last_name: admin_last_name ?? "",
    });
  }
}
