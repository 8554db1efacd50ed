import { aDayAtSchool } from "./school_day";
import { startWebKit } from "./webkit";

aDayAtSchool({ programs: ["WebKitWebDriver", "Xvfb"], start: startWebKit });
