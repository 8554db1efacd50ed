/*
 * Joins accounts, feature flags, page logs, push tokens, tasks and uploads into one subsystem: a
 * schema, work for the start, and routes. Handlers mostly come from neighbouring modules, and this
 * one only says under which path and for whom they answer. The start and the task routes meet in
 * the task table.
 */
import { anyone, person, signedIn } from "../rights";
import { worksAtSchool } from "../people/rights";
import type { Subsystem } from "../subsystem";
import { logout, tokenValidity, userOrClassInfo, userRoles } from "./account_info";
import { featureFlags } from "./feature_flags";
import { keepLogReport } from "./logs";
import { registerPushToken, unregisterPushToken } from "./push_tokens";
import { changeTaskMode, followEnds, pollTask, settleBrokenTasks, waitingTasks } from "./tasks";
import { receiveUpload, requestUpload } from "./uploads";

export const core: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  startWork(service) {
    // Looks up each broken task's kind, so the modules that register kinds must have loaded by
    // now: without its kind a task ends with ERROR.
    settleBrokenTasks(service);
    return followEnds(service);
  },

  addRoutes(api, service) {
    api.get("/api/auth/auth_or_class_user_info", signedIn, userOrClassInfo);
    api.get("/api/auth/auth_user_info", signedIn, userRoles);
    api.post("/api/auth/is_token_valid", anyone, tokenValidity);
    api.post("/api/auth/logout", anyone, logout);

    api.get("/api/app/features", anyone, ({ db, parameters, session }) => {
      const orgId = parameters.optionalText("org_id");
      // A school where the person doesn't work is dropped, not refused: they get the flags as if
      // they had named none.
      const isTheirs = orgId !== undefined && worksAtSchool(db, session?.personId, orgId);
      return featureFlags(service, session?.personId, isTheirs ? orgId : undefined);
    });
    api.post("/api/debug/log", anyone, keepLogReport);
    api.tellFates("/api/deed/fate", anyone);

    api.post("/api/item/request_asset_upload", signedIn, requestUpload);
    // Goes to the app itself, without a rule about the session: the signature in the path lets the
    // file in.
    api.app.put("/upload/:name/:signature", (context) => receiveUpload(service, context));

    api.get("/api/task_info/poll", person, pollTask);
    api.get("/api/task_info/get_associated_tasks", person, waitingTasks);
    api.post("/api/task_info/update_task_info_mode", person, changeTaskMode);

    for (const kind of ["gcm", "apn"] as const) {
      api.post(`/api/auth/register_${kind}_token`, person, registerPushToken(kind));
      api.post(`/api/auth/unregister_${kind}_token`, anyone, unregisterPushToken(kind));
    }
  },
};
