/*
 * Joins the handlers of this folder to their addresses, and gives the service their tables and
 * demo data. A launch passes through them in order: begin, then login, then connect_account for
 * somebody who isn't known yet, and after that the routes for a teacher's course.
 */
import { connectAccount } from "../accounts/launches";
import { anyone, person } from "../rights";
import type { Subsystem } from "../subsystem";
import { assignActivity } from "./assign_activity";
import { beginLaunch } from "./begin_launch";
import { connectClass, launchClass, teacherInfo } from "./courses";
import { connectDemoPlatform } from "./demo";
import { createConfig, platformConfig, registerPlatform } from "./districts";
import { startLaunch } from "./start_launch";

/** Kivora within the learning platforms of schools, which speak LTI 1.3. */
export const lms: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: connectDemoPlatform,

  addRoutes(api) {
    // Nobody has a session yet when a platform leads them here, so these two take anyone.
    api.open("/api/lti/begin", anyone, beginLaunch);
    api.post("/api/lti/login", anyone, startLaunch);

    api.post("/api/lti/connect_account", person, connectAccount);

    // The course of a teacher's launch
    api.get("/api/lti/get_class", person, launchClass);
    api.get("/api/lti/get_teacher_info", person, teacherInfo);
    api.post("/api/lti/update_class", person, connectClass);
    api.post("/api/lti/assign_activity", person, assignActivity);

    // The platform of a district
    api.post("/api/lti/create_config", person, createConfig);
    // The platform itself fetches this one, without a session; its neighbours need an
    // administrator's.
    api.get("/api/lti/config", anyone, platformConfig);
    api.post("/api/lti/register_district", person, registerPlatform);
  },
};
