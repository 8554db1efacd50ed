import { Show } from "../../console/elements/show";
import type { NotificationStats } from "../../core/records/staff_notifications";
import type { Loaded } from "../../core/store/loaded";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Table, TableCell } from "../../design/core/table";
import { amount } from "../frame/texts";
import { openRecentNotifications } from "./dialogs";
import styles from "./notifications.module.css";
import { PieChart } from "./pie_chart";

export function StatsTab({ stats }: { stats: Loaded<NotificationStats> }) {
  return (
    <Show loaded={stats}>
      {({ result_total: { num_notifications, count_by_type }, count_table_rows }) => (
        <>
          <div className={styles.charts}>
            <div className={styles.total}>
              <strong>{amount(num_notifications)}</strong>
              notifications
            </div>
            <PieChart
              title="All Notifications"
              slices={count_by_type.map(({ key, doc_count }) => ({ name: key, count: doc_count }))}
            />
          </div>
          <div className={joinClasses(styles.rows, styles.striped)}>
            <Table>
              <thead>
                <tr>
                  {["Notification Type", "Total Count", "24h Count", "7d Count"].map((title, place) => (
                    <TableCell key={title} component="th" scope="col" align={place ? "right" : "left"}>
                      {title}
                    </TableCell>
                  ))}
                </tr>
              </thead>
              <tbody>
                {count_table_rows.map(({ type, total_count, day_count, weekly_count }) => (
                  <tr key={type}>
                    <TableCell>
                      <ButtonBase
                        className={styles.wholeRow}
                        onClick={() => openRecentNotifications({ type })}
                      >
                        {type}
                      </ButtonBase>
                    </TableCell>
                    <Count of={total_count} />
                    <Count of={day_count} />
                    <Count of={weekly_count} />
                  </tr>
                ))}
              </tbody>
            </Table>
          </div>
        </>
      )}
    </Show>
  );
}

function Count({ of: count }: { of: number }) {
  return (
    <TableCell align="right" className={joinClasses(!count && styles.none)}>
      {amount(count)}
    </TableCell>
  );
}
