import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { LatestOnly } from "../../core/utils/latest_only";
import { orTell } from "../alerts/or_tell";
import { router } from "../router/console_router";

export interface TableQuery {
  /** From 1. */
  page: number;
  /** Rows on a page. */
  count: number;
  sortField: string;
  sortDirection: "asc" | "desc";
  searchTerm?: string;
}

export interface TablePage<Row> {
  rows: readonly Row[];
  /** Of all pages. */
  total: number;
}

/** As constants and addresses write it: numbers may be texts. `view` names the table where a screen has several. */
type WrittenQuery = { readonly [Field in keyof TableQuery]: TableQuery[Field] | string } & {
  readonly view?: string;
};

/**
 * A long table, page by page. A press writes the address, and the address loads: so each view has its place in the
 * browser's history. The screen's route needs `reloadOnSearch: false`.
 *
 *     table = new PagedTable(STUDENT_LIST_PAGING, async (query) => ({ rows, total }));
 *     <DataTable table={table} columns={COLUMNS} />
 */
export class PagedTable<Row> {
  @observableRef accessor shown: TablePage<Row> | undefined = undefined;
  @observable accessor isLoading = false;
  readonly #loads = new LatestOnly();

  constructor(
    private readonly usual: WrittenQuery,
    private readonly load: (query: TableQuery) => Promise<TablePage<Row>>,
  ) {}

  /** Follows the address until the function is called that it answers. */
  start(): () => void {
    const stop = reaction(
      () => JSON.stringify(this.query),
      () => void this.reload(),
      { fireImmediately: true },
    );
    return () => {
      stop();
      this.#loads.cancel();
    };
  }

  @computed get query(): TableQuery {
    const { page, count, sortField, sortDirection, searchTerm } = {
      ...this.usual,
      ...router.current?.params,
    };
    return {
      page: Math.max(1, Number(page) || 1),
      count: Math.max(1, Number(count) || Number(this.usual.count)),
      sortField: String(sortField),
      sortDirection: sortDirection === "desc" ? "desc" : "asc",
      ...(searchTerm && { searchTerm }),
    };
  }

  get pageCount(): number {
    return Math.ceil((this.shown?.total ?? 0) / this.query.count);
  }

  /** The rows of before stay until the next ones come, and where these don't. */
  reload = async (): Promise<void> => {
    const isLatest = this.#loads.start();
    runInAction(() => (this.isLoading = true));
    const page = await orTell(this.load(this.query));
    if (!isLatest()) return;
    runInAction(() => {
      this.isLoading = false;
      this.shown = page ?? this.shown;
    });
  };

  openPage = (page: number): void => this.#write({ page });

  /** The same column again turns the order around. */
  sort = (sortField: string): void => {
    const { query } = this;
    const isTurned = query.sortField === sortField && query.sortDirection === "asc";
    this.#write({ page: 1, sortField, sortDirection: isTurned ? "desc" : "asc" });
  };

  /** An empty term shows all rows again. The same one loads anew. */
  search = (term: string): void => {
    const searchTerm = term.trim() || undefined;
    if (searchTerm === this.query.searchTerm && this.query.page === 1) void this.reload();
    else router.location.setSearch({ ...router.location.search, ...this.usual, searchTerm });
  };

  #write(changes: Partial<TableQuery>): void {
    router.location.setSearch({ ...router.location.search, ...this.usual, ...this.query, ...changes });
  }
}
