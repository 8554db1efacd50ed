/*
 * Draws a submit button that is disabled while busy and shows a spinner and a loading text.
 */
import { Button, type ButtonProps } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { useText } from "../../strings";

interface SubmitButtonProps extends ButtonProps {
  /** Says so in place of its words. */
  isBusy?: boolean;
}

/** Sends the form around it. */
export function SubmitButton({ isBusy = false, disabled, children, ...props }: SubmitButtonProps) {
  const t = useText();
  // Whatever stands before the spread is a default that callers may replace. `disabled` comes
  // after it, so a busy button can't be pressed again whatever they pass.
  return (
    <Button
      type="submit"
      variant="contained"
      color="primary"
      size="large"
      fullWidth
      {...props}
      disabled={disabled || isBusy}
      startIcon={isBusy && <CircularProgress size={18} color="inherit" aria-hidden />}
    >
      {isBusy ? t("common:loadingEllipses") : children}
    </Button>
  );
}
