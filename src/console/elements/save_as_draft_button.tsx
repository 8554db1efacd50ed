/*
 * Draws an outlined button that reports a press and saves nothing itself. Its label for screen
 * readers is the same at both sizes, since the small one has no text. The caller's props are
 * spread first, so the fixed ones win.
 */
import { Button } from "../../design/core/button";
import { Draft } from "../../design/icons/draft";
import styles from "./save_as_draft_button.module.css";

interface SaveAsDraftButtonProps {
  /** "small" shows the icon alone. */
  size?: "small" | "medium";
  disabled?: boolean;
  onClick: () => void;
}

export function SaveAsDraftButton({ size = "medium", ...props }: SaveAsDraftButtonProps) {
  return (
    <Button
      {...props}
      variant="outlined"
      aria-label="Save Draft"
      data-qa="kv-save-as-draft-button"
      startIcon={<Draft size={20} />}
      className={size === "small" ? styles.simple : styles.draft}
    >
      {size !== "small" && "Draft"}
    </Button>
  );
}
