import { useContext } from "react";
import { Button, type ButtonProps } from "../../design/core/button";
import { useText } from "../../strings";
import { IsSending } from "./checked_form";

/** While it is busy it says so in place of its words. A `CheckedForm` around it knows by itself. */
interface SubmitButtonProps extends ButtonProps {
  /** These words, where "Loading..." says too little. */
  busyWords?: string;
}

/** Sends the form around it. */
export function SubmitButton({
  isBusy: isWaiting = false,
  busyWords,
  children,
  ...props
}: SubmitButtonProps) {
  const t = useText();
  const isBusy = useContext(IsSending) || isWaiting;
  return (
    <Button type="submit" variant="contained" size="large" fullWidth {...props} isBusy={isBusy}>
      {isBusy ? (busyWords ?? t("common:loadingEllipses")) : children}
    </Button>
  );
}
