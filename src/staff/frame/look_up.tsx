import { useState } from "react";
import { navService } from "../../console/navigation/nav_service";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import styles from "./staff_page.module.css";

interface LookUpProps {
  placeholder: string;
  button?: string;
  /** What is looked up now: with it the box may be emptied. */
  applied?: string;
  /** Stands in the box at first. */
  initial?: string;
  type?: "search";
  onLookUp: (typed: string) => void;
}

/** A box for whatever somebody has at hand. Only its button and the Enter key read it. */
export function LookUp({
  placeholder,
  button = "Lookup",
  applied = "",
  initial = applied,
  type,
  onLookUp,
}: LookUpProps) {
  const [typed, setTyped] = useState(initial);
  const isIdle = !typed.trim() && !applied;
  return (
    <Form
      className={styles.lookUp}
      onSubmit={() => {
        if (!isIdle) onLookUp(typed.trim());
      }}
    >
      <TextField
        fullWidth
        type={type}
        aria-label={placeholder}
        placeholder={placeholder}
        autoComplete="off"
        spellCheck={false}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <Button type="submit" variant="outlined" disabled={isIdle}>
        {button}
      </Button>
    </Form>
  );
}

/** To the page whose address ends in what was typed, which may hold slashes and percent signs. */
export function openLookUp(page: "user" | "user_name" | "variation_id" | "domain", typed: string) {
  return navService.goToPath(`/admin/${page}/lookup/${encodeURIComponent(typed)}`, true);
}
