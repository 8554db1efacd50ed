import type { EventEmitter } from "node:events";
import type { TaskInfo } from "../src/core/records/tasks";
import type { Database } from "./database/database";
import type { Outbox } from "./outbox";
import type { Secrets } from "./secrets";
import type { ServiceSettings } from "./settings";

/** How long work has ended. */
interface TaskEnd {
  status: NonNullable<TaskInfo["status"]>;
  /** As JSON. */
  result: string;
}

/** What every handler works with. */
export interface Service {
  db: Database;
  settings: ServiceSettings;
  secrets: Secrets;
  /** What happened, for the sockets that tell the pages of it. */
  events: EventEmitter;
  /** The mails that Kivora would send. */
  outbox: Outbox;
  /** Where uploaded bytes lie. */
  filesFolder: string;
  /** The page's and the stored files' addresses: two origins, so that a stored file can never act as the page. */
  pageOrigin: string;
  filesOrigin: string;
  now(): number;
  /** Work that goes on after its request was answered; a stop waits for it. */
  running: Set<Promise<void>>;
  /** How tasks have ended whose rows can't be written yet, as on a full disk. */
  unwrittenEnds: Map<string, TaskEnd>;
  /** Schools and fields, see `import_status.ts`, whose imports go on in this process. */
  followedImports: Set<string>;
  /** What can't be written until the end is left to the next start. */
  isStopping: boolean;
  /** Ends the thread that looks after the database's log. */
  stopCheckpoints(): Promise<void>;
  /** Lets others use the data folder. */
  unlockFolder(): void;
}
