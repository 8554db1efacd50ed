import { build, type Rolldown } from "vite";

/** A module of ours as one script, for `page.addScriptTag`. */
export async function bundle(module: string): Promise<string> {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: { write: false, minify: false, lib: { entry: module, formats: ["iife"], name: "bundled" } },
  })) as Rolldown.RolldownOutput[];
  return output[0].code;
}
