import { useMobileKeyboardSubscription } from "../core/environment/mobile_keyboard";
import { withAmplitude } from "../core/tracking/tracking_context";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";
import { OverlayHost } from "../design/overlays/dom_overlay";
import { StuckNotice } from "../design/overlays/stuck_notice";
import { I18NProvider } from "../strings";
import { AppEffects } from "./app_effects";
import { AppErrorBoundary } from "./app_error_boundary";
import { AppRoutes } from "./app_routes";
import { StoresGate } from "./stores_gate";

/** All that every screen of Kivora relies on, from the outside in. */
export const App = withAmplitude("mobile")(function App() {
  useMobileKeyboardSubscription();
  return (
    // An error that the inner boundary lets pass comes back when it draws again; the outer one then catches it.
    <AppErrorBoundary catchesStoreErrors>
      <AppErrorBoundary>
        <StoresGate>
          <AppEffects />
          <I18NProvider fallback={<FullScreenSpinner />}>
            <AppRoutes />
          </I18NProvider>
        </StoresGate>
        <I18NProvider>
          <OverlayHost />
          <StuckNotice />
        </I18NProvider>
      </AppErrorBoundary>
    </AppErrorBoundary>
  );
});
