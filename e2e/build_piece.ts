import { mkdtemp } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import react from "@vitejs/plugin-react";
import { build } from "vite";
import { treeshake } from "../scripts/treeshake.ts";

/** Makes a page of a module in `workbench/`, in a folder of its own unless one is given. */
export async function buildPiece(piece: string, givenFolder?: string): Promise<string> {
  const folder = givenFolder ?? (await mkdtemp(join(tmpdir(), "kivora-workbench-")));
  await build({
    configFile: false,
    root: join(import.meta.dirname, "workbench"),
    // The page may lie anywhere.
    base: "./",
    plugins: [
      {
        name: "piece",
        transformIndexHtml: { order: "pre", handler: (html) => html.replace("%PIECE%", `./${piece}`) },
      },
      react(),
    ],
    logLevel: "error",
    build: {
      target: "es2022",
      assetsInlineLimit: 0,
      outDir: folder,
      chunkSizeWarningLimit: 5000,
      rolldownOptions: { treeshake },
    },
  });
  return folder;
}
