// Every service registers itself when its module loads. Here stand those that the frame and the sign-in need, in
// `later_services.ts` those that other screens share. What only a feature's own screens use comes with them.
import { AccountRedirectScreen } from "../accounts";
import { scriptOnDemand } from "../core/utils/load_on_demand";
import "../accounts/route_guard/auth_check_service";
import "../journal/autosave/unfinished_posts";
import "./account/account_service";
import "./alerts/alert_service";
import type { CanvasPreviewProps } from "./alerts/draft_alert";
import "./data/location_service";
import "./device/device_service";
import "./dialogs/fixed_dropdown";
import "./dialogs/modal_service";
import { consoleElement } from "./elements/console_element";
import "./flags/feature_flags_service";
import "./navigation/badge_counts_service";
import "./navigation/browser_extension_service";
import "./navigation/class_service";
import "./navigation/instance_connector";
import "./navigation/nav_service";
import "./requests/server_service";
import { registerService } from "./services";
import "./tracking/tracking_service";
import "./utils/util_service";

const CanvasPreview = consoleElement<CanvasPreviewProps>("CanvasPreview", async () => {
  const { KivoraFabricCanvasPreview } = await import("../canvas/preview/canvas_preview");
  return { default: KivoraFabricCanvasPreview as never };
});
const fetchMediaAlert = scriptOnDemand(() => import("../media/recording/media_start_error_alert"));
registerService("showMediaStartErrorAlert", () => async (error, devices) => {
  await (await fetchMediaAlert()).showMediaStartErrorAlert(error, devices);
});
registerService("CanvasPreview", () => CanvasPreview);
registerService("AccountRedirectScreen", () => AccountRedirectScreen);
