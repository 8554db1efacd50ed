import { once } from "node:events";
import {
  createServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  type ServerResponse,
} from "node:http";
import { connect, type AddressInfo } from "node:net";
import type { Duplex } from "node:stream";
import { getRequestListener } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { someAtOnce, withBudget } from "./budget";
import { DAY } from "./days";
import { addGraphql, SOCKET_PATH } from "./graphql/endpoint";
import { Api } from "./http/api";
import { NotFound, ServiceError } from "./http/errors";
import { closeService, openService } from "./open_service";
import type { Service } from "./service";
import { SetupError, type ServiceSettings } from "./settings";
import { subsystems } from "./subsystems";

export interface RunningService {
  service: Service;
  url: string;
  /** Every address under /api/ that the service answers. */
  apiPaths: ReadonlySet<string>;
  stop(): Promise<void>;
}

export interface ServerOptions {
  /** The folder of the built page. */
  page?: string;
  /** Builds that page, once port and data are this service's own. */
  buildPage?(folder: string): Promise<void>;
  /** Makes what answers page requests instead of the built page: the live-reload server in development. */
  reloadPage?(server: Server): Promise<PageListener>;
}

type PageListener = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

/** Node's default for headers is too small for log reports, which travel in the query. */
const MAX_HEADER_SIZE = 128 * 1024;

/** Milliseconds. Node's default are five minutes, and on many lines films take longer to come. */
const LONGEST_REQUEST = DAY * 1000;

/** The addresses that the service answers itself, by their beginnings. All others are the page's. */
class OwnAddresses {
  readonly #beginnings = new Set([beginningOf(SOCKET_PATH)]);

  add(app: Hono): void {
    for (const { path } of app.routes) this.#beginnings.add(beginningOf(path));
  }

  has(path: string): boolean {
    return this.#beginnings.has(beginningOf(path));
  }
}

/** In these two folders the page has addresses, too. */
function beginningOf(path: string): string {
  return /^\/((admin|pages)\/)?[^/]*/.exec(path)?.[0] ?? "";
}

export async function startServer(
  settings: ServiceSettings,
  options: ServerOptions = {},
): Promise<RunningService> {
  let begin!: (listener: RequestListener) => void;
  const listener = new Promise<RequestListener>((resolve) => (begin = resolve));
  const server = createServer(
    { maxHeaderSize: MAX_HEADER_SIZE, requestTimeout: LONGEST_REQUEST },
    (request, response) => {
      void listener.then((answer) => answer(request, response));
    },
  );
  // The port comes first: where Kivora runs already, a second start must leave its data and page alone.
  const port = await listen(server, settings.port);
  let service: Service;
  try {
    service = openService({ ...settings, port });
  } catch (error) {
    server.close();
    throw error;
  }
  const answerPage = await options.reloadPage?.(server);
  if (options.page) await options.buildPage?.(options.page);

  const own = new OwnAddresses();
  const app = createApp(service, own);
  const api = new Api(app, service);
  for (const subsystem of subsystems) subsystem.addRoutes?.(api, service);
  const parts = subsystems.flatMap((subsystem) => subsystem.graphql ?? []);
  const graphql = addGraphql(app, service, parts, api.answers);
  own.add(app);
  if (options.page) servePage(app, service, { page: options.page, own });

  const reloading = new Set<Duplex>();
  server.on("upgrade", (request, stream, head) => {
    if (pathOf(request) === SOCKET_PATH) graphql.connect(request, stream, head);
    // The live-reload server has a socket of its own, which an open page would keep for ever.
    else if (answerPage) reloading.add(stream);
    else stream.destroy();
  });
  const stopWork = subsystems.flatMap((subsystem) => subsystem.startWork?.(service) ?? []);
  const answer = getRequestListener(app.fetch);
  begin((request, response) => {
    if (answerPage && !own.has(pathOf(request))) {
      answerPage(request, response, () => void answer(request, response));
    } else {
      void answer(request, response);
    }
  });
  return {
    service,
    url: service.pageOrigin,
    apiPaths: api.paths,
    async stop() {
      for (const stop of stopWork) stop();
      graphql.close();
      server.closeAllConnections();
      for (const stream of reloading) stream.destroy();
      await new Promise((done) => server.close(done));
      await closeService(service);
    },
  };
}

const BROKEN_OFF = ["ECONNRESET", "ERR_STREAM_PREMATURE_CLOSE"];

function createApp(service: Service, own: OwnAddresses): Hono {
  const app = new Hono();
  app.onError((error, context) => {
    if (error instanceof NotFound) return context.text("Not found", 404);
    if (error instanceof ServiceError) return context.text(error.errorDict.error_title, 409);
    // The sender has gone; nobody reads this answer.
    if (BROKEN_OFF.includes((error as NodeJS.ErrnoException).code ?? "")) {
      return context.text("The request broke off.", 400);
    }
    console.error(`${context.req.method} ${context.req.path} failed:`, error);
    return context.text("Something went wrong.", 500);
  });
  app.use("/*", async (context, next) => {
    const { hostname, pathname, search } = new URL(context.req.url);
    // Another name that leads here belongs to a foreign page, which would pass for ours.
    if (!["localhost", "127.0.0.1"].includes(hostname)) {
      return context.text(`Kivora is at ${service.pageOrigin}`, 421);
    }
    // A stored file must never be opened where it could act as the page, nor the page where the files are.
    if (pathname.startsWith("/files/") && hostname === "localhost") throw new NotFound();
    const isPage = !own.has(pathname) || pathname.startsWith("/pages/");
    if (isPage && hostname === "127.0.0.1") {
      return context.redirect(service.pageOrigin + pathname + search);
    }
    const sender = context.req.header("authorization") ?? context.req.header("cookie");
    // What is on its way up may be stuck on a broken line, and must keep nobody from their questions.
    const asker = context.req.method === "GET" ? sender : undefined;
    await someAtOnce(asker, () => withBudget(sender, next));
    // A plain text that says nothing else would fail where its body is taken off for HEAD.
    if (context.req.method === "HEAD") {
      const { status, headers, body } = context.res;
      context.res = new Response(body, { status, headers });
    }
  });
  return app;
}

/** What the phone app adds to the name of its web view. */
const PHONE_APP = /kivora(ios|android)webview/i;

/** By which a build names the services that hear how the page fares. It took them from the same environment. */
const REPORTING = ["VITE_ANALYTICS_URL", "VITE_ERROR_REPORTING_URL", "VITE_MONITORING_URL"];

function reportingOrigins(): string[] {
  const urls = REPORTING.map((name) => process.env[name] ?? "");
  return urls.filter((url) => URL.canParse(url)).map((url) => new URL(url).origin);
}

/**
 * The page loads from its own origin and from where the stored files are; only styles may stand in the markup. The phone
 * app hands over photos, films and voices at addresses of its own, which no one else knows.
 */
function pagePolicy({ filesOrigin }: Service, userAgent = ""): string {
  const media = PHONE_APP.test(userAgent) ? `${filesOrigin} file: http: https:` : filesOrigin;
  return [
    "default-src 'self'",
    "script-src 'self' 'wasm-unsafe-eval'",
    "style-src 'self' 'unsafe-inline'",
    `img-src 'self' data: blob: ${media}`,
    `media-src 'self' data: blob: ${media}`,
    ["connect-src 'self' data: blob: ws:", media, ...reportingOrigins()].join(" "),
    "font-src 'self' data:",
    "worker-src 'self' blob:",
    `frame-src 'self' blob: ${filesOrigin}`,
    "object-src 'none'",
    "base-uri 'none'",
  ].join("; ");
}

/** Scripts and styles have other names when they change; pictures keep theirs. The page itself names the newest. */
function cachingOf(path: string): string {
  if (path.startsWith("/assets/")) return "public, max-age=31536000, immutable";
  return path.startsWith("/images/") ? "public, max-age=86400" : "no-cache";
}

function servePage(app: Hono, service: Service, { page, own }: { page: string; own: OwnAddresses }): void {
  // The build has laid compressed files beside the others.
  const files = { root: page, precompressed: true };
  app.use("/*", async (context, next) => {
    await next();
    const { req, res } = context;
    if (!res.ok || own.has(req.path)) return;
    res.headers.set("cache-control", cachingOf(req.path));
    if (res.headers.get("content-type")?.startsWith("text/html")) {
      res.headers.set("content-security-policy", pagePolicy(service, req.header("user-agent")));
    }
  });
  app.use("/*", serveStatic(files));
  app.get("/*", async (context, next) => {
    const { path } = context.req;
    if (own.has(path) || /^\/(assets|images)\//.test(path)) return context.text("Not found", 404);
    // Visitors of class blogs have a page of their own. Without the name of one the app takes them in.
    const name = /^\/blog\/[^/]/.test(path) ? "blog.html" : "index.html";
    return serveStatic({ ...files, path: name })(context, next);
  });
}

function pathOf(request: IncomingMessage): string {
  return (request.url ?? "/").split("?")[0]!;
}

const REFUSED_PORTS: Record<string, string | undefined> = {
  EADDRINUSE: "is taken",
  EACCES: "needs an administrator",
};

/** Gives the port: 0 asks for a free one. */
async function listen(server: Server, port: number): Promise<number> {
  const refuse = (reason: string) =>
    new SetupError(`Port ${port} ${reason}. Set PORT to another one, such as 8081.`);
  if (await isTakenOnIPv6(port)) throw refuse("is taken");
  // Who is turned away tries again after a second only, and a school opens its tablets all at once.
  server.listen({ port, host: "127.0.0.1", backlog: 4096 });
  try {
    await once(server, "listening");
  } catch (error) {
    const reason = REFUSED_PORTS[(error as NodeJS.ErrnoException).code ?? ""];
    throw reason ? refuse(reason) : error;
  }
  return (server.address() as AddressInfo).port;
}

/** Browsers try this address of "localhost" first, so whoever listens there would answer in Kivora's place. */
async function isTakenOnIPv6(port: number): Promise<boolean> {
  const socket = connect(port, "::1");
  try {
    await once(socket, "connect");
    return true;
  } catch {
    return false;
  } finally {
    socket.destroy();
  }
}
