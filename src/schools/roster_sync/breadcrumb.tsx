import { observer } from "mobx-react-lite";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import type { RosterSync } from "./roster_sync";
import styles from "./roster_sync.module.css";

/** The way back to the district, and from a page of errors to all schools. */
export const Breadcrumb = observer(function Breadcrumb({ sync, page }: { sync: RosterSync; page?: string }) {
  const title = t("rosterSyncDashboard:manageRosterSync");
  return (
    <nav className={styles.breadcrumb} aria-label={title}>
      <Link href={`#/district/${encodeURIComponent(sync.districtId)}`}>{sync.info.name || "District"}</Link>
      {"  >  "}
      {page === undefined ? title : <Link onClick={sync.openDashboard}>{title}</Link>}
      {page !== undefined && `  >  ${page}`}
    </nav>
  );
});
