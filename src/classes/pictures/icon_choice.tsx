import { useId } from "react";
import styles from "./pictures.module.css";

export interface IconOption {
  id: string;
  name: string;
  url: string;
}

interface IconChoiceProps {
  /** Asks what one chooses, for screen readers. */
  label: string;
  icons: readonly IconOption[];
  /** The address or the id of the current one. */
  current?: string | null;
  /** Behind the pictures. */
  color?: string;
  onChoose: (icon: IconOption) => void;
}

/** Small pictures, one of which stands for a student, a group or a class. */
export function IconChoice({ label, icons, current, color, onChoose }: IconChoiceProps) {
  const name = useId();
  return (
    <fieldset aria-label={label} className={styles.icons}>
      {icons.map((icon) => (
        <label key={icon.id} className={styles.icon}>
          <input
            type="radio"
            name={name}
            aria-label={icon.name}
            checked={icon.url === current || icon.id === current}
            onChange={() => onChoose(icon)}
          />
          <img src={icon.url} alt="" title={icon.name} loading="lazy" style={{ background: color }} />
        </label>
      ))}
    </fieldset>
  );
}
