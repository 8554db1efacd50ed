import { laterBuildSettings } from "../../core/later_build_settings";
import { loadScript } from "../../core/utils/load_script";

let loading: Promise<void> | undefined;

/** The chat puts its own button on the page. It comes once, as its script would make a second one. */
export function loadSupportChat(): void {
  const { scriptUrl, key } = laterBuildSettings.districtSupportChat;
  if (!scriptUrl.startsWith("https://")) return;
  const address = new URL(scriptUrl);
  address.searchParams.set("key", key);
  loading ??= loadScript(address.href).catch(() => {
    loading = undefined;
  });
}
