import { useRef, type ReactNode } from "react";
import type { StudentRecord } from "../../core/records/school";
import { joinClasses } from "../../design/core/palette";
import { Skeleton } from "../../design/core/skeleton";
import styles from "./progress_grid.module.css";
import { useColumnWindow } from "./use_column_window";

/** Up to here all cells are drawn, from here on those of the columns on screen. */
const MANY_CELLS = 1000;
const PLACEHOLDERS = Array.from({ length: 40 }, (_, index) => index);

interface ProgressGridProps<Column> {
  students: readonly StudentRecord[];
  /** Its place is one cell of the first column, which stays in sight. */
  renderStudent: (student: StudentRecord) => ReactNode;
  columns: readonly Column[];
  idOf: (column: Column) => string;
  /** A `GridColumn`. */
  renderColumn: (column: Column) => ReactNode;
  isLoading: boolean;
  /** Stands beside the students when there are no columns. */
  emptyText: ReactNode;
}

/** Students from top to bottom, and what they work at from side to side. */
export function ProgressGrid<Column>(props: ProgressGridProps<Column>) {
  const { students, renderStudent, columns, idOf, renderColumn, isLoading, emptyText } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const hasPlaceholders = isLoading && !columns.length;
  const count = hasPlaceholders ? PLACEHOLDERS.length : columns.length;
  const [start, end] = useColumnWindow(scroller, count);
  const [first, last] = count * students.length < MANY_CELLS ? [0, count] : [start, end];
  return (
    <div ref={scroller} className={joinClasses(styles.grid, hasPlaceholders && styles.waiting)}>
      <div className={styles.students}>
        <div className={styles.corner} />
        {students.map((student) => (
          <div key={student.person_id} className={styles.student}>
            {renderStudent(student)}
          </div>
        ))}
      </div>
      <Space columns={first} />
      {hasPlaceholders
        ? PLACEHOLDERS.slice(first, last).map((index) => <PlaceholderColumn key={index} />)
        : columns.slice(first, last).map((column) => (
            <div key={idOf(column)} className={styles.column}>
              {renderColumn(column)}
            </div>
          ))}
      <Space columns={count - last} />
      {isLoading && !hasPlaceholders && <PlaceholderColumn />}
      {!isLoading && !columns.length && <div className={styles.empty}>{emptyText}</div>}
    </div>
  );
}

function Space({ columns }: { columns: number }) {
  return (
    columns > 0 && <div className={styles.space} style={{ width: `calc(${columns} * var(--columnWidth))` }} />
  );
}

function PlaceholderColumn() {
  return (
    <div className={styles.column}>
      <div className={styles.head}>
        <Skeleton variant="rect" width={53} height={40} />
        <Skeleton variant="rect" width={14} height={120} />
        <Skeleton variant="text" width={30} />
      </div>
      <div className={styles.circles} />
    </div>
  );
}

interface GridColumnProps {
  /** Stays in sight on top. */
  head: ReactNode;
  students: readonly StudentRecord[];
  /** Nothing leaves the cell empty. */
  renderCell: (student: StudentRecord) => ReactNode;
}

export function GridColumn({ head, students, renderCell }: GridColumnProps) {
  return (
    <>
      <div className={styles.head}>{head}</div>
      {students.map((student) => (
        <div key={student.person_id} className={styles.cell}>
          {renderCell(student)}
        </div>
      ))}
    </>
  );
}
