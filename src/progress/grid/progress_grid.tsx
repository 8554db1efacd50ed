import { observer } from "mobx-react-lite";
import { useRef, type CSSProperties, type ReactNode } from "react";
import type { StudentRecord } from "../../core/records/class_info";
import { joinClasses } from "../../design/core/join_classes";
import { Skeleton } from "../../design/core/skeleton";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { HoverCardLayer } from "./hover_card";
import styles from "./progress_grid.module.css";
import { ScrollbarInSight } from "./scrollbar_in_sight";
import { COLUMN_WIDTH, ROW_HEIGHT, useGridWindow, within, type Span } from "./use_grid_window";

/** Below that all cells are drawn, from here on those on screen. */
const MANY_CELLS = 1000;
/** Upright or lying on its side. It draws its few columns from top to bottom: a thumb moves rows faster than they could follow. */
const PHONE = "(width < 600px) or (height < 30em)";
const ALL: Span = [0, Infinity];
const PLACEHOLDERS = Array.from({ length: 40 }, (_, index) => index);

interface ProgressGridProps<Column> {
  students: readonly StudentRecord[];
  /** Stands in the first column, which stays in sight. */
  renderStudent: (student: StudentRecord) => ReactNode;
  columns: readonly Column[];
  idOf: (column: Column) => string;
  /** Stays in sight on top. */
  renderHead: (column: Column) => ReactNode;
  /** Nothing leaves the cell empty. Pass the same function each time, or all cells are drawn again. */
  renderCell: (column: Column, student: StudentRecord) => ReactNode;
  isLoading: boolean;
  /** Stands beside the students when there are no columns. */
  emptyText: ReactNode;
}

/** Students from top to bottom, and what they work at from side to side. */
export function ProgressGrid<Column>(props: ProgressGridProps<Column>) {
  const { students, renderStudent, columns, idOf, renderHead, renderCell, isLoading, emptyText } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const corner = useRef<HTMLDivElement>(null);
  const onScreen = useGridWindow(scroller, corner);
  const isPhone = useMediaQuery(PHONE);
  const isSmall = columns.length * students.length < MANY_CELLS;
  const [first, last] = isSmall ? ALL : within(onScreen.columns, columns.length);
  const [top, bottom] = isSmall || isPhone ? ALL : within(onScreen.rows, students.length);
  const shown = columns.slice(first, last);
  const hasPlaceholders = isLoading && !columns.length;
  const placeholders = isLoading ? PLACEHOLDERS.slice(0, hasPlaceholders ? undefined : 1) : [];
  const size = { "--columns": columns.length, "--rows": students.length };
  // Not for the whole grid to inherit: that would style all cells again at each step.
  const hidden = { paddingInlineStart: first * COLUMN_WIDTH };
  return (
    <>
      <div
        ref={scroller}
        className={joinClasses(styles.grid, hasPlaceholders && styles.waiting)}
        style={size as CSSProperties}
      >
        <div className={styles.heads}>
          <div ref={corner} className={styles.corner} />
          <div className={styles.columns} style={hidden}>
            {shown.map((column) => (
              <div key={idOf(column)} className={styles.head}>
                {renderHead(column)}
              </div>
            ))}
          </div>
          {placeholders.map((index) => (
            <div key={index} className={joinClasses(styles.head, styles.placeholder)}>
              <Skeleton variant="rect" width={53} height={40} />
              <Skeleton variant="rect" width={14} height={120} />
              <Skeleton variant="text" width={30} />
            </div>
          ))}
        </div>
        <div className={styles.body}>
          <div className={styles.students}>
            {students.map((student) => (
              <div key={student.person_id} className={styles.student}>
                {renderStudent(student)}
              </div>
            ))}
          </div>
          <div className={styles.columns} style={hidden}>
            {shown.map((column) => (
              <Cells
                key={idOf(column)}
                column={column}
                students={students}
                top={top}
                bottom={bottom}
                renderCell={renderCell}
              />
            ))}
          </div>
          {placeholders.map((index) => (
            <div key={index} className={joinClasses(styles.cells, styles.circles)} />
          ))}
          {!isLoading && !columns.length && <div className={styles.empty}>{emptyText}</div>}
        </div>
        <HoverCardLayer />
      </div>
      <ScrollbarInSight of={scroller} size={size as CSSProperties} />
    </>
  );
}

interface CellsProps<Column> extends Pick<ProgressGridProps<Column>, "students" | "renderCell"> {
  column: Column;
  /** The rows on screen. */
  top: number;
  bottom: number;
}

/** Those of a column. They stay as they are when another one comes. */
const Cells = observer(function Cells<Column>(props: CellsProps<Column>) {
  const { column, students, top, bottom, renderCell } = props;
  return (
    <div className={styles.cells} style={{ paddingTop: top * ROW_HEIGHT }}>
      {students.slice(top, bottom).map((student) => (
        <div key={student.person_id} className={styles.cell}>
          {renderCell(column, student)}
        </div>
      ))}
    </div>
  );
});
