// Every service registers itself when its module loads. Features add theirs here when other screens need them; what
// only their own screens use comes with those.
import { AccountRedirectScreen } from "../accounts";
import "../accounts/route_guard/auth_check_service";
import "./account/account_service";
import "./alerts/alert_service";
import type { CanvasPreviewProps } from "./alerts/draft_alert";
import "./data/activity_data_manager";
import "./data/blog_data_manager";
import "./data/class_data_manager";
import "./data/district_data_service";
import "./data/location_service";
import "./data/org_data_manager";
import "./data/school_data_manager";
import "./data/skill_data_service";
import "./data/student_data_manager";
import "./device/device_service";
import "./dialogs/fixed_dropdown";
import "./dialogs/modal_service";
import { consoleElement } from "./elements/console_element";
import "./flags/feature_flags_service";
import "./navigation/badge_counts_service";
import "./navigation/browser_extension_service";
import "./navigation/class_service";
import "./navigation/nav_service";
import "./requests/server_service";
import "./scan/qr_reader_service";
import "./scan/scan_dialog";
import { registerService } from "./services";
import "./tracking/tracking_service";
import "./utils/util_service";

const CanvasPreview = consoleElement<CanvasPreviewProps>("CanvasPreview", async () => {
  const { KivoraFabricCanvasPreview } = await import("../canvas/preview/canvas_preview");
  return { default: KivoraFabricCanvasPreview as never };
});
registerService("CanvasPreview", () => CanvasPreview);
registerService("AccountRedirectScreen", () => AccountRedirectScreen);
