/*
 * Holds the form for a district, which is created, or edited if the route gives an id. start fills
 * the fields from the address, and for a known district loaded then brings in the stored values.
 * save checks the form, reads a known district again so that only typed fields differ from it, and
 * posts the whole. The token is known only as present or absent, so its state is made up of
 * has_token, removesToken and the typed text.
 */
import { observable, observableRef } from "mobx";
import { confirmThat } from "../../console/alerts/browser_dialogs";
import { orTell } from "../../console/alerts/or_tell";
import { districtDataService } from "../../console/data/district_data_service";
import { LeaveQuestion } from "../../console/navigation/leave_question";
import { ScreenController } from "../../console/screen";
import { get, post } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { DistrictInfo } from "../../core/records/school";
import { EditedRecord } from "../../core/store/edited_record";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { AdminRows } from "./admin_rows";
import { orEmptied } from "./emptied";

const EMPTY = {
  name: "",
  high_value: false,
  is_lti_enabled: false,
  is_combined_district: false,
  is_test: false,
  clever_auth_token: "",
  classlink_tenant_id: "",
};

const fieldsOf = (district: DistrictInfo): typeof EMPTY => ({
  name: district.name,
  high_value: district.high_value,
  is_lti_enabled: district.is_lti_enabled,
  is_combined_district: district.is_combined_district,
  is_test: district.is_test,
  clever_auth_token: "",
  classlink_tenant_id: district.classlink_tenant_id ?? "",
});

/** A new district, or one that is changed: then the address names it. */
export class DistrictForm extends ScreenController {
  readonly districtId = this.route.params.districtId;
  readonly admins = new AdminRows();
  readonly leaving = new LeaveQuestion();
  readonly #form = new EditedRecord(EMPTY);
  /**
   * Taken from #form, which therefore has to be initialised above it.
   */
  readonly change = this.#form.change;
  /** As it was when it was read last. */
  @observableRef accessor district: DistrictInfo | undefined;
  /** What was made or changed. The form is done with. */
  @observableRef accessor saved: DistrictInfo | undefined;
  readonly saving = new OneAtATime();
  /** The service tells nobody the token that it has. It can only be replaced or taken away. */
  @observable accessor removesToken = false;
  /**
   * Undefined for a new district, which has nothing to read. The value true only says that reading
   * is over; the data goes to the form and to district.
   */
  readonly loaded = this.districtId
    ? new Loaded(async () => {
        await this.#renew();
        return true;
      })
    : undefined;

  override start(): void {
    this.#fillFromAddress();
    this.onLeave(this.leaving.end);
  }

  get fields(): typeof EMPTY {
    return this.#form.edited;
  }

  get offersClassLink(): boolean {
    return flagStore.isOn("enable-class-link-rostering");
  }

  get hasStoredToken(): boolean {
    return Boolean(this.district?.has_token) && !this.removesToken;
  }

  get hasToken(): boolean {
    // A newly typed token counts even after the stored one was removed.
    return this.hasStoredToken || Boolean(this.fields.clever_auth_token.trim());
  }

  get hasTenant(): boolean {
    return Boolean(this.fields.classlink_tenant_id.trim());
  }

  /** What was typed stays. */
  async #renew(): Promise<void> {
    const district = await get<DistrictInfo>("/api/district/info", { district_id: this.districtId });
    this.#form.take(fieldsOf(district));
    // Set after the form has taken the fields, so whoever waits for district finds them filled.
    this.district = district;
  }

  /** Links from elsewhere may bring some of it. */
  #fillFromAddress(): void {
    const { name = "", ...given } = this.route.params;
    // Not read from the address but carried over, so it outlasts both clear and createAnother.
    const { is_combined_district } = this.fields;
    this.change({
      ...EMPTY,
      name,
      is_combined_district,
      high_value: given.high_value === "true",
      is_lti_enabled: given.is_lti_enabled === "true",
      is_test: given.is_test === "true",
    });
    this.admins.reset();
  }

  removeToken = (): void => {
    this.removesToken = true;
  };

  clear = (): void => {
    // Refusing leaves the fields, the administrators and the question on leaving as they are.
    if (!confirmThat("Are you sure you want to clear the form?")) return;
    this.#fillFromAddress();
    this.leaving.end();
  };

  createAnother = (): void => {
    this.#fillFromAddress();
    this.saved = undefined;
  };

  save = async (): Promise<void> => {
    const { districtId, admins, removesToken } = this;
    // Looks for a running save first, so a second click brings up no questions or messages.
    if (this.saving.isBusy || !this.#isReady()) return;
    // Rows without a word would otherwise be sent as administrators with empty fields.
    admins.dropBlank();
    const save = async () => {
      // What a colleague has changed meanwhile stays.
      if (districtId) await this.#renew();
      // Read only after #renew, so that it has the fresh values below the typed ones. Taken
      // earlier, it would send back what a colleague has replaced.
      const { fields } = this;
      // The named values come after the spread and so win over the raw fields. The stored token
      // isn't known here, so orEmptied gets only "removed" or null in its place, while for the
      // tenant it gets the stored id.
      return post<{ district: DistrictInfo }>(`/api/district/${districtId ? "edit" : "create"}_district`, {
        ...fields,
        district_id: districtId,
        name: fields.name.trim(),
        admin_list_json: admins.toText(),
        clever_auth_token: orEmptied(fields.clever_auth_token, removesToken ? "removed" : null),
        classlink_tenant_id: orEmptied(fields.classlink_tenant_id, this.district?.classlink_tenant_id),
      });
    };
    const reply = await this.saving.run(() => orTell(save()));
    this.saved = reply?.district;
    // Without a reply the question on leaving stays in force, since what was typed isn't saved.
    if (reply) this.leaving.end();
    // Passes the new values on to the console's shared district data, which a new district skips.
    if (reply && districtId) districtDataService.updateDistrictInfo(districtId, reply.district);
  };

  #isReady(): boolean {
    const { fields, hasToken, hasTenant, districtId } = this;
    if (!fields.name.trim()) {
      void tell({ message: "District name required" });
      return false;
    }
    // A function, so that the question comes up only where it is called: before the roster check
    // for a known district, after it for a new one, and not twice in one save.
    const isTestForSure = () => !fields.is_test || confirmThat("Are you sure this is a test district?");
    if (districtId && !isTestForSure()) return false;
    // A stored token together with the tenant "7" is refused; after removeToken the same tenant
    // passes.
    if (hasToken && hasTenant) {
      void tell({ message: "A District can only be rostered through Clever or ClassLink." });
      return false;
    }
    return Boolean(districtId) || isTestForSure();
  }
}
