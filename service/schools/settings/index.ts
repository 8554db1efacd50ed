/*
 * Binds the addresses under /api/org and /api/district to the handlers for a school's settings and
 * administrators. Each route names who may call it, and the handler gets the session that goes
 * with that. This settles only that somebody is signed in; which school they may change is decided
 * in the handlers.
 */
import { anyone, person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { districtInfo } from "../present_district";
import { orgInfo } from "../present_school";
import {
  answerAdminInvitation,
  checkAdminInvitation,
  mailAdminInvitation,
  makeAdminLink,
  removeAdmin,
} from "./administrators";
import {
  changeDomains,
  editClassSettings,
  setHistoricAccess,
  setMessagingPermissions,
  setSchoolDefaults,
  setTrustedNetworks,
} from "./school_settings";

/** What a school decides for all its people, and who administers it. */
export const settings: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    api.get("/api/org/info", person, orgInfo);
    api.get("/api/district/info", person, districtInfo);
    api.post("/api/org/default_class_settings", person, setSchoolDefaults);
    api.post("/api/org/edit_class_settings", person, editClassSettings);
    api.post("/api/org/set_trusted_ips", person, setTrustedNetworks);
    api.post("/api/org/edit_org_settings", person, setHistoricAccess);
    api.post("/api/org/update_org_messaging_permissions", person, setMessagingPermissions);

    api.post("/api/org/send_invite_coadmin_email", person, mailAdminInvitation);
    api.post("/api/org/generate_invite_coadmin_link", person, makeAdminLink);
    api.post("/api/org/remove_admin", person, removeAdmin);
    // Open to visitors, as an invited person may follow the link before signing in. Answering it
    // needs a person.
    api.get("/api/org/validate_coadmin_invitation", anyone, checkAdminInvitation);
    api.post("/api/org/process_coadmin_invitation", person, answerAdminInvitation);

    // changeDomains is called here, once for each direction, and returns the actual handler.
    api.post("/api/org/add_domain", person, changeDomains(true));
    api.post("/api/org/remove_domain", person, changeDomains(false));
  },
};
