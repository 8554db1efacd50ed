import { consoleElement } from "../console/elements/console_element";

export type * from "./host";

/** The editor, in a script of its own. */
export const CreativeToolsWindow = consoleElement(
  "CreativeToolsWindow",
  () => import("./creative_tools_window"),
);
