import type { Subsystem } from "../subsystems";
import { bulkUpdate } from "./bulk_update";
import { directory } from "./directory";
import { district } from "./district";
import { imports } from "./imports";
import { overview } from "./overview";
import { people } from "./people";
import { rosterSync } from "./roster_sync";
import { settings } from "./settings";
import { tables } from "./tables";

const parts: Subsystem[] = [
  tables,
  people,
  settings,
  bulkUpdate,
  imports,
  overview,
  district,
  directory,
  rosterSync,
];

/** What administrators arrange for their school or district. */
export const schools: Subsystem = {
  schema: parts.map(({ schema }) => schema).join("\n"),
  addRoutes(api, service) {
    for (const part of parts) part.addRoutes?.(api, service);
  },
  startWork(service) {
    const stops = parts.map((part) => part.startWork?.(service));
    return () => stops.forEach((stop) => stop?.());
  },
  makeDemoData(service) {
    for (const part of parts) part.makeDemoData?.(service);
  },
};
