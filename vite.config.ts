import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";
import { pictures } from "./scripts/pictures.ts";

// Without this the service's schema and its tests would load two copies of graphql, which refuse each other.
const resolve = { alias: [{ find: /^graphql$/, replacement: "graphql/index.js" }] };

export default defineConfig({
  plugins: [react(), pictures()],
  build: {
    target: "es2022",
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      output: {
        codeSplitting: {
          // Left alone, every icon that two screens share becomes a script of its own: hundreds of tiny requests.
          // Imports point one way, so scripts made of whole layers never need each other in a circle.
          groups: [
            { name: "start", tags: ["$initial"], priority: 3 },
            {
              name: "design",
              test: /@base-ui|@floating-ui|src.(core|strings|design)/,
              minShareCount: 2,
              priority: 2,
            },
            { name: "console", test: /src.console/, minShareCount: 2, priority: 1 },
          ],
        },
      },
    },
  },
  test: {
    // The rest of the processor is for the browser.
    maxWorkers: "75%",
    env: { NODE_ENV: "test", TZ: "America/New_York" },
    projects: [
      {
        extends: true,
        resolve,
        test: {
          name: "unit",
          include: ["{src,service}/**/*.test.{ts,tsx}"],
          environmentOptions: { jsdom: { resources: "usable" } },
        },
      },
      {
        extends: true,
        resolve,
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/setup.ts",
          testTimeout: 60_000,
          // On a busy machine a journey may run out of patience. What fails three times is broken.
          retry: process.env.CI ? 2 : 0,
          hookTimeout: 60_000,
        },
      },
    ],
  },
});
