import type { GraphqlPart } from "./graphql/schema";
import type { Api } from "./http/api";
import type { Service } from "./service";

/** A part of the service: what it stores, and what it answers. */
export interface Subsystem {
  /** The file with the SQL of its tables and indexes, each "IF NOT EXISTS". */
  schema?: URL;
  addRoutes?(api: Api, service: Service): void;
  graphql?: GraphqlPart;
  /** Starts what goes on by itself while the server runs, and answers how to stop it if it never ends. */
  startWork?(service: Service): (() => void) | void;
  /** Fills an empty database, after the subsystems above it. */
  makeDemoData?(service: Service): void;
}
