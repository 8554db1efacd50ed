import type { ReactNode } from "react";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { useText } from "../../strings";
import styles from "./form_page.module.css";

export const formPageStyles = styles;

/** A page that people reach by a link, and that asks them for little. */
export function FormPage({ title, children }: { title?: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.page}>
      {title && <h1>{title}</h1>}
      {children}
    </div>
  );
}

export function FormPageWaiting() {
  return <CircularProgress className={styles.waiting} aria-label={useText()("common:loadingEllipses")} />;
}

interface EndedLinkProps {
  title?: ReactNode;
  /** What to do instead. */
  children?: ReactNode;
  button?: string;
  href?: string;
}

/** Within such a page: the link leads nowhere any more. */
export function EndedLink({
  title = "This link has ended",
  children,
  button = "Go to Kivora",
  href = "#/login",
}: EndedLinkProps) {
  return (
    <>
      <h1>{title}</h1>
      {children && <p>{children}</p>}
      <Button variant="contained" size="large" href={href}>
        {button}
      </Button>
    </>
  );
}
