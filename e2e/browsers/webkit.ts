/*
 * Starts WebKit on a screen of its own and drives it over HTTP. The order matters: the screen's
 * number goes into the driver's environment, and the driver must answer before a session can
 * begin. A restart changes the session while both programs go on, so each command reads the
 * current session's id when it is sent. Stopping goes the other way round, from the session to the
 * folder.
 */
import { once } from "node:events";
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer, type AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable } from "node:stream";
import { DriverError, Program, type Command, type Driver } from "./driver";

const ADDRESSES: Record<Command, string> = {
  Back: "POST back",
  ElementClick: "POST element/:id/click",
  ElementSendKeys: "POST element/:id/value",
  ExecuteScript: "POST execute/sync",
  GetAlertText: "GET alert/text",
  AcceptAlert: "POST alert/accept",
  GetWindowHandles: "GET window/handles",
  Navigate: "POST url",
  PerformActions: "POST actions",
  ReleaseActions: "DELETE actions",
  SetWindowRect: "POST window/rect",
  SwitchToFrame: "POST frame",
  SwitchToWindow: "POST window",
  TakeScreenshot: "GET screenshot",
};

/** As people have it, with what it stores on the disk. */
const ORDINARY = { binary: join(import.meta.dirname, "webkit_window.js"), args: [] };

/** In the small browser that Debian has for it. */
export const startPrivateWebKit = () => startWebKit({});

/** The engine of every iPad. It needs a screen, so it gets one. */
export async function startWebKit(browser: object = ORDINARY): Promise<Driver> {
  const home = await mkdtemp(join(tmpdir(), "kivora-webkit-"));
  await mkdir(join(home, "gtk-3.0"));
  await writeFile(join(home, "gtk-3.0/settings.ini"), "[Settings]\ngtk-enable-animations=0\n");
  // With -displayfd, Xvfb picks a free display itself and writes its number to descriptor 3, the
  // last of the four stdio entries. That is why this entry is a pipe and why the first data from
  // it is awaited.
  const screen = new Program(
    "Xvfb",
    ["-displayfd", "3", "-screen", "0", "1600x1200x24", "-nolisten", "tcp"],
    { stdio: ["ignore", "ignore", "pipe", "pipe"] },
  );
  const [display] = await once(screen.output[3] as Readable, "data");
  const port = await findFreePort();
  const program = new Program("WebKitWebDriver", [`--port=${port}`], {
    env: {
      DISPLAY: `:${String(display).trim()}`,
      XDG_CONFIG_HOME: home,
      XDG_DATA_HOME: home,
      GDK_BACKEND: "x11",
    },
  });
  const ask = async (method: string, path: string, parameters: object = {}) => {
    // A POST without parameters still carries an empty object, while fetch refuses a body for GET.
    const body = method === "POST" ? JSON.stringify(parameters) : undefined;
    const response = await fetch(`http://127.0.0.1:${port}/${path}`, { method, body });
    const { value } = (await response.json()) as { value: { error: string; message: string } };
    if (!response.ok) throw new DriverError(value.error, value.message);
    return value as unknown;
  };
  await program.whenReady(() => ask("GET", "status"));
  const begin = async () => {
    const { sessionId } = (await ask("POST", "session", {
      capabilities: {
        alwaysMatch: { unhandledPromptBehavior: "ignore", "webkitgtk:browserOptions": browser },
      },
    })) as { sessionId: string };
    return sessionId;
  };
  let sessionId = await begin();
  // The browser itself ends with its session.
  const end = () => ask("DELETE", `session/${sessionId}`).catch(() => {});
  return {
    send(command, { id, ...parameters } = {}) {
      // For ElementClick with the id 7 this gives POST and session/S/element/7/click, where S is
      // the session. The id is taken out of the parameters, so it isn't repeated in the body.
      const [method, path] = ADDRESSES[command].split(" ");
      return ask(method!, `session/${sessionId}/${path!.replace(":id", String(id))}`, parameters);
    },
    async restart() {
      await end();
      sessionId = await begin();
    },
    async stop() {
      await end();
      await program.stop();
      await screen.stop();
      await rm(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** The driver takes no 0 for one. */
async function findFreePort(): Promise<number> {
  // Port 0 lets the system choose. The number can be used by the driver once this server has
  // closed, hence the second wait.
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, "close");
  return port;
}
