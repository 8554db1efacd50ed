import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { buildSettings } from "../../core/build_settings";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { safeHref } from "../../core/utils/safe_href";

const KEYS = { generic: "help-link", teacher: "teacher-help-link", admin: "admin-help-link" } as const;

/** Where the help centre explains the learning platform to these people; without such a page its home. */
export function lmsHelpLink(audience: keyof typeof KEYS = "generic"): string {
  const links = featureFlagsService.variation(FEATURE_FLAGS.LMS_INTEGRATION_CANVAS_HELP_LINK) as
    | Record<string, string>
    | undefined;
  return safeHref(links?.[KEYS[audience]]) ?? buildSettings.helpCenterUrl;
}
