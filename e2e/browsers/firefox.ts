/*
 * Starts Firefox without a window and steers it over a socket. Each driver has a profile folder of
 * its own, which outlives a restart and goes with stop. To begin, the program starts, writes down
 * its port, is connected to and opens a session, in that order. From then on send puts a command
 * on the line, and the answer finds its promise by its id.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { connect, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { DriverError, Program, type Command, type Driver } from "./driver";

/** As people have it, but with a camera and a microphone that anybody can play, and without pages of its own. */
const SETTINGS = {
  "marionette.port": 0,
  "media.navigator.permission.disabled": true,
  "media.navigator.streams.fake": true,
  "ui.prefersReducedMotion": 1,
  "app.update.disabledForTesting": true,
  "browser.shell.checkDefaultBrowser": false,
  "datareporting.policy.dataSubmissionEnabled": false,
  "toolkit.telemetry.reportingpolicy.firstRun": false,
};

export async function startFirefox(): Promise<Driver> {
  const profile = await mkdtemp(join(tmpdir(), "kivora-firefox-"));
  // Gives lines such as user_pref("marionette.port", 0); and a text among the values would need
  // quotes of its own.
  const lines = Object.entries(SETTINGS).map(([name, value]) => `user_pref("${name}", ${value});`);
  await writeFile(join(profile, "user.js"), lines.join("\n"));
  const begin = async () => {
    const program = new Program(
      "firefox",
      ["--headless", "--marionette", "--no-remote", "--profile", profile],
      { env: { HOME: profile } },
    );
    const port = await program.whenReady(async () =>
      Number(await readFile(join(profile, "MarionetteActivePort"), "utf8")),
    );
    const line = new Marionette(connect(port, "127.0.0.1"));
    await line.ask("WebDriver:NewSession", { unhandledPromptBehavior: "ignore" });
    return { program, line };
  };
  // A restart replaces both, and send reads the line anew at each call, so it never keeps to the
  // old one.
  let { program, line } = await begin();
  return {
    send: (command, parameters = {}) => line.ask(`WebDriver:${command satisfies Command}`, parameters),
    async restart() {
      await line.ask("Marionette:Quit", { flags: ["eForceQuit"] });
      // Waits for the exit, so that the old and the new browser don't have the profile at once.
      await program.stop();
      ({ program, line } = await begin());
    },
    async stop() {
      line.close();
      await program.stop();
      await rm(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

type Answer = [type: 1, id: number, error: { error: string; message: string } | null, result: unknown];

/** Firefox's own line for WebDriver: each message is JSON behind its length. */
class Marionette {
  #received = Buffer.alloc(0);
  #latestId = 0;
  readonly #waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();

  constructor(private readonly socket: Socket) {
    socket.on("data", (data) => {
      this.#received = Buffer.concat([this.#received, data]);
      this.#read();
    });
    // An error that nobody listens to would end the tests' process. The close that follows it
    // rejects what still waits.
    socket.on("error", () => {});
    socket.on("close", () => {
      for (const { reject } of this.#waiting.values()) reject(new Error("Firefox has ended."));
    });
  }

  ask(name: string, parameters: object): Promise<unknown> {
    const id = ++this.#latestId;
    const message = JSON.stringify([0, id, name, parameters]);
    // The length counts bytes, not letters: é is one letter but two bytes.
    this.socket.write(`${Buffer.byteLength(message)}:${message}`);
    return new Promise((resolve, reject) => this.#waiting.set(id, { resolve, reject }));
  }

  close(): void {
    this.socket.destroy();
  }

  #read(): void {
    for (;;) {
      const start = this.#received.indexOf(":") + 1;
      // With 5:[1,2] received, start is 2 and end is 2 + 5 = 7. Fewer than 7 bytes stay for the
      // next data, and so does a length whose colon hasn't come yet, where start is 0.
      const end = start + Number(this.#received.subarray(0, Math.max(0, start - 1)));
      if (!start || this.#received.length < end) return;
      const message = JSON.parse(this.#received.subarray(start, end).toString()) as Answer | object;
      this.#received = this.#received.subarray(end);
      // The first one only greets.
      if (!Array.isArray(message)) continue;
      const [, id, error, result] = message as Answer;
      const asked = this.#waiting.get(id);
      this.#waiting.delete(id);
      if (error) asked?.reject(new DriverError(error.error, error.message));
      else asked?.resolve(isWrapped(result) ? result.value : result);
    }
  }
}

/**
 * An answer of { value: 5 } becomes 5, while null, a text or a list goes on as it is.
 */
const isWrapped = (result: unknown): result is { value: unknown } =>
  typeof result === "object" && result !== null && "value" in result;
