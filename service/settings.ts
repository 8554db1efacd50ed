import { resolve } from "node:path";

export interface ServiceSettings {
  /** 0 takes a free port. */
  port: number;
  /** The folder of the database, the uploads and the built page. */
  dataFolder: string;
}

export function readSettings(environment: NodeJS.ProcessEnv = process.env): ServiceSettings {
  const port = Number(environment.PORT ?? 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535) {
    throw new Error(`PORT must be a number from 0 to 65535, not "${environment.PORT}".`);
  }
  return { port, dataFolder: resolve(environment.KIVORA_DATA ?? "data") };
}
