import type { ComponentType } from "react";
import { CopyLibrary } from "./people/copy_library";

interface SupportTool {
  title: string;
  /** Keeps what was typed and found itself: it stands as long as the page does. */
  Tool: ComponentType;
}

/** In the order in which the page offers them. */
export const TOOLS: readonly SupportTool[] = [{ title: "Copy Person's Activity Library", Tool: CopyLibrary }];
