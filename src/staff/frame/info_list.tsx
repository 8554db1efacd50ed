import type { ReactNode } from "react";
import styles from "./info_list.module.css";

/** All about one thing, in a dialog: `Info`s below each other. */
export function InfoList({ children }: { children: ReactNode }) {
  return <dl className={styles.list}>{children}</dl>;
}

export function Info({ title, children }: { title: string; children: ReactNode }) {
  return (
    <>
      <dt>{title}</dt>
      <dd dir="auto">{children}</dd>
    </>
  );
}
