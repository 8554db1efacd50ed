/*
 * Links to help pages whose addresses come from a flag rather than from the code. A lookup by name
 * either finds a usable address or makes the link fall back to bold text.
 */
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

/** The service tells where schools find help. */
export function findHelpAddress(name: string): string | undefined {
  const links = flagStore.value("org-dashboard-links");
  // The type of null is also "object", hence the optional access after the check.
  const address = typeof links === "object" ? (links as Record<string, unknown> | null)?.[name] : undefined;
  return typeof address === "string" && address ? address : undefined;
}

/** Where no address is known, the words stand alone. */
export const HelpLink = observer(function HelpLink({ to, children, ...props }: HelpLinkProps) {
  const href = findHelpAddress(to);
  if (!href) return <strong data-testid={props.testId}>{children}</strong>;
  return (
    <Link {...props} href={href} target="_blank">
      {children}
    </Link>
  );
});
