/*
 * Lists the people found for the name in the route. The table is given #load as its source, and
 * its rows link to the user page with the searched name in the address, which lets that page offer
 * the way back. A search that finds nobody or fails leaves through the trail helpers, yet still
 * gives the table a list.
 */
import { CONTRACTOR_ADMIN_PATHS } from "../../console/constants/routes";
import { DataTable } from "../../console/elements/data_table";
import { writeSearch } from "../../console/router/search";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { FoundPerson } from "../../core/records/staff";
import { Link } from "../../design/core/link";
import { peopleColumns, peopleTable } from "../users/people_table";
import styles from "../users/user.module.css";
import { leaveLookUp, leaveRefused, openSupportHome, supportFrame } from "./trail";

class NameSearch extends TableScreen {
  readonly name = this.route.params.userNameQuery!;
  /**
   * Wrapped in an arrow so that #load runs on this controller whenever the table asks for rows.
   */
  readonly table = peopleTable(() => this.#load());

  /** Whoever finds nobody looks for another name. */
  async #load(): Promise<RecordList<FoundPerson>> {
    try {
      const found = await get<RecordList<FoundPerson>>("/api/support/lookup_persons_name", {
        display_name: this.name,
      });
      // Leaving isn't awaited: the empty list is returned without delay, and the table has its own
      // line for that case.
      if (!found.objects.length) {
        void leaveLookUp(this.signal, "None Found", `No matching users found for [${this.name}]`);
      }
      return found;
    } catch (error) {
      leaveRefused(this.signal, `Unable to Load Search Results for [${this.name}]`, error);
      // The error ends here; the table gets an empty result rather than a rejected promise.
      return { objects: [] };
    }
  }

  /** The user's page leads back here. */
  readonly columns = peopleColumns({
    hrefOf: (key) =>
      `#${CONTRACTOR_ADMIN_PATHS.user}/${encodeURIComponent(key)}${writeSearch({ from: this.name })}`,
  });
}

function NameSearchScreen({ controller }: { controller: NameSearch }) {
  return (
    <section className={styles.people}>
      <DataTable
        table={controller.table}
        columns={controller.columns}
        idOf={({ person_id }) => person_id}
        empty={<Link onClick={openSupportHome}>No matching users found. Click here to go back.</Link>}
      />
    </section>
  );
}

export default defineScreen(NameSearch, NameSearchScreen, {
  frame: { ...supportFrame({ text: "User Name Search" }), isWhite: true },
});
