import { buildSettings } from "../../core/build_settings";
import { flagStore } from "../../core/flags/flag_store";
import { safeHref } from "../../core/utils/safe_href";

const KEYS = { generic: "help-link", teacher: "teacher-help-link", admin: "admin-help-link" } as const;

/** Where the help centre explains the learning platform to these people; without such a page its home. */
export function lmsHelpLink(audience: keyof typeof KEYS = "generic"): string {
  const links = flagStore.value("lms-integration-canvas-help-link-json") as
    | Record<string, string>
    | undefined;
  return safeHref(links?.[KEYS[audience]]) ?? buildSettings.helpCenterUrl;
}
