/*
 * Builds the menu entries that the tables share: downloading a journal and auditing messages. Each
 * builder returns a list, empty when the school lacks the feature, so callers can spread the
 * result into their menu without a check. A journal either goes to the dashboard, whose screen
 * shows a dialog for it, or is requested here and saved straight away.
 */
import { orTell } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { saveFileFrom } from "../../core/utils/save_file";
import { tell, withSpinner } from "../../design/dialogs/ask";
import { Download } from "../../design/icons/download";
import { Messages } from "../../design/icons/messages";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { openAuditDateRange } from "../../messaging";
import { t } from "../../strings";
import type { JournalDownload, SchoolDashboard } from "./school_dashboard";

/** What several tables offer for a row, if the school has it. */

type Kind = "class" | "person";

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
        // Setting the download is enough to open the dialog, since the dashboard screen watches
        // that field. Only one can be held at a time, so a later click replaces the former.
        if (flagStore.isOn("enable-asynchronous-journal-downloads")) dashboard.download = download;
        else void downloadNow(dashboard.orgId, download);
      },
    },
  ];
}

async function downloadNow(org_id: string, download: JournalDownload): Promise<void> {
  // Without a fullName the short name serves in both messages.
  const { name, fullName = name, params } = download;
  const request = get<{ redirect_url?: string }>("/api/org/download_zip", { ...params, org_id });
  const reply = await orTell(withSpinner(null, request));
  // No reply ends it quietly here; a reply without an address is a success with nothing in it, and
  // gets a message of its own.
  if (!reply) return;
  if (!reply.redirect_url) {
    // The presence of class_id tells a class from a student, so params for a class must carry that
    // key to get the right wording.
    const nobody = params.class_id
      ? `No one has added any items to ${name}`
      : `${fullName} hasn't added any items`;
    return void tell({ message: `Sorry - ${nobody} yet!` });
  }
  saveFileFrom(reply.redirect_url);
  await tell({
    title: "Download Started!",
    message: "Downloading journal archives can take a while depending on your Internet connection.",
  });
}

export function messagesEntries(dashboard: SchoolDashboard, kind: Kind, id: string): MoreOptionsMenuAction[] {
  // Both are needed: the school's own messaging setting and the flag.
  if (!dashboard.org.messaging_gc_enabled || !flagStore.isOn("admin-visibility-for-messages")) return [];
  return [
    {
      title: t("messaging:audit.auditMessages"),
      icon: <Messages size={20} />,
      onClick: () => void auditMessages(dashboard, kind, id),
    },
  ];
}

/** In a window of its own, so that the table stays. */
async function auditMessages({ orgId, track }: SchoolDashboard, kind: Kind, id: string): Promise<void> {
  // Works without its object because track is an arrow function held in a field of the dashboard.
  track("clicked_view_messages");
  const range = await openAuditDateRange().result;
  if (!range) return;
  // Spreading false adds nothing, so only a person's address names the school:
  // "?org=…&start_date=…&end_date=…" against "?start_date=…&end_date=…" for a class.
  const search = new URLSearchParams({
    ...(kind === "person" && { org: orgId }),
    start_date: range.startDate,
    end_date: range.endDate,
  });
  openURLInNewWindow(`/v/audit/${kind}/${encodeURIComponent(id)}/?${search}`);
}
