import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { runScheduledTask } from "./scheduled_tasks";

/** Runs what Kivora otherwise does by the clock. */
export const scheduledTasks: Subsystem = {
  addRoutes(api) {
    api.post("/api/admin/tests/scheduled_tasks", person, forStaff(runScheduledTask));
  },
};
