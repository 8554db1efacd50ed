import { flagStore } from "../../core/flags/flag_store";
import { Download } from "../../design/icons/download";
import { Messages } from "../../design/icons/messages";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { t } from "../../strings";
import type { JournalDownload, SchoolDashboard } from "./school_dashboard";

/** What several tables offer for a row, if the school has it. */

export function journalEntries(
  dashboard: SchoolDashboard,
  kind: "Class" | "Student",
  download: JournalDownload,
): MoreOptionsMenuAction[] {
  if (!flagStore.isOn("zip-download-admin-buttons")) return [];
  return [
    {
      title: `Download ${kind} Journal`,
      icon: <Download size={20} />,
      onClick() {
        dashboard.track(`clicked_download_${kind.toLowerCase()}_journal`);
        dashboard.downloadJournal(download);
      },
    },
  ];
}

export function messagesEntries(
  dashboard: SchoolDashboard,
  kind: "class" | "person",
  id: string,
): MoreOptionsMenuAction[] {
  if (!dashboard.canAuditMessages) return [];
  return [
    {
      title: t("messaging:audit.auditMessages"),
      icon: <Messages size={20} />,
      onClick: () => void dashboard.auditMessages(kind, id),
    },
  ];
}
