import { expect, test } from "vitest";
import { startTestService } from "../../../service/test_service";
import { buildSettings } from "../../core/build_settings";
import { GDPR_CONSTANTS, HELP_CENTER_URLS } from "./links";

const { visitor } = await startTestService();

test("links to help and to the web site lead to a page", async () => {
  const { TERMS_OF_SERVICE_URL, PRIVACY_POLICY_URL } = GDPR_CONSTANTS;
  const { supportRequestUrl, phoneApp } = buildSettings;
  const links = [TERMS_OF_SERVICE_URL, PRIVACY_POLICY_URL, supportRequestUrl, phoneApp.appStoreUrl];
  for (const link of [...links, ...Object.values(HELP_CENTER_URLS)]) {
    const reply = await visitor.fetch(new URL(link).pathname);
    expect(await reply.text()).toContain("<h1>");
  }
});
