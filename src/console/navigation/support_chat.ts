import { autorun } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { buildSettings } from "../../core/build_settings";
import { flagStore } from "../../core/flags/flag_store";
import { CHATBOT_ROUTES } from "../constants/routes";
import { locationService } from "../data/location_service";
import { router } from "../router/console_router";
import { setChatbotButtonVisible } from "./chat_button";

declare global {
  var adaSettings: { handle: string; greeting: string } | undefined;
}

let hasPlace = false;

/**
 * Teachers can write to Kivora's support from the screens of a class. The chat brings its own button, for which the panel
 * of the class keeps a place. Answers the function that takes it away.
 */
export function placeSupportChat(): () => void {
  hasPlace = true;
  const stop = autorun(updateSupportChat);
  return () => {
    hasPlace = false;
    stop();
    updateSupportChat();
  };
}

export function updateSupportChat(): void {
  if (!isWanted()) {
    setChatbotButtonVisible(false);
  } else if (globalThis.adaSettings) {
    setChatbotButtonVisible(true);
  } else {
    load();
  }
}

function isWanted(): boolean {
  return (
    hasPlace &&
    buildSettings.supportChat.scriptUrl.startsWith("https://") &&
    CHATBOT_ROUTES.includes(router.current?.pattern ?? "") &&
    flagStore.isOn("show_chatbot_web") &&
    accountStore.isInstructor() &&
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
