import { randomUUID } from "node:crypto";
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { Database } from "./database/database";
import type { ServiceSettings } from "./settings";
import { subsystems } from "./subsystems";

/** What every handler works with. */
export interface Service {
  db: Database;
  settings: ServiceSettings;
  /** Where uploaded bytes lie. */
  filesFolder: string;
  /** The page's and the stored files' addresses: two origins, so that a stored file can never act as the page. */
  pageOrigin: string;
  filesOrigin: string;
  now(): number;
}

/** Opens the data folder, and fills a new one with demo data. */
export function openService(settings: ServiceSettings): Service {
  const filesFolder = join(settings.dataFolder, "files");
  mkdirSync(filesFolder, { recursive: true });
  const db = new Database(
    join(settings.dataFolder, "kivora.sqlite"),
    subsystems.map((subsystem) => subsystem.schema),
  );
  const service: Service = {
    db,
    settings,
    filesFolder,
    pageOrigin: "",
    filesOrigin: "",
    now: () => Date.now() / 1000,
  };
  setPort(service, settings.port);
  if (!db.get("SELECT 1 FROM person LIMIT 1")) {
    db.transaction(() => {
      for (const subsystem of subsystems) subsystem.makeDemoData?.(service);
    });
  }
  return service;
}

export function setPort(service: Service, port: number): void {
  service.pageOrigin = `http://localhost:${port}`;
  service.filesOrigin = `http://127.0.0.1:${port}`;
}

/** Ids say what they name: "class.6f1c…". */
export function newId(kind: string): string {
  return `${kind}.${randomUUID()}`;
}
