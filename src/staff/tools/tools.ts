import type { ComponentType } from "react";
import { Ambassadors } from "./people/ambassadors";
import { PushSender } from "../push/push_sender";
import { MessageBlocklist, NameBlocklist } from "./content/blocklist";
import { LinkPreview } from "./content/link_preview";
import { MessagingCounts } from "./content/messaging_counts";
import { AssetTool } from "./data/asset_tool";
import { ChildData } from "./data/child_data";
import { CsvTool } from "./data/csv_tool";
import { MoveRegion } from "./data/move_region";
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
  { title: "Download Child Data", Tool: ChildData },
  { title: "Bulk Transfer Teachers", Tool: TransferTeachers },
  { title: "Copy Person's Activity Library", Tool: CopyLibrary },
  { title: "Pending Parent Lookup", Tool: PendingParent },
  { title: "Send User Push", Tool: PushSender },
  { title: "Migrate Org Data Region", Tool: MoveRegion },
  { title: "Bulk Edit Teacher Ambassador Status", Tool: Ambassadors },
  { title: "Edit Blocklisted Words", Tool: NameBlocklist },
  { title: "Edit Messaging Blocklisted Words", Tool: MessageBlocklist },
  { title: "Invalidate Link Preview", Tool: LinkPreview },
  { title: "Recalculate User Messaging Counts", Tool: MessagingCounts },
  { title: "CSV Bulk Data Tool", Tool: CsvTool },
  { title: "Asset Overwrite Tool", Tool: AssetTool },
];
