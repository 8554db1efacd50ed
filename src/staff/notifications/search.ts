import { observable } from "mobx";
import { get } from "../../core/api/request";
import type { StaffNotificationPage } from "../../core/records/staff_notifications";
import { NotificationTable } from "./notification_table";

/** What was told to a person, at a school or about a post. */
export class NotificationSearch {
  @observable accessor wanted = "";

  readonly table = new NotificationTable(async ({ page, count }) => {
    const found = await get<StaffNotificationPage>(`/api/admin/${this.kind}_notifications`, {
      count,
      start: (page - 1) * count,
      [this.key]: this.wanted,
    });
    return { rows: found.notifications, total: found.count, found };
  });

  constructor(
    private readonly kind: "person" | "org" | "item",
    private readonly key: "person_id_or_email" | "org_id" | "item_id",
  ) {}

  /** Says whose notifications these are. */
  get found(): StaffNotificationPage | undefined {
    return this.table.shown?.found;
  }

  /** Begins at the first page: the last search may have had more. */
  lookUp = (wanted: string): void => {
    this.table.clear();
    this.wanted = wanted;
    if (wanted) void this.table.reload();
  };
}
