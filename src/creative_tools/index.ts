import { lazyComponent } from "../core/utils/load_on_demand";

export type * from "./host";

/** The editor, in a script of its own, which runs when a post is begun. Its host catches what keeps it from being drawn. */
export const CreativeToolsWindow = lazyComponent(
  () => import("./creative_tools_window"),
  () => false,
);
