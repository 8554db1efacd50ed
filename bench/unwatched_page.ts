import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { WebSocket } from "ws";
import { findChromium } from "../e2e/chromium";

/** Enough for the browser to start, and twice that for the page. */
const START_MS = 2000;

/**
 * Opens a page in a browser of its own and tells when it first showed text or a picture, in milliseconds. Playwright
 * follows every request with the place in the script that sent it, for which the browser reads the whole script once
 * more: as much work as the page itself. So this asks the browser for nothing until all is over.
 */
export async function timeToFirstContent(url: string, slowdown: number): Promise<number> {
  const profile = mkdtempSync(join(tmpdir(), "kivora-bench-browser-"));
  const browser = spawn(
    findChromium(),
    ["--headless=new", "--no-sandbox", "--no-first-run", `--user-data-dir=${profile}`].concat(
      "--disable-background-networking",
      "--remote-debugging-port=0",
      "about:blank",
    ),
    { stdio: "ignore" },
  );
  try {
    const portFile = join(profile, "DevToolsActivePort");
    do await pause(START_MS);
    while (!existsSync(portFile));
    const [port] = readFileSync(portFile, "utf8").split("\n");
    const pages = (await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()) as Page[];
    const socket = new WebSocket(pages.find(({ type }) => type === "page")!.webSocketDebuggerUrl);
    await once(socket, "open");
    let id = 0;
    const send = async (method: string, params: object) => {
      socket.send(JSON.stringify({ id: ++id, method, params }));
      const [reply] = (await once(socket, "message")) as [Buffer];
      return (JSON.parse(reply.toString()) as Reply).result;
    };
    await send("Emulation.setCPUThrottlingRate", { rate: slowdown });
    await send("Page.navigate", { url });
    await pause(2 * START_MS);
    const { result } = await send("Runtime.evaluate", { expression: FIRST_CONTENT, awaitPromise: true });
    // Killed, it would leave others that still write into its folder.
    socket.send(JSON.stringify({ id: 0, method: "Browser.close" }));
    await once(browser, "exit");
    return result!.value;
  } finally {
    browser.kill();
    rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 });
  }
}

interface Page {
  type: string;
  webSocketDebuggerUrl: string;
}

interface Reply {
  result: { result?: { value: number } };
}

/** The sign that something is loading is a drawing without text: it doesn't count as content. */
const FIRST_CONTENT = `new Promise((done) =>
  new PerformanceObserver((list) => done(list.getEntries()[0].startTime))
    .observe({ type: "largest-contentful-paint", buffered: true }))`;
