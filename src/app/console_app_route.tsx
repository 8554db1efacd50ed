import { signOutOfGoogleToo } from "../accounts";
import { ConsoleFrame } from "../console/frame/console_frame";
import { ConsoleAppHost } from "../console/start/console_app_host";
import { CurrentScreen } from "../console/start/current_screen";
import { startConsole } from "../console/start/start_console";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";
import { I18NProvider } from "../strings";
import { connectAllFeatures } from "./connect_features";
import { routeTable } from "./route_table";

function start(): () => void {
  connectAllFeatures();
  const end = startConsole(routeTable);
  const stopWatching = signOutOfGoogleToo();
  return () => {
    stopWatching();
    end();
  };
}

/** The console, as long as the page's own address is its root. */
export default function ConsoleAppRoute() {
  return (
    <ConsoleAppHost start={start}>
      {/* While the frame waits for its texts, the console itself must not be taken away. */}
      <I18NProvider fallback={<FullScreenSpinner />}>
        <ConsoleFrame>
          <CurrentScreen />
        </ConsoleFrame>
      </I18NProvider>
    </ConsoleAppHost>
  );
}
