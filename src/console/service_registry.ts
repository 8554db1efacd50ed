// Every service registers itself when its module loads. Features add theirs here when other screens need them; what
// only their own screens use comes with those.
import { lazyComponent } from "../core/utils/load_on_demand";
import "./account/account_service";
import "./alerts/alert_service";
import type { CanvasPreviewProps } from "./alerts/draft_alert";
import "./dialogs/modal_service";
import "./flags/feature_flags_service";
import "./navigation/badge_counts_service";
import "./requests/server_service";
import { registerService } from "./services";
import "./tracking/tracking_service";
import "./utils/util_service";

const CanvasPreview = lazyComponent<CanvasPreviewProps>(async () => {
  const { KivoraFabricCanvasPreview } = await import("../canvas/preview/canvas_preview");
  return { default: KivoraFabricCanvasPreview as never };
});
registerService("CanvasPreview", () => CanvasPreview);

// Lets everybody in until sign-in brings its guard. The service checks every request in any case.
const letIn = () => Promise.resolve();
registerService("authCheckService", () => ({
  checkAuth: letIn,
  checkActivityLibraryAuth: letIn,
  checkFeatureFlag: letIn,
}));
