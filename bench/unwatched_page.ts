import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { WebSocket } from "ws";
import { findChromium } from "../e2e/chromium";

const LOOK_EVERY_MS = 200;
/** For so long a browser that has just started is busy with itself. */
const START_MS = 1500;
/** Enough for most pages; the expression may wait longer. */
const PAGE_MS = 4000;
/** By then a page has also fetched what it may need later. */
const ALL_MS = 15_000;

/** The latency of a line that a whole school shares. */
export const SCHOOLS_LINE = 100;

export interface Visit {
  url: string;
  /** As on a processor that is that many times slower. */
  slowdown: number;
  /** Milliseconds that each request takes longer. */
  latency?: number;
  /** By their names. */
  cookies?: Record<string, string>;
  /** Opened before, as by somebody who has been here already. What the browser fetched then is forgotten. */
  firstUrl?: string;
  /** Runs in the page before its own scripts. */
  script?: string;
}

/**
 * Opens a page in a fresh browser and answers what the expression finds there in the end. Playwright follows every
 * request with the place in the script that sent it, for which the browser reads the whole script once more: as much work
 * as the page itself. So this asks the browser for nothing until all is over.
 */
export function askUnwatchedPage<Answer>(visit: Visit, expression: string): Promise<Answer> {
  return afterVisit(visit, PAGE_MS, async (send) => {
    const { result } = await send("Runtime.evaluate", {
      expression,
      awaitPromise: true,
      returnByValue: true,
    });
    return result!.value as Answer;
  });
}

/** Megabytes that the page's scripts and their data take in the end. */
export function memoryOfPage(visit: Visit): Promise<number> {
  return afterVisit(visit, ALL_MS, async (send) => {
    await send("HeapProfiler.collectGarbage");
    const { usedSize } = await send("Runtime.getHeapUsage");
    return usedSize! / 2 ** 20;
  });
}

async function afterVisit<Answer>(
  { url, slowdown, latency, cookies = {}, firstUrl, script }: Visit,
  rest: number,
  ask: (send: Send) => Promise<Answer>,
): Promise<Answer> {
  const profile = mkdtempSync(join(tmpdir(), "kivora-bench-browser-"));
  try {
    if (firstUrl) {
      await inBrowser(profile, async (send) => {
        await addCookies(send, cookies, url);
        await send("Page.navigate", { url: firstUrl });
        await pause(PAGE_MS);
      });
    }
    return await inBrowser(profile, async (send) => {
      await send("Network.clearBrowserCache");
      if (!firstUrl) await addCookies(send, cookies, url);
      await send("Page.enable");
      if (script) await send("Page.addScriptToEvaluateOnNewDocument", { source: script });
      await send("Emulation.setCPUThrottlingRate", { rate: slowdown });
      if (latency) {
        // Only a watched network is slowed down, which costs the page some work of its own.
        await send("Network.enable");
        const asFastAsItIs = { offline: false, downloadThroughput: -1, uploadThroughput: -1 };
        await send("Network.emulateNetworkConditions", { latency, ...asFastAsItIs });
      }
      await send("Page.navigate", { url });
      await pause(rest);
      return ask(send);
    });
  } finally {
    rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 });
  }
}

type Send = (method: string, params?: object) => Promise<Reply["result"]>;

async function addCookies(send: Send, cookies: Record<string, string>, url: string): Promise<void> {
  for (const [name, value] of Object.entries(cookies)) await send("Network.setCookie", { name, value, url });
}

async function inBrowser<Result>(profile: string, work: (send: Send) => Promise<Result>): Promise<Result> {
  const browser = spawn(
    findChromium(),
    ["--headless=new", "--no-sandbox", "--no-first-run", `--user-data-dir=${profile}`].concat(
      "--disable-background-networking",
      "--window-size=1024,768",
      "--remote-debugging-port=0",
      "about:blank",
    ),
    { stdio: "ignore" },
  );
  const hasEnded = once(browser, "exit");
  const started = join(profile, "DevToolsActivePort");
  try {
    while (!existsSync(started)) await pause(LOOK_EVERY_MS);
    await pause(START_MS);
    const [port] = readFileSync(started, "utf8").split("\n");
    const pages = (await (await fetch(`http://127.0.0.1:${port}/json/list`)).json()) as Page[];
    const socket = new WebSocket(pages.find(({ type }) => type === "page")!.webSocketDebuggerUrl);
    await once(socket, "open");
    let lastId = 0;
    const send: Send = (method, params = {}) =>
      new Promise((resolve) => {
        const ownId = ++lastId;
        socket.on("message", function take(message: Buffer) {
          const { id, result } = JSON.parse(message.toString()) as Reply;
          if (id !== ownId) return;
          socket.off("message", take);
          resolve(result);
        });
        socket.send(JSON.stringify({ id: ownId, method, params }));
      });
    const result = await work(send);
    // Killed, it would leave others that still write into its folder.
    socket.send(JSON.stringify({ id: 0, method: "Browser.close" }));
    await hasEnded;
    return result;
  } finally {
    browser.kill();
    await hasEnded;
    rmSync(started, { force: true });
  }
}

interface Page {
  type: string;
  webSocketDebuggerUrl: string;
}

interface Reply {
  /** Events have none. */
  id?: number;
  result: { result?: { value: unknown }; usedSize?: number };
}

/** When the page first showed text or a picture, in milliseconds. */
export function timeToFirstContent(visit: Visit): Promise<number> {
  return askUnwatchedPage(visit, FIRST_CONTENT);
}

/** The sign that something is loading is a drawing without text: it doesn't count as content. */
const FIRST_CONTENT = `new Promise((done) =>
  new PerformanceObserver((list) => done(list.getEntries()[0].startTime))
    .observe({ type: "largest-contentful-paint", buffered: true }))`;
