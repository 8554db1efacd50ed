import { join } from "node:path";
import { demoAccounts } from "./school/demo";
import { startServer, type ServerOptions } from "./server";
import { readSettings } from "./settings";

const settings = readSettings();
const options: ServerOptions = process.argv.includes("--dev")
  ? await liveReload()
  : { page: join(settings.dataFolder, "page") };

try {
  const { service, url, stop } = await startServer(settings, options);
  console.log(`\nKivora runs at ${url}\n\n${demoAccounts(service)}\n\nStop it with Ctrl+C.`);
  for (const signal of ["SIGINT", "SIGTERM"] as const) {
    process.once(signal, () => void stop().then(() => process.exit(0)));
  }
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
  console.error(`Port ${settings.port} is taken. Choose another one: PORT=8081 npm start`);
  process.exit(1);
}

async function liveReload(): Promise<ServerOptions> {
  const { createServer } = await import("vite");
  const vite = await createServer({ server: { middlewareMode: true }, appType: "spa" });
  return { servePage: vite.middlewares };
}
