import type { ReactNode } from "react";
import { StringTrans, type LocalizationKey } from "../../strings";
import { Button, type ButtonProps } from "../core/button";
import { DialogActions, DialogContent, DialogTitle } from "../core/dialog";
import styles from "./alert_box.module.css";

/** Words, elements, or a text of the string tables by its key. */
export type Words = ReactNode | LocalizationKey;

/** Grey goes back, blue goes on, green makes and finishes, red deletes. */
export type Tone = "CANCEL" | "NEUTRAL" | "SUCCESS" | "DANGER";

const COLORS: Record<Tone, ButtonProps["color"]> = {
  CANCEL: "default",
  NEUTRAL: "primary",
  SUCCESS: "secondary",
  DANGER: "error",
};

export interface AlertButton extends Omit<ButtonProps, "variant" | "color" | "children"> {
  text: Words;
  tone: Tone;
}

interface AlertBoxProps {
  title?: Words;
  children?: ReactNode;
  /** Gives the words an id, for screen readers. */
  wordsId?: string;
  buttons: AlertButton[];
  /** The buttons stand one below the other. */
  isStacked?: boolean;
}

/** The words of an alert, and below them its buttons in their order. */
export function AlertBox({ title, children, wordsId, buttons, isStacked }: AlertBoxProps) {
  const arrangement = isStacked ? styles.stack : buttons.length > 1 ? styles.sides : styles.one;
  return (
    <>
      {title && (
        <DialogTitle dir="auto" className={styles.title}>
          <StringTrans localizationKey={title} />
        </DialogTitle>
      )}
      <DialogContent id={wordsId} dir="auto" className={styles.words}>
        {children}
      </DialogContent>
      <DialogActions className={arrangement}>
        {buttons.map((button, place) => (
          // eslint-disable-next-line react/no-array-index-key -- they stay where they are
          <ToneButton key={place} {...button} />
        ))}
      </DialogActions>
    </>
  );
}

export function ToneButton({ text, tone, ...button }: AlertButton) {
  return (
    <Button {...button} variant={tone === "CANCEL" ? "outlined" : "contained"} color={COLORS[tone]}>
      <StringTrans localizationKey={text} />
    </Button>
  );
}

/** Above a choice or a field the title leads on to the message, unless it ends with a mark of its own. */
export function leadingOn(title: Words, message: Words): Words {
  if (!title || !message || (typeof title === "string" && /[.:?!]\s*$/.test(title))) return title;
  return (
    <>
      <StringTrans localizationKey={title} />:
    </>
  );
}
