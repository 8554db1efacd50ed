/*
 * Draws a button for each option and marks the one whose value equals `current`. It keeps no
 * choice of its own: a press calls `onChoose`, also for the marked option, and the mark moves when
 * the parent passes another `current`.
 */
import { useEffect, useRef } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Check } from "../../design/icons/check";
import styles from "./settings.module.css";

export interface Option {
  value: string;
  text: string;
  description?: string;
}

interface ChoicesProps {
  options: readonly Option[];
  current: string | undefined;
  onChoose: (value: string) => void;
}

/** One of a few ways, with words that explain each. */
export function Choices({ options, current, onChoose }: ChoicesProps) {
  const chosen = useRef<HTMLButtonElement>(null);
  // Focus goes to the current choice once, after the first render; with dependencies here, later
  // choices could move it. If no option matches, the ref stays null and nothing is focused.
  useEffect(() => chosen.current?.focus(), []);
  return (
    <ul className={styles.choices}>
      {options.map(({ value, text, description }) => {
        const isCurrent = value === current;
        return (
          <li key={value}>
            <ButtonBase
              ref={isCurrent ? chosen : undefined}
              aria-pressed={isCurrent}
              className={joinClasses(styles.choice, isCurrent && styles.current)}
              onClick={() => onChoose(value)}
            >
              <strong>{text}</strong>
              {isCurrent && <Check size={20} />}
              {description && <span className={styles.description}>{description}</span>}
            </ButtonBase>
          </li>
        );
      })}
    </ul>
  );
}
