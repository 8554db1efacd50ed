/*
 * Lists the people whose display name matches the query in the route. `peopleTable` calls the
 * loader for each page or sorting it is asked for, then sorts and cuts the reply in the browser,
 * while `DataTable` draws the rows with the shared columns.
 */
import { DataTable } from "../../console/elements/data_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { FoundPerson } from "../../core/records/staff";
import { peopleColumns, peopleTable } from "./people_table";
import styles from "./user.module.css";
import { lookUpFrame } from "./user_lookup";

class NameLookup extends TableScreen {
  /**
   * The route is read inside the loader, so a request takes the query as it stands then.
   */
  readonly table = peopleTable(() =>
    get<RecordList<FoundPerson>>("/api/admin/util/lookup_persons_name", {
      display_name: this.route.params.userNameQuery,
    }),
  );
}

/**
 * Ids and email addresses open in a new tab, which leaves the found list where it is.
 */
const COLUMNS = peopleColumns({
  hrefOf: (key) => `#/admin/user/lookup/${encodeURIComponent(key)}`,
  target: "_blank",
});

function NameLookupScreen({ controller }: { controller: NameLookup }) {
  return (
    <section className={styles.people}>
      <DataTable
        table={controller.table}
        columns={COLUMNS}
        idOf={({ person_id }) => person_id}
        empty={<p>Nobody was found.</p>}
      />
    </section>
  );
}

export default defineScreen(NameLookup, NameLookupScreen, { frame: { ...lookUpFrame, isWhite: true } });
