import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import type { TableView } from "../../console/elements/data_table";
import type { TablePage, TableQuery } from "../../console/elements/paged_table";
import type { StaffNotification } from "../../core/records/staff_notifications";
import { LatestOnly } from "../../core/utils/latest_only";

/** A table that stands among others on its page, and so keeps its place itself. */
export class NotificationTable<
  Page extends TablePage<StaffNotification> = TablePage<StaffNotification>,
> implements TableView<StaffNotification> {
  @observableRef accessor shown: Page | undefined;
  @observable accessor isLoading = false;
  @observable accessor hasFailed = false;
  @observableRef accessor query: TableQuery = { page: 1, count: 25, sortField: "", sortDirection: "desc" };
  readonly #loads = new LatestOnly();

  constructor(private readonly load: (query: TableQuery) => Promise<Page>) {}

  get pageCount(): number {
    return Math.ceil((this.shown?.total ?? 0) / this.query.count);
  }

  reload = async (): Promise<void> => {
    const isLatest = this.#loads.start();
    runInAction(() => (this.isLoading = true));
    const page = await orTell(this.load(this.query));
    if (!isLatest()) return;
    runInAction(() => {
      this.isLoading = false;
      this.hasFailed = !page;
      this.shown = page ?? this.shown;
    });
  };

  /** What was there belonged to another search. */
  clear = (): void => {
    this.#loads.cancel();
    runInAction(() => {
      this.shown = undefined;
      this.isLoading = this.hasFailed = false;
      this.query = { ...this.query, page: 1 };
    });
  };

  openPage = (page: number): void => this.#show({ page });

  showRows = (count: number): void => this.#show({ page: 1, count });

  /** The newest always come first. */
  sort = (): void => {};

  #show(changes: Partial<TableQuery>): void {
    runInAction(() => (this.query = { ...this.query, ...changes }));
    void this.reload();
  }
}
