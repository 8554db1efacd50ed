import { person } from "../../rights";
import type { Subsystem } from "../../subsystems";
import { schoolStats, schoolTotals, schoolWeek } from "./activity";

/** What goes on in a school. */
export const overview: Subsystem = {
  schema: "",

  addRoutes(api) {
    api.get("/api/org/overview", person, schoolWeek);
    api.get("/api/org/all_time_stats", person, schoolTotals);
    api.get("/api/org/stats", person, schoolStats);
  },
};
