/*
 * Draws a CSV as an SVG line chart. The text is parsed on each render into days and then turned
 * into one series per column after the date, and the largest value sets the scale. `x` and `y` map
 * a day's place and a value to drawing units, which follow the measured width. A description
 * inside the drawing gives the sum of each series.
 */
import { observer } from "mobx-react-lite";
import { useId, useRef, useState } from "react";
import { useMeasure } from "../../design/layout/use_measure";
import { dayjs, formatAmount } from "../../strings";
import styles from "./line_chart.module.css";

interface LineChartProps {
  title: string;
  /** A heading, then for each day its date and whole numbers. */
  csv: string;
}

const MOST_HEIGHT = 500;
const EDGE = { left: 56, right: 48, top: 16, bottom: 52 };
const MOST_DATES = 6;
/** A date with some air around it. */
const DATE_WIDTH = 110;

/** The first one is for most charts the only one. */
const COLORS = ["var(--primary)", "var(--success)", "var(--alert)", "var(--textPrimary)"];

/** A line for each column of numbers. */
export const LineChart = observer(function LineChart({ title, csv }: LineChartProps) {
  const id = useId();
  const figure = useRef<HTMLElement>(null);
  // Drawn as wide as it stands, so that its words are as large on a phone.
  const [width, setWidth] = useState(1000);
  // The floor keeps the plot's width above zero, as the left and right edges alone take 104.
  useMeasure(figure, (box) => setWidth(Math.max(box.width, 240)));
  const height = Math.min(MOST_HEIGHT, width * 0.7);
  const [heading = "", ...lines] = csv.trim().split(/\r?\n/);
  const days = lines.map((line) => {
    const [date = "", ...values] = line.split(",");
    // Blank or unreadable cells count as 0, and fractions are cut off.
    return { date: dayjs(date).format("L"), values: values.map((value) => parseInt(value, 10) || 0) };
  });
  // The date's heading is sliced off just as the date is taken off each row, so column 0 is the
  // first number in both.
  const series = heading
    .split(",")
    .slice(1)
    .map((name, column) => ({
      name,
      color: COLORS[column % COLORS.length],
      values: days.map(({ values }) => values[column] ?? 0),
    }));
  // The 1 covers a chart with no values or only zeros.
  const top = niceTop(Math.max(...series.flatMap(({ values }) => values), 1));
  // A single day would divide 0 by 0; with the 1 it lands on the left edge, where a circle is
  // drawn because a line needs two points.
  const x = (place: number) =>
    EDGE.left + (place / Math.max(1, days.length - 1)) * (width - EDGE.left - EDGE.right);
  // SVG counts downwards. At width 1000 the height is 500, so 0 lies at 448 and `top` at 16.
  const y = (value: number) => height - EDGE.bottom - (value / top) * (height - EDGE.top - EDGE.bottom);
  const dateCount = Math.min(MOST_DATES, Math.floor((width - EDGE.left) / DATE_WIDTH));
  // For 31 days at width 1000, six dates are allowed: 32 / 6 rounds up to 6, which labels places
  // 0, 6, 12, 18, 24 and 30.
  const step = Math.ceil((days.length + 1) / dateCount);
  return (
    <figure ref={figure} className={styles.chart}>
      <figcaption id={id}>{title}</figcaption>
      <svg viewBox={`0 0 ${width} ${height}`} role="img" aria-labelledby={id}>
        <desc>
          {series
            .map(({ name, values }) => `${name}: ${values.reduce((sum, value) => sum + value, 0)}`)
            .join(", ")}{" "}
          from {days[0]?.date} to {days.at(-1)?.date}
        </desc>
        {[0, top / 4, top / 2, (top * 3) / 4, top].map((value) => (
          <g key={value} className={styles.line}>
            <path d={`M${EDGE.left} ${y(value)}H${width - EDGE.right}`} />
            <text x={EDGE.left - 8} y={y(value) + 5} textAnchor="end">
              {Number.isInteger(value) ? formatAmount(value) : ""}
            </text>
          </g>
        ))}
        {days.map(({ date }, place) =>
          place % step === 0 ? (
            <text key={date} x={x(place)} y={height - EDGE.bottom + 22} textAnchor="middle">
              {date}
            </text>
          ) : null,
        )}
        <text x={width / 2} y={height - 6} textAnchor="middle">
          Date
        </text>
        {series.map(({ name, color, values }) => (
          <g key={name} className={styles.values} stroke={color}>
            <polyline points={values.map((value, place) => `${x(place)},${y(value)}`).join(" ")} />
            {values.length === 1 && <circle cx={x(0)} cy={y(values[0]!)} r={4} />}
          </g>
        ))}
      </svg>
      {series.length > 1 && (
        <ul className={styles.names}>
          {series.map(({ name, color }) => (
            <li key={name} style={{ borderColor: color }}>
              {name}
            </li>
          ))}
        </ul>
      )}
    </figure>
  );
});

/** 4, 8, 20, 40, 80 …: so that quarters are whole. */
function niceTop(most: number): number {
  // The power of ten at or below `most`. For 30 it is 10, and the first candidate to reach 30 is
  // 40, with quarters of 10; 9 gives 20.
  const size = 10 ** Math.floor(Math.log10(most));
  return [0.4, 0.8, 2, 4, 8, 20].map((part) => part * size).find((value) => value >= most && value >= 4) ?? 4;
}
