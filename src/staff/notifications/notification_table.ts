import { observableRef, runInAction } from "mobx";
import {
  PagedTable,
  type TablePage,
  type TablePlace,
  type TableQuery,
} from "../../console/elements/paged_table";
import type { StaffNotification } from "../../core/records/staff_notifications";

/** A table that stands among others on its page, and so keeps its place itself. The newest always come first. */
export class NotificationTable<
  Page extends TablePage<StaffNotification> = TablePage<StaffNotification>,
> extends PagedTable<StaffNotification, Page> {
  @observableRef accessor #place: TablePlace = {};

  constructor(load: (query: TableQuery) => Promise<Page>) {
    super({ page: 1, count: 25, sortField: "", sortDirection: "desc" }, load);
  }

  protected override get place(): TablePlace {
    return this.#place;
  }

  protected override move(changes: TablePlace): void {
    this.#place = { ...this.#place, ...changes };
    void this.reload();
  }

  /** What was there belonged to another search. */
  override clear = (): void => {
    this.loads.cancel();
    runInAction(() => {
      this.shown = undefined;
      this.isLoading = this.hasFailed = false;
      this.#place = { ...this.#place, page: 1 };
    });
  };
}
