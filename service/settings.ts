import { resolve } from "node:path";

export interface ServiceSettings {
  /** 0 takes a free port. */
  port: number;
  /** The folder of the database, the uploads and the built page. */
  dataFolder: string;
  /** Kivora's staff type it before they delete a class or an account of others. */
  staffPasscode?: string;
  /** On a test system Kivora's staff can also delete what people were told. */
  isDebug?: boolean;
  /** Where Kivora's staff have their addresses; that of the demo accounts without it. */
  staffDomain?: string;
  /** The staff sign in with an authenticator app or with Google. A password alone isn't enough. */
  staffNeedSecondFactor?: boolean;
}

/** What whoever starts Kivora can put right themselves: the words suffice. */
export class SetupError extends Error {}

/** An empty setting counts as none: as a folder it would be the one of the sources. */
export function readSettings(environment: NodeJS.ProcessEnv = process.env): ServiceSettings {
  const port = Number(environment.PORT || 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535) {
    throw new SetupError(`PORT must be a number from 0 to 65535, not "${environment.PORT}".`);
  }
  return {
    port,
    dataFolder: resolve(environment.KIVORA_DATA || "data"),
    staffPasscode: environment.KIVORA_STAFF_PASSCODE || undefined,
    isDebug: environment.KIVORA_DEBUG === "1",
    staffDomain: environment.KIVORA_STAFF_DOMAIN || undefined,
    staffNeedSecondFactor: environment.KIVORA_STAFF_SECOND_FACTOR === "1",
  };
}
