import { useContext } from "react";
import { Button, type ButtonProps } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { useText } from "../../strings";
import { IsSending } from "./checked_form";

interface SubmitButtonProps extends ButtonProps {
  /** Says so in place of its words. A `CheckedForm` around it knows by itself. */
  isBusy?: boolean;
  /** These words, where "Loading..." says too little. */
  busyWords?: string;
}

/** Sends the form around it. */
export function SubmitButton({
  isBusy: isWaiting = false,
  busyWords,
  disabled,
  children,
  ...props
}: SubmitButtonProps) {
  const t = useText();
  const isBusy = useContext(IsSending) || isWaiting;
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
      {isBusy ? (busyWords ?? t("common:loadingEllipses")) : children}
    </Button>
  );
}
