/**
 * The outside services that the local service plays: where they are, from the page's origin, and what Kivora is
 * called there. A build for real ones sets its own.
 */
export const LOCAL_OUTSIDE_SERVICES = {
  /** The pages that explain Kivora, and those about it. */
  helpCenter: "/outside/help",
  webSite: "/outside/about",
  google: {
    /** The identity script and the API client. */
    identityScript: "/outside/google/client.js",
    apiScript: "/outside/google/api.js",
    clientId: "1000000000001-kivorawebkivorawebkivorawebkivor.apps.googleusercontent.com",
    developmentClientId: "1000000000002-kivoradevkivoradevkivoradevkivor.apps.googleusercontent.com",
    iosClientId: "100000000003-kivoraioskivoraioskivoraioskivor.apps.googleusercontent.com",
    driveScript: "/outside/google/drive.js",
    driveUrl: "/outside/google/drive",
    drivePickerKey: "kivora-local-drive-picker",
    coursesUrl: "/outside/google/courses",
  },
  recaptcha: {
    script: "/outside/recaptcha/api.js",
    siteKey: "6Lkivoralocalkivoralocalkivoralocalkivor",
    testSiteKey: "6Lkivoratestkivoratestkivoratestkivorate",
  },
  clever: {
    authorizeUrl: "/outside/clever/oauth/authorize",
    signOutUrl: "/outside/clever/logout",
    clientId: "c1e5e7c1e5e7c1e5e7c1",
  },
  classlink: {
    authorizeUrl: "/outside/classlink/oauth2/v2/auth",
    signOutUrl: "/outside/classlink/logout",
    testClientId: "c1a551ink7e57c1a551ink7e57c1a551ink7e57c1a55",
    clientId: "c1a551inkc1a551inkc1a551inkc1a551inkc1a551inkc",
  },
} as const;
