import { useEffect, useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { get } from "../../core/api/request";
import type { NotificationList } from "../../core/records/staff_notifications";
import { DialogContent } from "../../design/core/dialog";
import { NotificationRows } from "./notification_rows";
import { NotificationTable } from "./notification_table";

const PAGE_SIZES = [25, 50];

interface RecentDialogProps {
  type: string;
}

/** The latest of a type: as many as a page shows, and no more. */
export default function RecentDialog({ type }: RecentDialogProps) {
  const [table] = useState(
    () =>
      new NotificationTable(async ({ count }) => {
        const { notifications } = await get<NotificationList>("/api/admin/search_notifications", {
          count,
          type,
        });
        return { rows: notifications, total: notifications.length };
      }),
  );
  useEffect(() => {
    void table.reload();
  }, [table]);
  return (
    <>
      <ModalHeader title={`RECENT ${type}`} />
      <DialogContent>
        <NotificationRows table={table} sizes={PAGE_SIZES} />
      </DialogContent>
    </>
  );
}
