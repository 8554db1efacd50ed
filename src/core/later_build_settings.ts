import { buildSettings } from "./build_settings";

const set: Record<string, string | undefined> = import.meta.env ?? {};

/** What a deployment sets for screens that nobody meets while signing in: the first script needn't hold it. */
export const laterBuildSettings = {
  /** The services at which Kivora's own people can point test builds of the phone app. */
  apiHosts: {
    Local: set.VITE_LOCAL_API_HOST ?? "http://localhost:8080",
    Latest: set.VITE_LATEST_API_HOST ?? "https://latest.kivora.test",
    Beta: set.VITE_BETA_API_HOST ?? "https://beta.kivora.test",
    QA: set.VITE_QA_API_HOST ?? "https://qa.kivora.test",
    Production: set.VITE_PRODUCTION_API_HOST ?? "https://app.kivora.test",
  },
  /** The chat with support on the dashboards of districts that have it. There is none without the address of its script. */
  districtSupportChat: {
    scriptUrl: set.VITE_DISTRICT_SUPPORT_CHAT_SCRIPT_URL ?? "",
    key: set.VITE_DISTRICT_SUPPORT_CHAT_KEY ?? "",
  },
  /** The page that plays the courses of ambassadors. Without it they are only listed. */
  coursePlayerUrl: set.VITE_COURSE_PLAYER_URL ?? "",
  /** Where the guides lie to which people are led when they first read their messages. */
  messagingGuidesUrl: set.VITE_MESSAGING_GUIDES_URL ?? buildSettings.webSiteUrl,
  /** Where people say what they missed when they looked for a conversation. */
  messagesSearchSurveyUrl:
    set.VITE_MESSAGES_SEARCH_SURVEY_URL ?? `${buildSettings.webSiteUrl}/messages-search-survey`,
};
