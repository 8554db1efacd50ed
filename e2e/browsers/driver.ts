import { spawn, type ChildProcess, type SpawnOptions } from "node:child_process";
import { once } from "node:events";

/** The commands of WebDriver that we use, as Firefox calls them. */
export type Command =
  | "Back"
  | "ElementClick"
  | "ElementSendKeys"
  | "ExecuteScript"
  | "GetAlertText"
  | "AcceptAlert"
  | "GetWindowHandles"
  | "Navigate"
  | "PerformActions"
  | "ReleaseActions"
  | "SetWindowRect"
  | "SwitchToFrame"
  | "SwitchToWindow"
  | "TakeScreenshot";

/** A running browser that does as it is told. Both engines know the same commands, each by a line of its own. */
export interface Driver {
  send(command: Command, parameters?: Record<string, unknown>): Promise<unknown>;
  /** Ends, and begins again with what it has stored. */
  restart(): Promise<void>;
  stop(): Promise<void>;
}

/** The browser's own words for why a command failed, such as "stale element reference". */
export class DriverError extends Error {
  constructor(
    readonly reason: string,
    message: string,
  ) {
    super(`${reason}: ${message}`);
  }
}

/** A program of ours, which ends with the tests whatever happens to them. */
export class Program {
  readonly #process: ChildProcess;
  #complaints = "";

  constructor(
    private readonly command: string,
    options: string[],
    { env, ...further }: SpawnOptions = {},
  ) {
    this.#process = spawn(command, options, {
      stdio: ["ignore", "ignore", "pipe"],
      ...further,
      env: { ...process.env, ...env },
    });
    this.#process.on("error", (error) => (this.#complaints += error.message));
    this.#process.stderr?.on("data", (text) => {
      this.#complaints = `${this.#complaints}${text}`.slice(-2000);
    });
    process.once("exit", this.#kill);
  }

  get output() {
    return this.#process.stdio;
  }

  /** Asks until there is an answer, as long as the program runs. */
  async whenReady<T>(look: () => Promise<T>): Promise<T> {
    for (;;) {
      try {
        return await look();
      } catch {
        if (this.#process.exitCode !== null || !this.#process.pid) {
          throw new Error(`${this.command} ended: ${this.#complaints}`);
        }
        await new Promise((resolve) => setTimeout(resolve, 50));
      }
    }
  }

  async stop(): Promise<void> {
    process.off("exit", this.#kill);
    if (this.#process.exitCode !== null || !this.#process.pid) return;
    const ended = once(this.#process, "exit");
    this.#kill();
    await ended;
  }

  readonly #kill = () => this.#process.kill("SIGKILL");
}
