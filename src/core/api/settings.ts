import { actionBound, observable, observableRef } from "mobx";
import { buildSettings } from "../build_settings";
import type { NativeAppConfig } from "../host/native_app_config";
import { tabStorage } from "../store/tab_storage";

/** The service's environments. They label reports; all use the endpoints of the build. */
type GqlEnv = "local" | "dev" | "pr" | "latest" | "beta" | "sec" | "prod";

const TEST_BUILDS = ["debug", "beta", "testFlight"];

/** Which service the page talks to, and what the phone app says of itself. */
class SettingsStore {
  @observable accessor gqlEnv = (tabStorage.get("gqlEnv") || "prod") as GqlEnv;
  /** Absent in a plain browser. */
  @observableRef accessor nativeAppConfig: NativeAppConfig | undefined;

  readonly gqlHttpUrl = buildSettings.graphqlHttpUrl;
  readonly gqlWsUrl = buildSettings.graphqlSocketUrl;

  /** Once, before anything is drawn. */
  @actionBound initializeSettings(config?: NativeAppConfig): void {
    if (!config) return;
    this.nativeAppConfig = config;
    if (config.buildType === "release") this.gqlEnv = "prod";
    if (TEST_BUILDS.includes(config.buildType)) this.gqlEnv = findEnvironment(config.tuvoApiEndpoint ?? "");
  }
}

/** Test builds of the phone app can be pointed at any server. */
function findEnvironment(endpoint: string): GqlEnv {
  if (endpoint.includes(":7999")) return "local";
  const servers = Object.entries(buildSettings.testServers) as [GqlEnv, string][];
  return servers.find(([, origins]) => origins.split(" ").filter(Boolean).includes(endpoint))?.[0] ?? "prod";
}

export const settingsStore = new SettingsStore();
