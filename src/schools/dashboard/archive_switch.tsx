import { observer } from "mobx-react-lite";
import { useId } from "react";
import { get } from "../../core/api/request";
import type { ArchivedModel } from "../../core/records/school_tables";
import { Switch } from "../../design/core/switch";
import type { SchoolDashboard } from "./school_dashboard";
import styles from "./table_view.module.css";
import { useFollowing } from "./use_following";

/** Shows archived rows, too, and tells how many there are. */
export const ArchiveSwitch = observer(function ArchiveSwitch({
  dashboard,
  model,
}: {
  dashboard: SchoolDashboard;
  model: ArchivedModel;
}) {
  const id = useId();
  const { orgId, table, showArchived } = dashboard;
  const archived = useFollowing(dashboard, () =>
    get<{ archived_count: number }>("/api/org/get_archived_count", { org_id: orgId, model_name: model }),
  );
  const isOn = table?.query.showArchived ?? false;
  const count = archived.value?.archived_count ?? 0;
  const isEmpty = !count && !archived.error;
  const name = `Archived ${model[0]!.toUpperCase()}${model.slice(1)}`;
  return (
    <span className={styles.archived}>
      <label htmlFor={id} className={isEmpty ? styles.none : undefined}>
        {archived.error ? `Show ${name}` : `Show ${count} ${name}`}
      </label>
      <Switch
        id={id}
        name="school-archive-switch"
        testId=":school-archive-switch"
        checked={isOn}
        // Whoever has just restored the last one can still switch back.
        disabled={isEmpty && !isOn}
        onChange={() => showArchived(!isOn)}
      />
    </span>
  );
});
