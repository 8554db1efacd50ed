import { observer } from "mobx-react-lite";
import { DataTable, type Column } from "../../console/elements/data_table";
import type { StaffNotification } from "../../core/records/staff_notifications";
import { ButtonBase } from "../../design/core/button_base";
import { serviceText } from "../../design/text/service_text";
import { t } from "../../strings";
import { PageSizes } from "../frame/staff_table";
import { openNotification } from "./dialogs";
import type { NotificationTable } from "./notification_table";
import styles from "./notifications.module.css";

export const whenIs = (seconds: number): string =>
  t("dates:angularMedium", { date: new Date(seconds * 1000) });

export function Picture({ of: { image_url } }: { of: StaffNotification }) {
  return image_url ? <img className={styles.picture} src={image_url} alt="" /> : null;
}

const COLUMNS: Column<StaffNotification>[] = [
  { title: "Image", draw: (notification) => <Picture of={notification} /> },
  {
    title: "Type",
    draw: (notification) => (
      <ButtonBase className={styles.wholeRow} onClick={() => openNotification({ notification })}>
        {notification.type}
      </ButtonBase>
    ),
  },
  { title: "Text", draw: ({ html }) => <span dir="auto">{serviceText(html)}</span> },
  { title: "Channels", draw: ({ channels }) => channels.join(", ") },
  { title: "Create Date", draw: ({ create_date }) => whenIs(create_date) },
];

interface NotificationRowsProps {
  table: NotificationTable;
  sizes: readonly number[];
}

/** A press anywhere on a row opens it. */
export const NotificationRows = observer(function NotificationRows({ table, sizes }: NotificationRowsProps) {
  return (
    <div className={styles.rows}>
      <DataTable
        table={table}
        columns={COLUMNS}
        idOf={({ id }) => id}
        empty={<p>There are no notifications.</p>}
      />
      <PageSizes table={table} sizes={sizes} />
    </div>
  );
});
