import type { Subsystem } from "../subsystem";
import { FILE_HEADERS, serveFile, serveScaled } from "./serve";
import { removeBrokenUploads } from "./stored_files";
import { startRemoval } from "./unused_files";

export const files: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  startWork: startRemoval,

  addRoutes(api, service) {
    removeBrokenUploads(service);
    api.app.options("/files/*", (context) =>
      context.body(null, 204, { ...FILE_HEADERS, "access-control-allow-headers": "*" }),
    );
    api.app.get("/files/resize", (context) => serveScaled(service, context));
    api.app.get("/files/:name", (context) => serveFile(service, context));

    // The page asks for this to see whether the network is there; no cache may answer in its place.
    api.app.get("/admin_tool_uploads/user-network-check", (context) =>
      context.text("OK", 200, { ...FILE_HEADERS, "cache-control": "no-store" }),
    );
  },
};
