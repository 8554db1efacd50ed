/*
 * Builds the addresses of help articles on the help center that the build settings name.
 */
import { buildSettings } from "../../core/build_settings";

const article = (name: string) => `${buildSettings.helpCenterUrl}/hc/en-us/articles/${name}`;

export const CAPTIONS_ARTICLE = article("How-to-add-captions-to-videos");
export const ALT_TEXT_ARTICLE = article("How-to-add-alt-text");
