/*
 * Lays out small cards that each show one figure under a title, optionally with its weekly change
 * and a breakdown of activity.
 */
import type { ReactNode } from "react";
import type { Growth } from "../../core/records/staff";
import { amount, percentage } from "../frame/texts";
import styles from "./tiles.module.css";

export function Tiles({ children }: { children: ReactNode }) {
  return <div className={styles.tiles}>{children}</div>;
}

interface TileProps {
  title: string;
  /**
   * Already formatted by the caller, unlike `wow` and the growth numbers.
   */
  value: string;
  /** Against the week before. */
  wow?: number;
  growth?: Omit<Growth, "num_total">;
}

/**
 * A `wow` of 0 still shows, as "0% w/w"; only undefined hides it. 0.05 reads "5% w/w".
 */
export function Tile({ title, value, wow, growth }: TileProps) {
  return (
    <article className={styles.tile}>
      <h2>{title}</h2>
      <strong>{value}</strong>
      {wow !== undefined && <span>{percentage(wow)} w/w</span>}
      {growth && (
        <>
          <span>Became active: {amount(growth.num_became_active)}</span>
          <span>Remained active: {amount(growth.num_remained_active)}</span>
          <span>(Churned: {amount(growth.num_churned)})</span>
        </>
      )}
    </article>
  );
}
