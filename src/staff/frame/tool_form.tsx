import type { ReactNode } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { SubmitButton } from "../../console/elements/submit_button";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Button, type ButtonProps } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import styles from "./tool.module.css";

/** Resolves to the reply, or to nothing when the service has refused and that has been told. */
export type Wait = <Reply>(request: Promise<Reply>) => Promise<Reply | undefined>;

/** For tools where more waits than one button. All others leave it to their `ToolForm`. */
export function useWait(): { isBusy: boolean; wait: Wait } {
  const { isBusy, run } = useOneAtATime();
  return { isBusy, wait: (request) => run(() => orTell(request)) };
}

interface ToolFormProps {
  button: string;
  /** Checks what was typed, asks, and sends a request through `wait`. The button takes no clicks meanwhile. */
  run: (wait: Wait) => unknown;
  /** The button doesn't show that it waits. */
  isQuiet?: boolean;
  isReady?: boolean;
  /** Another form of the same tool waits. */
  isBusy?: boolean;
  color?: ButtonProps["color"];
  /** What the button says while it waits. */
  busyWords?: string;
  /** Boxes, with words around them. */
  children?: ReactNode;
}

/**
 * Boxes and the button that does something with them:
 *
 *     <ToolForm button="Remove Class" run={(wait) => wait(post("/api/admin/tool/…", { class_id: classId }))}>
 *       <TextBox label="Class Id" value={classId} onChange={setClassId} />
 *     </ToolForm>
 */
export function ToolForm({ button, run, color, isQuiet, isReady = true, children, ...props }: ToolFormProps) {
  const { isBusy: isWaiting, wait } = useWait();
  const isBusy = isWaiting || Boolean(props.isBusy);
  return (
    <Form
      className={styles.form}
      onSubmit={() => {
        if (isReady && !isBusy) void run(wait);
      }}
    >
      {children}
      {isQuiet ? (
        <Button type="submit" variant="contained" color={color} size="large" disabled={!isReady}>
          {button}
        </Button>
      ) : (
        <SubmitButton
          fullWidth={false}
          color={color}
          isBusy={isBusy}
          busyWords={props.busyWords}
          disabled={!isReady}
        >
          {button}
        </SubmitButton>
      )}
    </Form>
  );
}

interface TextBoxProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  autoFocus?: boolean;
  /** Takes a list, one entry on a line. */
  isList?: boolean;
  /** Of an empty list. */
  rows?: number;
}

/** For ids and addresses, which nobody wants corrected or completed. */
export function TextBox({ onChange, isList, rows = 4, ...props }: TextBoxProps) {
  const field = { ...props, fullWidth: true, autoComplete: "off", autoCapitalize: "none", spellCheck: false };
  return isList ? (
    <TextField
      {...field}
      multiline
      rows={rows}
      maxRows={Math.max(rows, 14)}
      onChange={({ target }) => onChange(target.value)}
    />
  ) : (
    <TextField {...field} onChange={({ target }) => onChange(target.value)} />
  );
}
