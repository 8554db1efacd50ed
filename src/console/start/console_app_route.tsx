import { ConsoleFrame } from "../frame/console_frame";
import { ConsoleAppHost } from "./console_app_host";
import { CurrentScreen } from "./current_screen";
import { startConsole } from "./run_block";

/** The console, as long as the page's own address is its root. */
export default function ConsoleAppRoute() {
  return (
    <ConsoleAppHost start={startConsole}>
      <ConsoleFrame>
        <CurrentScreen />
      </ConsoleFrame>
    </ConsoleAppHost>
  );
}
