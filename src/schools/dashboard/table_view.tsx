/*
 * Draws the table of whichever view the dashboard is on: a row of tools with the search, an
 * optional archive switch and buttons, and the rows below. What differs between tables comes from
 * the view's entry in tableTabs, while the rows and the applied search come from dashboard.table.
 * The search box holds a draft; submitting or clearing it goes through the table, whose query then
 * gives the applied words back to the box.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { DataTable } from "../../console/elements/data_table";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { Close } from "../../design/icons/close";
import { Search } from "../../design/icons/search";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { ArchiveSwitch } from "./archive_switch";
import { BulkUpdateTools } from "../bulk_update/bulk_update_tools";
import type { SchoolDashboard } from "./school_dashboard";
import styles from "./table_view.module.css";
import type { TableTab } from "./table_tab";
import { tableTabs } from "./table_tabs";
import { VIEWS, type TableView as TableViewName } from "./views";

/** One of the school's tables, with what finds and adds rows above it. */
export const TableView = observer(function TableView({ dashboard }: { dashboard: SchoolDashboard }) {
  const { table } = dashboard;
  const view = dashboard.view as TableViewName;
  const tab = tableTabs[view];
  // VIEWS also has overview and analytics, for which tableTabs holds no entry, so the lookup can
  // give undefined. Nothing is drawn then, nor while the dashboard has no table.
  if (!tab || !table) return null;
  const { searchTerm = "" } = table.query;
  return (
    <section className={styles.view}>
      <div className={styles.tools}>
        {/* Another search in the address begins with its own words. */}
        <SearchBox key={searchTerm} dashboard={dashboard} finds={tab.searches} applied={searchTerm} />
        {tab.archived && <ArchiveSwitch key={tab.archived} dashboard={dashboard} model={tab.archived} />}
        <div className={styles.buttons}>
          {tab.buttons?.(dashboard)}
          <BulkUpdateTools dashboard={dashboard} view={view} canArchive={Boolean(tab.archived)} />
        </div>
      </div>
      <DataTable
        table={table}
        columns={tab.columns(dashboard)}
        idOf={tab.idOf}
        noun={tab.noun}
        waiting={`Loading ${VIEWS[view].title}...`}
        menuOf={(row) => (
          <MoreOptionsMenu
            ariaLabel={`More Options: ${tab.nameOf(row)}`}
            actions={tab.menuOf(row, dashboard)}
          />
        )}
        empty={
          <div className={styles.empty}>
            {searchTerm ? (
              <>
                <strong>{tab.notFound[0]}</strong>
                <p>{tab.notFound[1]}</p>
                <Link onClick={table.clear}>Clear Search</Link>
              </>
            ) : (
              <>
                <img src={IMAGE_PATHS.EMPTY_STATES[tab.emptyPicture]} alt="" />
                {tab.empty(dashboard)}
              </>
            )}
          </div>
        }
      />
    </section>
  );
});

/**
 * Keyed by the org's integration_type. A type that isn't here adds no words to the search label.
 */
const ROSTER_IDS: Partial<Record<string, string>> = {
  clever: "or Clever ID",
  classlink: "or ClassLink ID",
};

interface SearchBoxProps {
  dashboard: SchoolDashboard;
  /**
   * Either the whole label, or two parts between which the roster's words go.
   */
  finds: TableTab<unknown>["searches"];
  /** The search on show. */
  applied: string;
}

const SearchBox = observer(function SearchBox({ dashboard, finds, applied }: SearchBoxProps) {
  const { table, org } = dashboard;
  // The applied search is read at mount alone. The key set by the parent remounts the box when
  // that search changes, which is what brings the draft in line with it.
  const [typed, setTyped] = useState(applied);
  // Where people use fingers, a keyboard would come up with the table and cover it. Laptops with a touch screen have their own.
  const isForFingers = useMediaQuery("(pointer: coarse)");
  const rosterId = ROSTER_IDS[org.integration_type ?? ""];
  // With ["Name or Email", ""] and a clever org the label becomes "Name or Email or Clever ID".
  // Without a roster the undefined and empty parts are filtered out, leaving "Name or Email" with
  // no stray spaces.
  const parts = typeof finds === "string" ? [finds] : [finds[0], rosterId, finds[1]];
  const label = parts.filter(Boolean).join(" ");
  // Both must be blank: while a search is applied, an emptied field can still be submitted.
  const isIdle = !typed.trim() && !applied;
  return (
    <Form
      className={styles.search}
      onSubmit={() => {
        if (isIdle) return;
        dashboard.track("clicked_search");
        // The table is there, since TableView returns before it draws this box when there is none.
        table!.search(typed);
      }}
    >
      <TextField
        fullWidth
        autoFocus={!isForFingers}
        aria-label={label}
        placeholder={label}
        startAdornment={<Search size={20} />}
        endAdornment={
          !isIdle && (
            <IconButton
              size="small"
              aria-label="Clear Search"
              onClick={() => {
                // Reset by hand, because with nothing applied the key stays the same and no
                // remount would empty the field.
                setTyped("");
                // Dropping a mere draft leaves the rows alone.
                if (applied) table!.clear();
              }}
            >
              <Close size={16} />
            </IconButton>
          )
        }
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <Button type="submit" variant="outlined" disabled={isIdle}>
        Search
      </Button>
    </Form>
  );
});
