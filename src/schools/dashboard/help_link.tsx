import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { Link } from "../../design/core/link";

/** Leads to an article whose address the service tells. Where it tells none, the words stand alone. */
export const HelpLink = observer(function HelpLink({ to, children }: { to: string; children: ReactNode }) {
  const links = featureFlagsService.variation(FEATURE_FLAGS.ORG_DASHBOARD_LINKS);
  const href = typeof links === "object" ? (links as Record<string, unknown> | null)?.[to] : undefined;
  if (typeof href !== "string" || !href) return <strong>{children}</strong>;
  return (
    <Link href={href} target="_blank">
      {children}
    </Link>
  );
});
