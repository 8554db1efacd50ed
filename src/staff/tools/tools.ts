import type { ComponentType } from "react";
import { Ambassadors } from "./people/ambassadors";
import { CopyLibrary } from "./people/copy_library";
import { PendingParent } from "./people/pending_parent";
import { RemoveChild } from "./people/remove_child";
import { TransferTeachers } from "./people/transfer_teachers";

interface SupportTool {
  title: string;
  /** Keeps what was typed and found itself: it stands as long as the page does. */
  Tool: ComponentType;
}

/** In the order in which the page offers them. */
export const TOOLS: readonly SupportTool[] = [
  { title: "Remove Child from Parent", Tool: RemoveChild },
  { title: "Bulk Transfer Teachers", Tool: TransferTeachers },
  { title: "Copy Person's Activity Library", Tool: CopyLibrary },
  { title: "Pending Parent Lookup", Tool: PendingParent },
  { title: "Bulk Edit Teacher Ambassador Status", Tool: Ambassadors },
];
