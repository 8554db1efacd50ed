import type { Api } from "./http/api";
import type { Service } from "./service";
import { core } from "./core";
import { school } from "./school";

export interface Subsystem {
  /** The SQL of its tables and indexes, each "IF NOT EXISTS". */
  schema: string;
  addRoutes(api: Api, service: Service): void;
  /** Fills an empty database, after the subsystems above it. */
  makeDemoData?(service: Service): void;
}

/** In the order in which schemas and demo data build on each other. */
export const subsystems: Subsystem[] = [school, core];
