// @vitest-environment jsdom
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import type { NativeAppConfig } from "../host/native_app_config";

// The store takes the tab's environment while its module loads, so every case needs a fresh
// module; a cached one would keep the value of the case before.
beforeEach(() => {
  vi.resetModules();
  vi.stubEnv("VITE_BETA_ORIGINS", "https://beta.test https://beta2.test");
});
afterAll(() => vi.unstubAllEnvs());

type Host = Pick<NativeAppConfig, "buildType" | "tuvoApiEndpoint">;

// A release build is "prod" whatever the tab and the endpoint say, and a test build with an empty
// endpoint falls back to "prod".
test.each<[session: string, host: Host | undefined, env: string]>([
  ["", undefined, "prod"],
  ["latest", undefined, "latest"],
  ["beta", { buildType: "debug", tuvoApiEndpoint: "http://192.168.0.2:7999" }, "local"],
  ["beta", { buildType: "release", tuvoApiEndpoint: "https://beta.test" }, "prod"],
  ["", { buildType: "testFlight", tuvoApiEndpoint: "https://beta2.test" }, "beta"],
  ["", { buildType: "testFlight", tuvoApiEndpoint: "" }, "prod"],
])("a tab set to '%s' with the phone app %j is in %s", async (session, host, env) => {
  // Has to come before the import, which builds the store.
  sessionStorage.setItem("gqlEnv", session);
  const { settingsStore } = await import("./settings");
  settingsStore.initializeSettings(host);
  expect(settingsStore.gqlEnv).toBe(env);
});
