import type { CSSProperties } from "react";
import { amount, percentage } from "../frame/texts";
import styles from "./pie_chart.module.css";

interface PieChartProps {
  title: string;
  slices: readonly { name: string; count: number }[];
}

/** Each slice beside its name, so that nobody has to tell colours apart. */
export function PieChart({ title, slices }: PieChartProps) {
  const sum = (some: typeof slices) => some.reduce((total, { count }) => total + count, 0);
  const total = sum(slices) || 1;
  const colors = slices.map((_, place) => colorOf(place, slices.length));
  const ends = slices.map((_, place) => `${(sum(slices.slice(0, place + 1)) / total) * 100}%`);
  const pie = colors.map((color, place) => `${color} ${ends[place - 1] ?? "0%"} ${ends[place]}`);
  return (
    <figure className={styles.chart}>
      <figcaption>{title}</figcaption>
      <div className={styles.pie} style={{ backgroundImage: `conic-gradient(${pie.join(", ")})` }} />
      <ul>
        {slices.map(({ name, count }, place) => (
          <li key={name} style={{ "--color": colors[place] } as CSSProperties}>
            {name}: {amount(count)} ({percentage(count / total)})
          </li>
        ))}
      </ul>
    </figure>
  );
}

/** Neighbours differ most. */
const colorOf = (place: number, count: number) =>
  `hsl(${(214 + (360 / count) * place) % 360} ${place % 2 ? "70% 62%" : "54% 46%"})`;
