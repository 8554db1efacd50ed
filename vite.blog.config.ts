import { join } from "node:path";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { blogPage } from "./scripts/blog_page.ts";
import { compressedFiles } from "./scripts/compressed_files.ts";
import { treeshake } from "./scripts/treeshake.ts";

/**
 * The page of the class blogs, in a build of its own: together with the app, either would load what only the other one
 * needs. Its pictures are those of the app.
 */
export default defineConfig({
  plugins: [react(), blogPage, compressedFiles()],
  // Most texts are for those who use the app.
  resolve: {
    alias: [{ find: /^\.\/en$/, replacement: join(import.meta.dirname, "src/strings/en/for_blogs.ts") }],
  },
  publicDir: false,
  build: {
    target: "es2022",
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 2000,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      treeshake,
      // What the app fetches when it needs it may be here from the start.
      checks: { ineffectiveDynamicImport: false },
    },
  },
});
