/*
 * Gathers the support tools into one ordered list of titles and components, from which the tools
 * screen builds its menu, its select and one section per tool. The first entry is the one open at
 * the start, so the list must not be empty and its order matters beyond looks. The screen mounts
 * all of them together and merely hides the closed ones, so whatever a tool does on mounting
 * happens as soon as the screen opens, even if nobody looks at that tool.
 */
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
import { BulkEditSettings } from "./schools/bulk_edit_settings";
import { DeleteSkills } from "./schools/delete_skills";
import { HeldUpdate } from "./schools/held_update";
import { ImportStatus } from "./schools/import_status";
import { Infographic } from "./schools/infographic";
import { RemoveClass } from "./schools/remove_class";
import { ResyncDistricts } from "./schools/resync_districts";
import { SyncObjects } from "./schools/sync_objects";
import { SyncStatus } from "./schools/sync_status";
import { TransferClasses } from "./schools/transfer_classes";

/**
 * A new tool needs only an entry in the list below. The screen renders the component without
 * props, so it has to bring its own state, requests and dialogs.
 */
interface SupportTool {
  /**
   * More than a label: the screen uses it as the React key, as the select's value and to tell
   * which tool is open. Titles must therefore be unique, as two equal ones would show both tools
   * at once.
   */
  title: string;
  /** Keeps what was typed and found itself: it stands as long as the page does. */
  Tool: ComponentType;
}

/** In the order in which the page offers them. */
export const TOOLS: readonly SupportTool[] = [
  { title: "Remove Child from Parent", Tool: RemoveChild },
  { title: "Download Child Data", Tool: ChildData },
  { title: "Bulk Transfer Teachers", Tool: TransferTeachers },
  { title: "Remove Class From Org", Tool: RemoveClass },
  { title: "Transfer Classes To Org", Tool: TransferClasses },
  { title: "Copy Person's Activity Library", Tool: CopyLibrary },
  { title: "Pending Parent Lookup", Tool: PendingParent },
  { title: "Send User Push", Tool: PushSender },
  { title: "Bulk Delete Org Skills", Tool: DeleteSkills },
  { title: "View/Fix Org Import Status", Tool: ImportStatus },
  { title: "Roster Event Errors and Object Sync", Tool: SyncObjects },
  { title: "View/Fix Roster Sync Status", Tool: SyncStatus },
  { title: "Reset and Resync Rostering Districts", Tool: ResyncDistricts },
  { title: "Too Many Students in a Class", Tool: HeldUpdate },
  { title: "Generate School Infographic", Tool: Infographic },
  { title: "Bulk Edit Class Settings", Tool: BulkEditSettings },
  { title: "Migrate Org Data Region", Tool: MoveRegion },
  { title: "Bulk Edit Teacher Ambassador Status", Tool: Ambassadors },
  { title: "Edit Blocklisted Words", Tool: NameBlocklist },
  { title: "Edit Messaging Blocklisted Words", Tool: MessageBlocklist },
  { title: "Invalidate Link Preview", Tool: LinkPreview },
  { title: "Recalculate User Messaging Counts", Tool: MessagingCounts },
  { title: "CSV Bulk Data Tool", Tool: CsvTool },
  { title: "Asset Overwrite Tool", Tool: AssetTool },
];
