/*
 * Lets staff search school records, edit or create them, and merge two that describe the same
 * school. The search term lives in the address: searching and clearing navigate, and the table
 * reads the term back as its filter. The pair chosen for merging is shared by the checkboxes in
 * the rows and the two text fields above the table, so either way of choosing shows in the other.
 * After a deletion or merge the pair and the rows are dropped together and a current search is run
 * again.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { locationService } from "../../console/data/location_service";
import { DataTable, type Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import { MOST_RECORDS, type StaffSchoolRecord } from "../../core/records/school_records";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { objectAddress } from "../browsers/object_address";
import { LookUp } from "../frame/look_up";
import { StaffPage, staffFrame } from "../frame/staff_page";
import frameStyles from "../frame/staff_page.module.css";
import { openSchoolMerge, openSchoolRecord } from "./dialogs";
import styles from "./school_records.module.css";

const PATH = "/admin/school_records_dashboard";

type Pair = readonly [first: string, second: string];
/**
 * Also the value to which the pair returns, so changes build a new pair instead of writing into
 * this one.
 */
const NO_PAIR: Pair = ["", ""];

class SchoolRecords extends ScreenController {
  /**
   * The reply is taken as the whole result, so the page query is ignored and the total is simply
   * the number of rows received.
   */
  readonly table = new PagedTable<StaffSchoolRecord>(
    { page: 1, count: MOST_RECORDS, sortField: "", sortDirection: "asc" },
    async (_, { schoolRecordId }) => {
      const { schools } = await get<{ schools: StaffSchoolRecord[] }>("/api/admin/school_records_dashboard", {
        search_term: schoolRecordId,
        debug: true,
        normalize_term: true,
      });
      return { rows: schools, total: schools.length };
    },
    ["schoolRecordId"],
  );
  /** The ids of those that may be the same school. */
  @observable accessor doubles = NO_PAIR;
  /** How often the page was emptied: with it goes what was only typed. */
  @observable accessor clearings = 0;

  override start(): void {
    // The record dialog finds the code of a school's country in this same service, and its state
    // picker depends on that code.
    locationService.updateLocationData();
    // What starting the table returns is handed to onLeave, which ties it to this screen's life.
    this.onLeave(this.table.start());
  }

  /** An id or words: the last part of the address. */
  get term(): string {
    return this.table.filters.schoolRecordId ?? "";
  }

  /**
   * Going to the address that is already shown would change nothing, so a repeated term reloads
   * the table instead. Encoding keeps a term in one part of the path: "Oak/Elm" becomes
   * "Oak%2FElm".
   */
  search = (term: string): void => {
    if (term === this.term) void this.table.reload();
    else navService.goToPath(`${PATH}/${encodeURIComponent(term)}`, true);
  };

  clear = (): void => {
    this.#empty();
    // The count is part of the search field's key, so raising it mounts a fresh field. Without it,
    // text typed but never searched for would stay, as the term in the address doesn't change
    // then.
    this.clearings++;
    if (this.term) navService.goToPath(PATH, true);
  };

  #empty(): void {
    // One action for both, so no observer draws the old rows beside an emptied pair.
    runInAction(() => {
      this.doubles = NO_PAIR;
      this.table.shown = undefined;
    });
  }

  /** A record has gone. */
  #refresh(): void {
    // The pair is emptied as well because it may name the record that has gone. Without a term
    // there is no search to repeat, and the table stays empty.
    this.#empty();
    if (this.term) void this.table.reload();
  }

  /**
   * Replaces one place of the pair and keeps the other. An empty id frees the place.
   */
  typeDouble = (place: 0 | 1, id: string): void => {
    const [first, second] = this.doubles;
    this.doubles = place === 0 ? [id, second] : [first, id];
  };

  /**
   * A ticked id gives up its own place; a new one takes the first if that is free, otherwise the
   * second. From ["a", ""], ticking b gives ["a", "b"], unticking a gives ["", "b"], and ticking c
   * gives ["c", "b"]. With both places taken a new id would replace the second, which the disabled
   * checkboxes prevent.
   */
  toggleDouble = (id: string): void => {
    const { doubles } = this;
    const place = doubles.includes(id) ? doubles.indexOf(id) : doubles[0] ? 1 : 0;
    this.typeDouble(place as 0 | 1, doubles.includes(id) ? "" : id);
  };

  /**
   * Both ids must remain after trimming and must differ: "s1" and " s1 " are the same school and
   * can't be merged.
   */
  get mayMerge(): boolean {
    const [first, second] = this.doubles.map((id) => id.trim());
    return Boolean(first && second) && first !== second;
  }

  merge = async (): Promise<void> => {
    // Trimmed as in mayMerge, which has to hold before this is called; the button sees to that.
    // The order counts, since the first field becomes schoolId and the second mergeSchoolId. The
    // cast is needed because map forgets that there are two.
    const [schoolId, mergeSchoolId] = this.doubles.map((id) => id.trim()) as [string, string];
    if (await openSchoolMerge({ schoolId, mergeSchoolId }).result) this.#refresh();
  };

  create = async (): Promise<void> => {
    const school = await openSchoolRecord().result;
    // The new school is shown only where no rows are, so that it doesn't push out the results of a
    // search. Nothing is shown either when the dialog was left without a record.
    if (!school || school === true || this.table.shown?.rows.length) return;
    this.table.shown = { rows: [school], total: 1 };
  };

  /**
   * A deletion repeats the search, while a returned record takes the place of its row without
   * another request. A dialog that gives nothing leaves the table alone.
   */
  edit = async (row: StaffSchoolRecord): Promise<void> => {
    const school = await openSchoolRecord({ schoolId: row.school_record_id }).result;
    if (school === true) this.#refresh();
    else if (school) this.table.change(row, school);
  };

  readonly columns: Column<StaffSchoolRecord>[] = [
    {
      title: "Merge",
      // Once both places are filled, only the boxes of the chosen two can be changed, so one must
      // be unticked before another school is picked.
      draw: ({ school_record_id: id, name }) => (
        <Checkbox
          aria-label={`Merge ${name}`}
          checked={this.doubles.includes(id)}
          disabled={!this.doubles.includes(id) && this.doubles.every(Boolean)}
          onChange={() => this.toggleDouble(id)}
        />
      ),
    },
    {
      title: "Edit",
      draw: (row) => (
        <Button
          size="small"
          variant="outlined"
          aria-label={`Edit ${row.name}`}
          onClick={() => void this.edit(row)}
        >
          Edit
        </Button>
      ),
    },
    { title: "School Record Id", draw: ({ school_record_id }) => <RecordLink id={school_record_id} /> },
    { title: "Name", draw: ({ name }) => <span dir="auto">{name}</span> },
    { title: "Street", draw: ({ street }) => <span dir="auto">{street}</span> },
    { title: "City", draw: ({ city }) => <span dir="auto">{city}</span> },
    { title: "State", draw: ({ state }) => state },
    { title: "Zip", draw: ({ zip }) => zip },
    { title: "Country", draw: ({ country }) => country },
    { title: "External ID", draw: ({ external_id }) => external_id },
    { title: "National ID", draw: ({ national_id }) => national_id },
    { title: "Org Id", draw: ({ org }) => <RecordLink id={org} /> },
    { title: "Parent Id", draw: ({ parent_id }) => <RecordLink id={parent_id} /> },
    { title: "Status", draw: ({ is_closed }) => (is_closed ? "Closed" : "Open") },
  ];
}

/**
 * An empty id is returned as it is and draws nothing, so a school without an org or parent gets an
 * empty cell instead of a dead link.
 */
function RecordLink({ id }: { id: string }) {
  return id && <Link href={objectAddress(id)}>{id}</Link>;
}

const SchoolRecordsScreen = observer(function SchoolRecordsScreen({
  controller,
}: {
  controller: SchoolRecords;
}) {
  const { table, term, doubles } = controller;
  return (
    <StaffPage>
      <div className={frameStyles.tools}>
        <LookUp
          key={`${controller.clearings} ${term}`}
          type="search"
          placeholder="search text (or school record id)"
          button="Search"
          initial={term}
          onLookUp={controller.search}
        />
        {Boolean(term || table.shown?.rows.length) && <Link onClick={controller.clear}>Clear Search</Link>}
        <Button variant="outlined" onClick={() => void controller.create()}>
          Create School
        </Button>
      </div>
      <div className={frameStyles.tools}>
        {([0, 1] as const).map((place) => (
          <TextField
            key={place}
            className={styles.double}
            aria-label={place === 0 ? "First School Id" : "Second School Id"}
            placeholder="School Id"
            autoComplete="off"
            value={doubles[place]}
            onChange={({ target }) => controller.typeDouble(place, target.value)}
          />
        ))}
        <Button variant="outlined" disabled={!controller.mayMerge} onClick={() => void controller.merge()}>
          Merge Schools
        </Button>
      </div>
      <DataTable
        table={table}
        columns={controller.columns}
        idOf={({ school_record_id }) => school_record_id}
        empty={term && <p>Nothing was found.</p>}
      />
    </StaffPage>
  );
});

export default defineScreen(SchoolRecords, SchoolRecordsScreen, {
  frame: staffFrame("School Records Dashboard"),
});
