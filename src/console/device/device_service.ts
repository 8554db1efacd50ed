import { deviceInfo } from "../../core/environment/device_info";

/** The first Firefox that has everything the page uses. */
const OLDEST_FIREFOX = 115;

const getLanguage = (tag: string) => tag.toLowerCase().split(/[-_]/)[0];

/** What the console's screens ask of the device and its browser. */
export const deviceService = {
  /** An iPhone, or an iPad that says so. */
  isIOS: () => deviceInfo.isiOSBrowser,
  /** Newer iPads present themselves as a Mac. */
  isIPadOSTemporary: () => deviceInfo.isiPadPretendingToBeMac,
  isAndroid: () => deviceInfo.isAndroidBrowser,
  isTouchEnabled: () => deviceInfo.isTouchEnabled,
  hasUserMedia: () => deviceInfo.hasUserMedia,

  isSafari: () => deviceInfo.isSafari,
  isEdge: () => deviceInfo.isEdge,
  isInternetExplorer: () => deviceInfo.isInternetExplorer,
  isUnsupportedInternetExplorer: () => deviceInfo.isInternetExplorer,
  isUnsupportedFirefox: () =>
    deviceInfo.isFirefox && parseInt(deviceInfo.getBrowserVersion()) < OLDEST_FIREFOX,

  /** "en" or "en-US". */
  getNavigatorLangCode: () => navigator.language,
  /** Whether a translation would help. */
  textDifferentFromBrowser: (language?: string | null) =>
    Boolean(language) && getLanguage(language!) !== getLanguage(navigator.language),
};
