/*
 * Joins the dashboards to the service: the tables they need, the demo answers and the routes. Each
 * route asks for a person and goes through forStaff, so the handlers can take a StaffRequest for
 * granted.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { activeClasses } from "./active_classes";
import { makeDemoSurveys } from "./demo_surveys";
import { districtTable, markDistrict } from "./districts";
import { rightNow } from "./right_now";
import { editInternalNote, markSchool, schoolTable } from "./schools";
import { dailyStatistics, statisticsSummary } from "./statistics";
import { surveyTable } from "./surveys";

/** How classes, schools and districts fare. */
export const dashboards: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoSurveys,

  addRoutes(api) {
    api.get("/api/admin/dashboard", person, forStaff(activeClasses));
    api.get("/api/admin/dashboard/stats", person, forStaff(statisticsSummary));
    api.get("/api/admin/dashboard/stats2", person, forStaff(dailyStatistics));
    // This handler answers with a finished HTML response, where activeClasses or districtTable
    // return plain objects, and it is registered with open instead of get.
    api.open("/api/admin/dashboard/rt", person, forStaff(rightNow));
    api.get("/api/admin/districts_dashboard", person, forStaff(districtTable));
    api.post("/api/admin/util/update_district_high_value", person, forStaff(markDistrict));
    api.get("/api/admin/schools_dashboard", person, forStaff(schoolTable));
    api.post("/api/admin/util/update_org_high_value", person, forStaff(markSchool));
    api.post("/api/org/edit_internal_note", person, forStaff(editInternalNote));
    api.get("/api/admin/survey_dashboard", person, forStaff(surveyTable));
  },
};
