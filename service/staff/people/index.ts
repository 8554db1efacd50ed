/*
 * Binds the paths under which staff and support look up and repair accounts to handlers from the
 * neighbouring modules. A request passes the check named person, then the wrapper forStaff or
 * forSupport, and then reaches a handler that reads its own parameters. Both areas share most
 * handlers, so a change to deletePerson or changeAddress takes effect for staff and support alike.
 * Demo data adds one account with something to repair.
 */
import { changePersonSettings } from "../../people/person_settings";
import { person } from "../../rights";
import { DEMO } from "../../people/demo";
import type { Subsystem } from "../../subsystem";
import { forStaff, forSupport } from "../rights";
import {
  changeAddress,
  deletePerson,
  markAddressValid,
  passwordLink,
  recoverSecondFactor,
  removeMobileNumber,
  removePushToken,
  resetConsents,
  switchAccountType,
} from "./account_repairs";
import { classData } from "./class_data";
import { lookUpNames, lookUpNamesForSupport } from "./names";
import {
  addToClass,
  removeFromSchool,
  removeSchoolId,
  setMostClasses,
  transferTeacher,
} from "./place_repairs";
import { lookUpUser, userData } from "./user_record";
import { lookUpVariation, resetVariation } from "./variations";

/** Look-ups, and repairs of accounts. */
export const people: Subsystem = {
  // The coteacher starts with mail that can't be delivered, so that marking an address valid has
  // an effect to show. The tests count on this state.
  makeDemoData({ db }) {
    // Something to put right.
    changePersonSettings(db, DEMO.coteacher, { email_undeliverable: true });
  },

  addRoutes(api) {
    // This look-up can also write: whoever has no variation id yet gets one while their record is
    // put together.
    api.post("/api/admin/util/lookup_user", person, forStaff(lookUpUser));
    api.get("/api/admin/util/lookup_persons_name", person, forStaff(lookUpNames));
    api.get("/api/admin/util/lookup_variation_id", person, forStaff(lookUpVariation));
    api.post("/api/admin/util/reset_user_variation_id", person, forStaff(resetVariation));
    api.post("/api/person/delete", person, forStaff(deletePerson));
    api.post("/api/admin/util/set_max_active_classes", person, forStaff(setMostClasses));
    api.post("/api/admin/util/transfer_teacher_to_org", person, forStaff(transferTeacher));
    api.post("/api/admin/util/remove_teacher_from_org", person, forStaff(removeFromSchool));
    api.post("/api/admin/util/switch_account_type", person, forStaff(switchAccountType));
    api.post("/api/admin/util/change_email_address", person, forStaff(changeAddress));
    api.post("/api/admin/tool/mark_email_address_valid", person, forStaff(markAddressValid));
    api.post("/api/admin/util/remove_mobile_number", person, forStaff(removeMobileNumber));
    api.get("/api/admin/util/reset_password_help", person, forStaff(passwordLink));
    api.post("/api/admin/util/reset_user_data_protections", person, forStaff(resetConsents));
    api.post("/api/admin/util/add_user_to_class", person, forStaff(addToClass));
    api.post("/api/admin/util/recover_2fa_account", person, forStaff(recoverSecondFactor));
    api.post("/api/admin/util/remove_student_org_person_id", person, forStaff(removeSchoolId));
    api.post("/api/admin/util/remove_push_token", person, forStaff(removePushToken));

    // The few of them that support has
    api.get("/api/support/get_user_data", person, forSupport(userData));
    // Support has a handler of its own here, since its reply carries the roles in another form.
    api.get("/api/support/lookup_persons_name", person, forSupport(lookUpNamesForSupport));
    api.get("/api/support/get_class_data", person, forSupport(classData));
    // The second argument names the feature flag that the caller needs on top of being support.
    // With "support-mark-email-valid" switched off for a support account, that route answers 403.
    // The look-ups above pass no flag.
    api.post("/api/support/delete_person", person, forSupport(deletePerson, "support-delete-user"));
    api.post("/api/support/change_email_address", person, forSupport(changeAddress, "support-change-email"));
    api.post(
      "/api/support/mark_email_address_valid",
      person,
      forSupport(markAddressValid, "support-mark-email-valid"),
    );
    api.post(
      "/api/support/switch_account_type",
      person,
      forSupport(switchAccountType, "support-switch-account-type"),
    );
  },
};
