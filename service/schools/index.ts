import type { Subsystem } from "../subsystem";
import { bulkUpdate } from "./bulk_update";
import { directory } from "./directory";
import { district } from "./district";
import { imports } from "./imports";
import { overview } from "./overview";
import { people } from "./people";
import { rosterSync } from "./roster_sync";
import { settings } from "./settings";
import { tables } from "./tables";

/** What administrators arrange for their school or district. */
export const schools: Subsystem[] = [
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
