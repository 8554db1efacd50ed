import { FullScreenSpinner } from "../../design/kit/full_screen_spinner";
import { I18NProvider } from "../../strings";
import { ConsoleFrame } from "../frame/console_frame";
import { ConsoleAppHost } from "./console_app_host";
import { CurrentScreen } from "./current_screen";
import { startConsole } from "./run_block";

/** The console, as long as the page's own address is its root. */
export default function ConsoleAppRoute() {
  return (
    <ConsoleAppHost start={startConsole}>
      {/* While the frame waits for its texts, the console itself must not be taken away. */}
      <I18NProvider fallback={<FullScreenSpinner debugMessage="console" />}>
        <ConsoleFrame>
          <CurrentScreen />
        </ConsoleFrame>
      </I18NProvider>
    </ConsoleAppHost>
  );
}
