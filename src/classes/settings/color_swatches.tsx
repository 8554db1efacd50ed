import styles from "./settings.module.css";

/** One for each star; the first colour is for none. */
export function ColorSwatches({ colors }: { colors: readonly string[] }) {
  return (
    <span className={styles.colors}>
      {colors.slice(1).map((color, index) => (
        <span key={color} style={{ background: color }}>
          {index + 1}
        </span>
      ))}
    </span>
  );
}
