import { LOCAL_OUTSIDE_SERVICES } from "./records/outside_services";

/**
 * What a deployment sets when it builds the page, as variables of the build's environment. A build that sets
 * nothing talks to the service it came from and reports to nobody.
 */
const set: Record<string, string | undefined> = import.meta.env ?? {};

/** Node has no page; its tests read the settings all the same. */
const page = new URL(globalThis.location?.origin ?? "http://localhost");

/** Stored files lie on an origin of their own, so that none can act as the page. */
function filesOriginOf(origin: URL): string {
  const files = new URL(origin);
  if (files.hostname === "localhost") files.hostname = "127.0.0.1";
  return files.origin;
}

const webSiteUrl = set.VITE_WEB_SITE_URL ?? page.origin + LOCAL_OUTSIDE_SERVICES.webSite;
const helpCenterUrl = set.VITE_HELP_CENTER_URL ?? page.origin + LOCAL_OUTSIDE_SERVICES.helpCenter;

export const buildSettings = {
  release: set.VITE_RELEASE ?? "development",
  /** "true" in builds of a pull request. */
  isPullRequest: set.VITE_IS_PULL_REQUEST ?? "false",
  /** Where the page lives when it isn't at the root of its host. */
  routerBasePath: set.VITE_ROUTER_BASE_PATH ?? "",

  /** Where others reach Kivora, whatever address this page was opened at. */
  publicUrl: set.VITE_PUBLIC_URL ?? page.origin,
  webDomain: set.VITE_WEB_DOMAIN ?? "kivora.test",
  /** The pages about Kivora, and those that explain it. */
  webSiteUrl,
  helpCenterUrl,
  /** Where teachers say what they think of response frames. Nobody is asked without it. */
  framesSurveyUrl: set.VITE_FRAMES_SURVEY_URL ?? "",
  /** Where one writes to Kivora's support. */
  supportRequestUrl: set.VITE_SUPPORT_REQUEST_URL ?? `${helpCenterUrl}/hc/en-us/requests/new`,
  /** Opens from the alert about unkind words. */
  messagingCodeOfConductUrl:
    set.VITE_MESSAGING_CODE_OF_CONDUCT_URL ?? `${webSiteUrl}/messages-code-of-conduct`,
  /** Where the links in reports about students lead, for those who only get the text. */
  reportLinks: {
    activities: set.VITE_ACTIVITY_LINKS_URL ?? page.origin,
    items: set.VITE_ITEM_LINKS_URL ?? page.origin,
  },
  filesOrigin: set.VITE_FILES_ORIGIN ?? filesOriginOf(page),
  graphqlHttpUrl: set.VITE_GRAPHQL_HTTP_URL ?? `${page.origin}/kv2_gql`,
  graphqlSocketUrl: set.VITE_GRAPHQL_SOCKET_URL ?? `${page.origin.replace(/^http/, "ws")}/ws`,
  /** Origins of the test servers, separated by blanks: the phone app's test builds name one of them. */
  testServers: {
    latest: set.VITE_LATEST_ORIGINS ?? "",
    beta: set.VITE_BETA_ORIGINS ?? "",
    sec: set.VITE_SEC_ORIGINS ?? "",
  },

  /** How the console names itself to the service, and the hosts that count as tests, separated by blanks. */
  webBundles: {
    release: set.VITE_WEB_BUNDLE ?? "kivora.web",
    test: set.VITE_WEB_TEST_BUNDLE ?? "kivora.web.beta",
    testHosts: set.VITE_WEB_TEST_HOSTS ?? "",
  },
  /** The chat with support on teachers' screens. There is none without an https address of its script. */
  supportChat: {
    scriptUrl: set.VITE_SUPPORT_CHAT_SCRIPT_URL ?? "",
    greeting: set.VITE_SUPPORT_CHAT_GREETING ?? "",
  },
  /** The service that holds the feature flags: staff look there what somebody gets. */
  flagServiceUrl: set.VITE_FLAG_SERVICE_URL ?? "",
  /** Kivora's own people; domains are separated by blanks. The service goes by the same ones. */
  staffEmailDomains: set.VITE_STAFF_EMAIL_DOMAINS || "kivora.test",
  /** Where one signs out of the school portals. */
  signOutPages: {
    clever: set.VITE_CLEVER_SIGN_OUT_URL ?? LOCAL_OUTSIDE_SERVICES.clever.signOutUrl,
    classlink: set.VITE_CLASSLINK_SIGN_OUT_URL ?? LOCAL_OUTSIDE_SERVICES.classlink.signOutUrl,
  },
  /** The services of others with which one signs in. On one's own machine the local service plays them. */
  google: {
    identityScript: set.VITE_GOOGLE_IDENTITY_SCRIPT_URL ?? LOCAL_OUTSIDE_SERVICES.google.identityScript,
    apiScript: set.VITE_GOOGLE_API_SCRIPT_URL ?? LOCAL_OUTSIDE_SERVICES.google.apiScript,
    clientId: set.VITE_GOOGLE_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.google.clientId,
    developmentClientId:
      set.VITE_GOOGLE_DEVELOPMENT_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.google.developmentClientId,
    iosClientId: set.VITE_GOOGLE_IOS_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.google.iosClientId,
    apiKey: set.VITE_GOOGLE_API_KEY ?? "",
    /** Without it nothing offers files from Google Drive. */
    drivePickerKey:
      set.VITE_GOOGLE_DRIVE_PICKER_KEY ??
      (set.VITE_GOOGLE_API_SCRIPT_URL ? "" : LOCAL_OUTSIDE_SERVICES.google.drivePickerKey),
  },
  recaptcha: {
    script: set.VITE_RECAPTCHA_SCRIPT_URL ?? LOCAL_OUTSIDE_SERVICES.recaptcha.script,
    siteKey: set.VITE_RECAPTCHA_SITE_KEY ?? LOCAL_OUTSIDE_SERVICES.recaptcha.siteKey,
    testSiteKey: set.VITE_RECAPTCHA_TEST_SITE_KEY ?? LOCAL_OUTSIDE_SERVICES.recaptcha.testSiteKey,
  },
  clever: {
    authorizeUrl: set.VITE_CLEVER_AUTHORIZE_URL ?? LOCAL_OUTSIDE_SERVICES.clever.authorizeUrl,
    clientId: set.VITE_CLEVER_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.clever.clientId,
  },
  classlink: {
    authorizeUrl: set.VITE_CLASSLINK_AUTHORIZE_URL ?? LOCAL_OUTSIDE_SERVICES.classlink.authorizeUrl,
    clientId: set.VITE_CLASSLINK_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.classlink.clientId,
    testClientId: set.VITE_CLASSLINK_TEST_CLIENT_ID ?? LOCAL_OUTSIDE_SERVICES.classlink.testClientId,
  },
  /** Links below the first open the phone app where it is installed. The others are its pages in the stores. */
  phoneApp: {
    linkUrl: set.VITE_PHONE_APP_LINK_URL ?? page.origin,
    appStoreUrl: set.VITE_APP_STORE_URL ?? `${webSiteUrl}/app-store`,
    googlePlayUrl: set.VITE_GOOGLE_PLAY_URL ?? `${webSiteUrl}/google-play`,
  },
  /** Counts visits of pages. Nothing is counted without the address of its script. */
  webAnalytics: {
    scriptUrl: set.VITE_WEB_ANALYTICS_SCRIPT_URL ?? "",
    propertyId: set.VITE_WEB_ANALYTICS_ID ?? "",
  },

  /** Each of the three outside services stays silent without its address. */
  analytics: { url: set.VITE_ANALYTICS_URL ?? "", key: set.VITE_ANALYTICS_KEY ?? "" },
  errorReporting: { url: set.VITE_ERROR_REPORTING_URL ?? "", key: set.VITE_ERROR_REPORTING_KEY ?? "" },
  monitoring: {
    url: set.VITE_MONITORING_URL ?? "",
    key: set.VITE_MONITORING_KEY ?? "",
    applicationId: set.VITE_MONITORING_APPLICATION_ID ?? "",
    /** Takes the place of the environment's name in builds of a pull request. */
    environment: set.VITE_MONITORING_ENVIRONMENT ?? "",
  },
};
