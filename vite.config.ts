import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";
import { pictures } from "./scripts/pictures.ts";

// Without this the service's schema and its tests would load two copies of graphql, which refuse each other.
const resolve = { alias: [{ find: /^graphql$/, replacement: "graphql/index.js" }] };

export default defineConfig({
  plugins: [react(), pictures()],
  build: { target: "es2022", assetsInlineLimit: 0, chunkSizeWarningLimit: 2000 },
  test: {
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
          hookTimeout: 60_000,
        },
      },
    ],
  },
});
