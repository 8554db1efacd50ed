import { spawn } from "node:child_process";
import { onTestFinished } from "vitest";
import { DEMO_PASSWORD } from "./people/demo";

/** A service of its own, as people start it, that can be killed without a warning. It never outlives its test. */
export async function startProcess(dataFolder: string) {
  const service = spawn(process.execPath, ["--import", "tsx", "service/main.ts"], {
    env: { ...process.env, PORT: "0", KIVORA_DATA: dataFolder },
  });
  const end = new Promise((ended) => service.once("exit", ended));
  const kill = () => {
    service.kill("SIGKILL");
    return end;
  };
  onTestFinished(async () => {
    await kill();
  });
  const url = await new Promise<string>((found, fail) => {
    let printed = "";
    service.stdout.on("data", (text) => {
      printed += String(text);
      const [address] = /http:\/\/localhost:\d+/.exec(printed) ?? [];
      if (address) found(address);
    });
    void end.then(() => fail(new Error("The service didn't start.")));
  });
  return {
    url,
    /** Answers the token of somebody of the demo school. */
    async signIn(email: string): Promise<string> {
      const body = new URLSearchParams({ email, password: DEMO_PASSWORD });
      const reply = await fetch(`${url}/api/auth/login`, { method: "POST", body });
      return ((await reply.json()) as { response: { user_token: string } }).response.user_token;
    },
    kill,
  };
}
