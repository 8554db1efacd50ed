import { buildSettings } from "../../core/build_settings";

/** For everybody who has the activity, also where only text arrives. "prompt.4f1c" is known there as "4f1c". */
export function getActivityAppLink(promptId: string): string {
  return `${buildSettings.reportLinks.activities}/a/${promptId.split(".")[1]}`;
}

export function getItemAppLink(itemId: string): string {
  return `${buildSettings.reportLinks.items}/app_redirect/item/${itemId}`;
}
