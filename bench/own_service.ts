import { spawn, type ChildProcess } from "node:child_process";

/** A service in a process of its own, as people start it: what it does holds up nothing here, nor the other way round. */
export class OwnService {
  url = "";
  #process?: ChildProcess;

  constructor(private readonly dataFolder: string) {}

  get processId(): number {
    return this.#process!.pid!;
  }

  /** Once more at the same address, after a stop. */
  async start(): Promise<void> {
    const { port } = this.url ? new URL(this.url) : { port: "0" };
    // As `npm start` does. With more room for what is new, far less of it has to be moved before it is garbage.
    const flags = ["--max-semi-space-size=64", "--import", "tsx"];
    const service = spawn(process.execPath, [...flags, "service/main.ts"], {
      env: { ...process.env, PORT: port, KIVORA_DATA: this.dataFolder },
    });
    this.#process = service;
    this.url = await new Promise<string>((found, fail) => {
      let printed = "";
      service.stdout.on("data", (text) => {
        printed += String(text);
        const [address] = /http:\/\/localhost:\d+/.exec(printed) ?? [];
        if (address) found(address);
      });
      service.once("exit", () => fail(new Error("The service didn't start.")));
    });
  }

  /** Without a warning. */
  async kill(): Promise<void> {
    const service = this.#process!;
    await new Promise((ended) => service.once("exit", ended).kill("SIGKILL"));
  }
}
