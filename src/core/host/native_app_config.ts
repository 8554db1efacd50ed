/** What the phone app tells of itself when the page starts. */
export interface NativeAppConfig {
  buildType: "debug" | "beta" | "release" | "testFlight";
  /** The service that the phone app talks to; test builds may choose another. */
  tuvoApiEndpoint: string;
  build?: string;
  bundleId?: string;
  installId?: string;
  deviceLanguage?: string;
  version?: string;
  deviceType?: string;
  deviceOS?: string;
  osMajorNumber?: number;
  isFamilyApp?: boolean;
  isKindleFire?: boolean;
  /** The editor asks less of a device whose web view has crashed before. */
  webViewCrashCount?: number;
}
