/*
 * Registers the routes of the console screens, tying each path to a guard and a handler, and hands
 * over the database schema and the class code scanner with them. Guard and handler have to agree:
 * a handler typed for a PersonSession, such as orgInfo, stands behind person, while one behind
 * anyone must cope with a missing session.
 */
import { readFileSync } from "node:fs";
import { actor, anyone, person, signedIn } from "../rights";
import { list } from "../http/record_list";
import { THEMES } from "../people/themes";
import type { Subsystem } from "../subsystem";
import { profile } from "./account_profile";
import { classInfo } from "./classes";
import {
  classDashboard,
  orgAdminDashboard,
  parentDashboard,
  studentDashboard,
  teacherDashboard,
} from "./dashboards";
import { childClasses, parentInfo } from "./children";
import { addSeenHint } from "../people/hints";
import { locationData } from "./location";
import { setProfilePhoto, uploadPhoto } from "./profile_photos";
import { scanClassCode, scanQrCode } from "./qr_codes";
import { districtInfo, orgInfo, school, searchSchools } from "./schools";

/**
 * The schema is read synchronously while this module loads, from a path relative to the module and
 * not to the working directory. If schema.sql is missing, the import itself fails.
 */
export const consoleScreens: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  scan: scanClassCode,

  addRoutes(api) {
    api.get("/api/person/parent/dashboard_v3", person, parentDashboard);
    api.get("/api/person/teacher/get_dashboard_info_v3", person, teacherDashboard);
    api.get("/api/person/student/get_dashboard_info_v3", actor, studentDashboard);
    api.get("/api/class/get_dashboard_info", signedIn, classDashboard);
    api.get("/api/person/org_admin/get_dashboard_info", person, orgAdminDashboard);
    api.get("/api/person/profile", signedIn, profile);
    api.repeatable("/api/person/add_seen_feature_nux", actor, addSeenHint);
    api.repeatable("/api/person/add_seen_welcome_message_nux", actor, addSeenHint);

    // The guard lets everyone through because a sign-up link has to work without a session.
    // classInfo then turns away callers who have neither a matching token nor the right to see the
    // class.
    api.get("/api/class/info_v2", anyone, classInfo);

    api.post("/api/person/upload_profile_photo", actor, uploadPhoto);
    api.repeatable("/api/person/set_profile_photo", actor, setProfilePhoto);
    api.get("/api/person/parent/info", person, parentInfo);
    api.get("/api/person/parent/child_classes", person, childClasses);

    api.get("/api/org/info", person, orgInfo);
    api.get("/api/district/info", person, districtInfo);
    api.get("/api/school", anyone, school);
    api.get("/api/school/school_search", anyone, searchSchools);
    api.get("/api/app/location_data", anyone, locationData);
    api.get("/api/app/themes", signedIn, () => list(THEMES));
    api.get("/api/qr_code/scan", anyone, scanQrCode);

    // A click can arrive without a session, in which case personId is undefined and the row names
    // nobody.
    api.post("/api/email/click", anyone, ({ db, service, parameters, session }) => {
      db.run(
        "INSERT INTO email_click (person_id, click_info, create_date) VALUES (@personId, @clickInfo, @now)",
        {
          personId: session?.personId,
          clickInfo: parameters.text("click_info").slice(0, 500),
          now: service.now(),
        },
      );
    });
  },
};
