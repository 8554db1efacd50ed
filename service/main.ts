import type { Server } from "node:http";
import { join } from "node:path";
import { buildPage } from "../scripts/build_page";
import { demoAccounts } from "./people/demo";
import { startServer, type ServerOptions } from "./server";
import { readSettings, SetupError } from "./settings";

// "--build" makes the page first, "--dev" reloads it as you edit; otherwise the last one built is served.
const mode = process.argv[2];

try {
  const settings = readSettings();
  const page = join(settings.dataFolder, "page");
  const options =
    mode === "--dev" ? { reloadPage } : { page, buildPage: mode === "--build" ? buildPage : undefined };
  const { service, url, stop } = await startServer(settings, options);
  console.log(
    `\nKivora runs at ${url}\n\n${demoAccounts(service)}\n\nA learning platform to try it in: ${service.filesOrigin}/outside/lms/\n\nStop it with Ctrl+C.`,
  );
  for (const signal of ["SIGINT", "SIGTERM"] as const) {
    process.once(signal, () => void stop().then(() => process.exit(0)));
  }
  // What nobody has foreseen ends its own request or work, and not the service for everybody.
  for (const fault of ["uncaughtException", "unhandledRejection"] as const) {
    process.on(fault, (error) => console.error("A fault that nothing has caught:", error));
  }
} catch (error) {
  console.error(error instanceof SetupError ? error.message : error);
  process.exit(1);
}

async function reloadPage(server: Server): ReturnType<NonNullable<ServerOptions["reloadPage"]>> {
  const { createServer } = await import("vite");
  const vite = await createServer({ server: { middlewareMode: true, hmr: { server } }, appType: "spa" });
  return vite.middlewares;
}
