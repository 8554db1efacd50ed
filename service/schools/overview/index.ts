import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { schoolStats, schoolTotals, schoolWeek } from "./activity";
import { schoolNotices } from "./notices";

/** What goes on in a school. */
export const overview: Subsystem = {
  addRoutes(api) {
    api.get("/api/org/overview", person, schoolWeek);
    api.get("/api/org/all_time_stats", person, schoolTotals);
    api.get("/api/org/admin_notifications", person, schoolNotices);
    api.get("/api/org/stats", person, schoolStats);
  },
};
