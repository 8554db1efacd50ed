import type { ErrorDict } from "../../core/records/errors";
import { updateAppConfig } from "../start/app_config";

/** For records that a screen shows as soon as they come: without one, the page says why on top. */
export function showSiteError({ error_message }: ErrorDict): void {
  if (error_message) updateAppConfig({ siteError: error_message });
}
