import { observer } from "mobx-react-lite";
import { useRef, type ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { Pagination } from "../../design/core/pagination";
import { Table, TableCell, type TableCellProps } from "../../design/core/table";
import { isSecondPress } from "../../design/gestures/second_press";
import { DownArrow } from "../../design/icons/down_arrow";
import { Sortable } from "../../design/icons/sortable";
import { Up } from "../../design/icons/up";
import styles from "./data_table.module.css";
import type { PagedTable } from "./paged_table";
import { TryAgain } from "./try_again";

export interface Column<Row> {
  title: string;
  /** Stands below the title. */
  note?: string;
  /** Rows can be sorted by it. */
  sortField?: string;
  align?: TableCellProps["align"];
  /** "45%". What differs much in length, such as names, moves the other columns without it from page to page. */
  width?: string;
  draw: (row: Row) => ReactNode;
}

interface DataTableProps<Row> {
  table: PagedTable<Row>;
  columns: readonly Column<Row>[];
  idOf: (row: Row) => string;
  /** In place of a table without rows. */
  empty: ReactNode;
  /** What one can do with a row, at its end. */
  menuOf?: (row: Row) => ReactNode;
  /** A press on a row, beside its buttons and links. One of these has to do the same, for those who use the keyboard. */
  onOpen?: (row: Row) => void;
  /** What the spinner says: "Loading Students...". */
  waiting?: string;
  /** "student", for the note about those that no page lists. */
  noun?: readonly [one: string, many: string];
}

/** A page of a table, with its headings above and the other pages below. */
export const DataTable = observer(function DataTable<Row>(props: DataTableProps<Row>) {
  const { table, columns, idOf, empty, menuOf, onOpen, noun, waiting = "Loading" } = props;
  const { shown, isLoading, hasFailed, query, pageCount } = table;
  const isLastPage = query.page === pageCount;
  const place = useRef<HTMLDivElement>(null);
  const openPage = (page: number) => {
    table.openPage(page);
    // However far down one has read: the next page begins with its first row.
    place.current?.querySelector("tbody > *")?.scrollIntoView({ block: "nearest" });
  };
  return (
    <div ref={place} className={styles.table} aria-busy={isLoading}>
      {isLoading && (
        <div className={styles.waiting}>
          <CircularProgress aria-label={waiting} />
        </div>
      )}
      {hasFailed && !isLoading && <TryAgain onClick={table.reload} />}
      {shown && !shown.rows.length && !hasFailed && empty}
      {shown && shown.rows.length > 0 && (
        <Table keepsHeadings>
          <thead>
            <tr>
              {columns.map((column) => (
                <TableCell
                  key={column.title}
                  component="th"
                  scope="col"
                  align={column.align}
                  style={{ width: column.width }}
                  aria-sort={sortOf(column, query)}
                >
                  {column.sortField ? (
                    <ButtonBase
                      className={styles.heading}
                      onClick={() => isSecondPress() || table.sort(column.sortField!)}
                    >
                      {column.title}
                      {sortSign(sortOf(column, query))}
                    </ButtonBase>
                  ) : (
                    column.title
                  )}
                  {column.note && <small className={styles.note}>{column.note}</small>}
                </TableCell>
              ))}
              {menuOf && <TableCell className={styles.menu} />}
            </tr>
          </thead>
          <tbody>
            {shown.rows.map((row) => (
              <tr
                key={idOf(row)}
                className={onOpen && styles.opens}
                onClick={({ target }) => {
                  if (!(target as Element).closest("a, button, label")) onOpen?.(row);
                }}
              >
                {columns.map(({ title, align, draw }) => (
                  <TableCell key={title} align={align}>
                    {draw(row)}
                  </TableCell>
                ))}
                {menuOf && (
                  <TableCell align="right" className={styles.menu}>
                    {menuOf(row)}
                  </TableCell>
                )}
              </tr>
            ))}
          </tbody>
        </Table>
      )}
      {noun && isLastPage && !query.searchTerm && shown?.unlisted ? (
        <p>
          {shown.unlisted === 1
            ? `There is 1 more ${noun[0]}`
            : `There are ${shown.unlisted} more ${noun[1]}`}{" "}
          not listed here. Please use the search feature to access them.
        </p>
      ) : null}
      {pageCount > 1 && (
        <div className={styles.pages}>
          <Pagination aria-label="Pages" count={pageCount} page={query.page} onChange={openPage} />
        </div>
      )}
    </div>
  );
}) as <Row>(props: DataTableProps<Row>) => ReactNode;

function sortSign(direction: ReturnType<typeof sortOf>): ReactNode {
  if (direction === "ascending") return <Up size={16} />;
  return direction ? <DownArrow size={16} /> : <Sortable size={16} className={styles.sortable} />;
}

function sortOf({ sortField }: Column<never>, query: PagedTable<never>["query"]) {
  if (!sortField || sortField !== query.sortField) return undefined;
  return query.sortDirection === "asc" ? "ascending" : "descending";
}
