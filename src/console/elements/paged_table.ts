import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { stuck } from "../../core/api/stuck";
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
  showArchived?: true;
}

export interface TablePage<Row> {
  rows: readonly Row[];
  /** Of all pages. */
  total: number;
  /** Beyond what one can page through. */
  unlisted?: number;
}

/** What else the address says about a table, by the names that the table was made with. */
type TableFilters = Partial<Record<string, string>>;

/** Where one is in a table, as addresses tell: numbers may be texts. */
export type TablePlace = Partial<Record<string, string | number | boolean>>;

/** As constants and addresses write it: numbers may be texts. `view` names the table where a screen has several. */
type WrittenQuery = { readonly [Field in "page" | "count"]: number | string } & {
  readonly sortField: string;
  readonly sortDirection: string;
  readonly view?: string;
};

/**
 * A long table, page by page. A press writes the address, and the address loads: so each view has its place in the
 * browser's history. The screen's route needs `reloadOnSearch: false`.
 *
 *     table = new PagedTable(STUDENT_LIST_PAGING, async (query) => ({ rows, total }));
 *     <DataTable table={table} columns={COLUMNS} />
 */
export class PagedTable<Row, Page extends TablePage<Row> = TablePage<Row>> {
  @observableRef accessor shown: Page | undefined = undefined;
  @observable accessor isLoading = false;
  /** What is on show isn't what the address asks for. */
  @observable accessor hasFailed = false;
  protected readonly loads = new LatestOnly();

  constructor(
    private readonly usual: WrittenQuery,
    private readonly load: (query: TableQuery, filters: TableFilters) => Promise<Page>,
    private readonly filterNames: readonly string[] = [],
  ) {}

  /** Follows the address until the function is called that it answers. */
  start(): () => void {
    const stop = reaction(
      () => JSON.stringify([this.query, this.filters]),
      () => void this.reload(),
      { fireImmediately: true },
    );
    // What was sent from a dialog that has closed since may have arrived.
    const stopHearing = reaction(
      () => stuck.count > 0,
      (isStuck) => isStuck || void this.reload(),
    );
    return () => {
      stop();
      stopHearing();
      this.loads.cancel();
    };
  }

  @computed get query(): TableQuery {
    const { searchTerm, showArchived, ...written } = this.place;
    const { page, count, sortField, sortDirection } = { ...this.usual, ...written };
    return {
      page: Math.max(1, Number(page) || 1),
      count: Math.max(1, Number(count) || Number(this.usual.count)),
      sortField: String(sortField),
      sortDirection: sortDirection === "desc" ? "desc" : "asc",
      ...(searchTerm && { searchTerm: String(searchTerm) }),
      ...(showArchived === "true" && { showArchived: true }),
    };
  }

  @computed get filters(): TableFilters {
    const { place } = this;
    return Object.fromEntries(
      this.filterNames.flatMap((name) => (place[name] ? [[name, String(place[name])]] : [])),
    );
  }

  get pageCount(): number {
    return Math.ceil((this.shown?.total ?? 0) / this.query.count);
  }

  /** The rows of before stay until the next ones come, and where these don't. */
  reload = async (): Promise<void> => {
    const { query, filters } = this;
    const isLatest = this.loads.start();
    this.isLoading = true;
    const page = await orTell(this.load(query, filters));
    if (!isLatest()) return;
    runInAction(() => {
      this.isLoading = false;
      this.hasFailed = !page;
      this.shown = page ?? this.shown;
    });
    // The last row of the last page has gone.
    if (page && !page.rows.length && query.page > 1) {
      this.move({ page: Math.max(1, this.pageCount) }, true);
    }
  };

  /** One of the rows has changed. It stays where it is. */
  change = (row: Row, changes: Partial<Row>): void => {
    const { shown } = this;
    if (!shown) return;
    const rows = shown.rows.map((each) => (each === row ? { ...each, ...changes } : each));
    this.shown = { ...shown, rows };
  };

  openPage = (page: number): void => this.#write({ page });

  showRows = (count: number): void => this.#write({ page: 1, count });

  /** The same column again turns the order around. */
  sort = (sortField: string): void => {
    const { query } = this;
    const isTurned = query.sortField === sortField && query.sortDirection === "asc";
    this.#write({ page: 1, sortField, sortDirection: isTurned ? "desc" : "asc" });
  };

  /** An empty term shows all rows again. It begins in the usual order; what is on show already loads anew. */
  search = (term: string): void => {
    const before = JSON.stringify(this.query);
    this.move({ ...this.usual, searchTerm: term.trim() || undefined });
    if (JSON.stringify(this.query) === before) void this.reload();
  };

  /** Neither search nor filters nor archived rows, in the usual order. */
  clear = (): void => {
    const filters = Object.fromEntries(this.filterNames.map((name) => [name, undefined]));
    this.move({ ...this.usual, ...filters, searchTerm: undefined, showArchived: undefined });
  };

  /** A correction leaves no place in the browser's history. */
  filter = (filters: Record<string, string | undefined>, isCorrection = false): void =>
    this.move({ ...this.usual, ...this.query, ...filters, page: 1 }, isCorrection);

  showArchived = (isShown: boolean): void => this.#write({ page: 1, showArchived: isShown || undefined });

  #write(changes: { [Field in keyof TableQuery]?: TableQuery[Field] | undefined }): void {
    this.move({ ...this.usual, ...this.query, ...changes });
  }

  /** In the address. A table that stands among others on its page keeps that itself. */
  protected get place(): TablePlace {
    return router.current?.params ?? {};
  }

  protected move(changes: TablePlace, isCorrection = false): void {
    router.location.setSearch({ ...router.location.search, ...changes });
    if (isCorrection) router.location.replace();
  }
}
