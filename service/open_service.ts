/*
 * Opens the data folder as a running service, and closes it again. The folder is made and tested,
 * then locked, and only then is the database opened. closeService goes the other way and gives up
 * the lock last, after the database is closed. A folder that can't be written and a full disk come
 * out as a SetupError, whose message tells the user what to change.
 */
import { EventEmitter } from "node:events";
import { accessSync, constants, mkdirSync } from "node:fs";
import { join } from "node:path";
import { startCheckpoints } from "./database/checkpoints";
import { Database } from "./database/database";
import { lockFolder } from "./database/folder_lock";
import { Outbox } from "./outbox";
import { Secrets } from "./secrets";
import type { Service } from "./service";
import { SetupError, type ServiceSettings } from "./settings";
import { schemas, subsystems } from "./subsystems";

/** Opens the data folder, and fills a new one with demo data. */
export function openService(settings: ServiceSettings): Service {
  try {
    return open(settings);
  } catch (error) {
    if (!["SQLITE_FULL", "ENOSPC"].includes((error as NodeJS.ErrnoException).code ?? "")) throw error;
    throw new SetupError(
      `The disk with Kivora's data in ${settings.dataFolder} is full. Make some room, or choose another folder with KIVORA_DATA.`,
    );
  }
}

function open(settings: ServiceSettings): Service {
  const filesFolder = join(settings.dataFolder, "files");
  try {
    // With recursive this makes the data folder along with the one for files, and doesn't fail if
    // they are there already.
    mkdirSync(filesFolder, { recursive: true });
    // One that an administrator's start has left can be read, which isn't enough.
    accessSync(settings.dataFolder, constants.W_OK);
  } catch (error) {
    throw new SetupError(
      `Kivora can't keep its data in ${settings.dataFolder}. Choose another folder with KIVORA_DATA. (${(error as Error).message})`,
    );
  }
  const unlockFolder = lockFolder(settings.dataFolder);
  const file = join(settings.dataFolder, "kivora.sqlite");
  const db = new Database(file, schemas);
  const service: Service = {
    db,
    settings,
    secrets: new Secrets(join(settings.dataFolder, "key")),
    events: new EventEmitter().setMaxListeners(0),
    outbox: new Outbox(),
    filesFolder,
    pageOrigin: "",
    filesOrigin: "",
    // In seconds with a fraction, not in milliseconds as Date.now has it.
    now: () => Date.now() / 1000,
    running: new Set(),
    unwrittenEnds: new Map(),
    followedImports: new Set(),
    isStopping: false,
    stopCheckpoints: startCheckpoints(file),
    unlockFolder,
  };
  // The origins are empty until here, and makeDemoData gets this service, so they are filled in
  // first.
  setPort(service, settings.port);
  if (!db.has("SELECT 1 FROM person")) {
    // One transaction for all subsystems: people left in a half-filled database would keep the
    // next start from filling it.
    db.transaction(() => {
      for (const subsystem of subsystems) subsystem.makeDemoData?.(service);
    });
  }
  return service;
}

export function setPort(service: Service, port: number): void {
  // As browsers write them: without the port 80.
  service.pageOrigin = new URL(`http://localhost:${port}`).origin;
  // Another host than the page's, so browsers treat the files as a different origin.
  service.filesOrigin = new URL(`http://127.0.0.1:${port}`).origin;
}

export async function closeService(service: Service): Promise<void> {
  service.isStopping = true;
  // allSettled also waits for work that fails, so a failure there doesn't keep the database from
  // being closed.
  await Promise.allSettled(service.running);
  await service.stopCheckpoints();
  service.db.close();
  service.unlockFolder();
}
