import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { Link } from "../../design/core/link";

interface HelpLinkProps {
  to: string;
  children: ReactNode;
  testId?: string;
  onClick?: () => void;
}

/** Leads to an article whose address the service tells. Where it tells none, the words stand alone. */
export const HelpLink = observer(function HelpLink({ to, children, ...props }: HelpLinkProps) {
  const links = flagStore.value("org-dashboard-links");
  const href = typeof links === "object" ? (links as Record<string, unknown> | null)?.[to] : undefined;
  if (typeof href !== "string" || !href) return <strong data-testid={props.testId}>{children}</strong>;
  return (
    <Link {...props} href={href} target="_blank">
      {children}
    </Link>
  );
});
