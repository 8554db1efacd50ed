import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { getRequestListener } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { Api } from "./http/api";
import { NotFound } from "./http/errors";
import { openService, setPort, type Service } from "./service";
import type { ServiceSettings } from "./settings";
import { subsystems } from "./subsystems";

export interface RunningService {
  service: Service;
  url: string;
  stop(): Promise<void>;
}

export interface ServerOptions {
  /** The folder of the built page. */
  page?: string;
  /** Answers page requests instead of the built page: the live-reload server in development. */
  servePage?(request: IncomingMessage, response: ServerResponse, next: () => void): void;
}

/** Node's default for headers is too small for log reports, which travel in the query. */
const MAX_HEADER_SIZE = 128 * 1024;

const SERVICE_PATH = /^\/(api|upload|files|kv2_gql|ws|admin_tool_uploads)(\/|$)/;

export async function startServer(
  settings: ServiceSettings,
  options: ServerOptions = {},
): Promise<RunningService> {
  const service = openService(settings);
  const app = createApp(service, options.page);
  const answer = getRequestListener(app.fetch);
  const server = createServer({ maxHeaderSize: MAX_HEADER_SIZE }, (request, response) => {
    const path = new URL(request.url ?? "/", "http://localhost").pathname;
    if (options.servePage && !SERVICE_PATH.test(path)) {
      options.servePage(request, response, () => void answer(request, response));
    } else {
      void answer(request, response);
    }
  });
  try {
    await listen(server, settings.port);
  } catch (error) {
    service.db.close();
    throw error;
  }
  setPort(service, (server.address() as AddressInfo).port);
  return {
    service,
    url: service.pageOrigin,
    async stop() {
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
      service.db.close();
    },
  };
}

function createApp(service: Service, page?: string): Hono {
  const app = new Hono();
  app.onError((error, context) => {
    if (error instanceof NotFound) return context.text("Not found", 404);
    console.error(`${context.req.method} ${context.req.path} failed:`, error);
    return context.text("Something went wrong.", 500);
  });
  const api = new Api(app, service);
  for (const subsystem of subsystems) subsystem.addRoutes(api, service);
  if (page) {
    app.use("/assets/*", async (context, next) => {
      await next();
      if (context.res.ok) context.res.headers.set("cache-control", "public, max-age=31536000, immutable");
    });
    app.use("/*", serveStatic({ root: page }));
    app.get("/*", async (context, next) => {
      const { path } = context.req;
      if (SERVICE_PATH.test(path) || path.startsWith("/assets/")) return context.text("Not found", 404);
      return serveStatic({ root: page, path: "index.html" })(context, next);
    });
  }
  return app;
}

function listen(server: Server, port: number): Promise<void> {
  return new Promise((done, fail) => {
    server.once("error", fail);
    server.listen(port, "127.0.0.1", done);
  });
}
