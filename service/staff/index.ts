import { readFileSync } from "node:fs";
import { person } from "../rights";
import type { Subsystem } from "../subsystems";
import { activeClasses } from "./dashboards/active_classes";
import { districtTable, markDistrict } from "./dashboards/districts";
import { rightNow } from "./dashboards/right_now";
import { dailyStatistics, statisticsSummary } from "./dashboards/statistics";
import { makeDemoSurveys } from "./demo";
import { forStaff } from "./rights";

/** With what Kivora's own staff see how schools fare, and help them. */
export const staff: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  makeDemoData: makeDemoSurveys,

  addRoutes(api) {
    api.get("/api/admin/dashboard", person, forStaff(activeClasses));
    api.get("/api/admin/dashboard/stats", person, forStaff(statisticsSummary));
    api.get("/api/admin/dashboard/stats2", person, forStaff(dailyStatistics));
    api.open("/api/admin/dashboard/rt", person, forStaff(rightNow));
    api.get("/api/admin/districts_dashboard", person, forStaff(districtTable));
    api.repeatable("/api/admin/util/update_district_high_value", person, forStaff(markDistrict));
  },
};
