import { buildSettings } from "../core/build_settings";

/** What a deployment sets for the pages of its staff, as variables of the build's environment. */
const set: Record<string, string | undefined> = import.meta.env ?? {};

const article = (name: string) => `${buildSettings.helpCenterUrl}/hc/en-us/articles/${name}`;

export const staffSettings = {
  /** Names the copies of link previews at the delivery network. */
  linkPreviewDistributionId: set.VITE_LINK_PREVIEW_DISTRIBUTION_ID ?? "KIVORALINKPREVIEWS",
  /** What somebody who begins a push finds filled in. The service puts the name into the greeting. */
  push: {
    domain: set.VITE_STAFF_PUSH_DOMAIN ?? buildSettings.webDomain,
    itemId: set.VITE_STAFF_PUSH_ITEM_ID ?? "item.00000000-0000-4000-8000-000000000001",
    message: set.VITE_STAFF_PUSH_MESSAGE ?? "Hi {{first_name}}, there is something new in your journal!",
    examplesUrl: set.VITE_STAFF_PUSH_EXAMPLES_URL ?? article("Who-gets-a-push"),
  },
};
