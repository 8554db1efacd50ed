import { isLtiSession } from "../../core/account/lti_launch";
import { buildSettings } from "../../core/build_settings";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { CHATBOT_ROUTES } from "../constants/routes";
import { services } from "../services";

declare global {
  var adaSettings: { handle: string; greeting: string } | undefined;
}

/** Teachers can write to Kivora's support from the screens of a class. The chat brings its own button. */
export function updateSupportChat(): void {
  if (!isWanted()) {
    services.utilService.setChatbotButtonVisible(false);
  } else if (globalThis.adaSettings) {
    services.utilService.setChatbotButtonVisible(true);
  } else {
    load();
  }
}

function isWanted(): boolean {
  const { accountService, featureFlagsService, locationService, router } = services;
  return (
    buildSettings.supportChat.scriptUrl.startsWith("https://") &&
    CHATBOT_ROUTES.includes(router.current?.pattern ?? "") &&
    featureFlagsService.variation(FEATURE_FLAGS.SHOW_CHATBOT) === true &&
    accountService.isInstructor() &&
    !locationService.isCountryAGoogleBlockedCountries() &&
    !isLtiSession()
  );
}

/** Once a page. */
function load(): void {
  const { scriptUrl, greeting } = buildSettings.supportChat;
  globalThis.adaSettings = { handle: "kivora", greeting };
  const script = document.createElement("script");
  Object.assign(script, { id: "__ada", async: true, src: scriptUrl });
  document.head.append(script);
}
