import type { ReactNode } from "react";
import { Check } from "../icons/check";
import { joinClasses } from "./join_classes";
import styles from "./stepper.module.css";

interface StepperProps {
  /** The names of the steps, in their order. */
  steps: readonly ReactNode[];
  /** The current one, from 0. */
  activeStep: number;
  className?: string;
}

/** Shows how far one has come on a way of several steps. */
export function Stepper({ steps, activeStep, className }: StepperProps) {
  return (
    <ol className={joinClasses(styles.stepper, className)}>
      {steps.map((step, index) => (
        <li
          // eslint-disable-next-line react/no-array-index-key -- a step is its place
          key={index}
          aria-current={index === activeStep ? "step" : undefined}
          className={joinClasses(styles.step, index <= activeStep && styles.reached)}
        >
          <span className={styles.number}>{index < activeStep ? <Check size={16} /> : index + 1}</span>
          {step}
        </li>
      ))}
    </ol>
  );
}
