/*
 * Draws a generic table from column descriptions and rows. The columns give the headings and also
 * the functions that draw the cells, so headings and cells keep the same order. The table and its
 * rows are separate observers, so what a cell's draw reads from MobX while rendering is tracked by
 * its own row.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Table, TableCell, type TableCellProps } from "../../design/core/table";
import styles from "./roster_sync.module.css";

export interface SyncColumn<Row> {
  /**
   * Serves as the React key among the headings and within a row, so it must be unique among the
   * columns.
   */
  id: string;
  /**
   * An empty name gives a plain td instead of a th, so that no blank heading is announced.
   */
  name: ReactNode;
  align?: TableCellProps["align"];
  /**
   * Goes on the body cells, not on the heading, and so repeats in each row.
   */
  testId?: string;
  minWidth: number;
  draw: (row: Row) => ReactNode;
}

interface RosterSyncTableProps<Row> {
  columns: readonly SyncColumn<Row>[];
  rows: readonly Row[];
  /**
   * Must give a row the same unique id on each drawing, or React would mix up or rebuild rows.
   */
  idOf: (row: Row) => string;
}

/** The white table of the dashboard and of the errors. */
export const RosterSyncTable = observer(function RosterSyncTable<Row>({
  columns,
  rows,
  idOf,
}: RosterSyncTableProps<Row>) {
  // The cast after the component keeps it generic for callers, so columns and rows must agree on
  // Row.
  return (
    <div className={styles.paper}>
      <Table keepsHeadings className={styles.table}>
        <thead>
          <tr>
            {columns.map(({ id, name, align, minWidth }) => (
              <TableCell key={id} component={name ? "th" : "td"} align={align} style={{ minWidth }}>
                {name}
              </TableCell>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <SyncRow key={idOf(row)} row={row} columns={columns} />
          ))}
        </tbody>
      </Table>
    </div>
  );
}) as <Row>(props: RosterSyncTableProps<Row>) => ReactNode;

/** Only a row that changes is drawn again. */
const SyncRow = observer(function SyncRow<Row>({
  row,
  columns,
}: Pick<RosterSyncTableProps<Row>, "columns"> & { row: Row }) {
  return (
    <tr>
      {columns.map(({ id, align, testId, draw }) => (
        <TableCell key={id} align={align} data-testid={testId}>
          {draw(row)}
        </TableCell>
      ))}
    </tr>
  );
}) as <Row>(props: Pick<RosterSyncTableProps<Row>, "columns"> & { row: Row }) => ReactNode;
