import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { DataTable, type Column } from "../../console/elements/data_table";
import type { PagedTable, TableQuery } from "../../console/elements/paged_table";
import type { Contact } from "../../core/records/staff";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { LookUp } from "./look_up";
import styles from "./staff_page.module.css";

const PAGE_SIZES = [10, 25];

/** How every list of the staff asks the service for a page. */
export function pageParams({ page, count, sortField, sortDirection, searchTerm }: TableQuery) {
  return {
    count,
    start: (page - 1) * count,
    sort_field: sortField,
    search_term: searchTerm,
    reverse: sortDirection === "desc" ? "1" : "0",
  };
}

interface StaffTableProps<Row> {
  table: PagedTable<Row>;
  columns: readonly Column<Row>[];
  idOf: (row: Row) => string;
  /** What the box finds. */
  searches: string;
  button?: string;
  /** In place of a table without rows. */
  empty?: ReactNode;
  /** Where a new search keeps more than the filters. */
  onClear?: () => void;
  /** Filters beside the box. */
  children?: ReactNode;
}

/** All that Kivora has of a kind, page by page. */
export const StaffTable = observer(function StaffTable<Row>(props: StaffTableProps<Row>) {
  const { table, columns, idOf, searches, button, onClear = table.clear, children } = props;
  const { empty = <p>Nothing was found.</p> } = props;
  const { searchTerm } = table.query;
  return (
    <>
      <div className={styles.tools}>
        {/* Another search in the address begins with its own words. */}
        <LookUp
          key={searchTerm}
          placeholder={searches}
          button={button}
          applied={searchTerm}
          onLookUp={table.search}
        />
        {searchTerm && <Link onClick={onClear}>Clear Search</Link>}
        {children}
      </div>
      <DataTable table={table} columns={columns} idOf={idOf} empty={empty} />
      <PageSizes table={table} />
    </>
  );
}) as <Row>(props: StaffTableProps<Row>) => ReactNode;

interface PageSizesProps {
  table: Pick<PagedTable<unknown>, "shown" | "query" | "showRows">;
  sizes?: readonly number[];
}

export const PageSizes = observer(function PageSizes({ table, sizes = PAGE_SIZES }: PageSizesProps) {
  if ((table.shown?.total ?? 0) < sizes[0]!) return null;
  return (
    <div className={styles.sizes}>
      Rows on a page:
      {sizes.map((size) =>
        size === table.query.count ? (
          <strong key={size}>{size}</strong>
        ) : (
          <Link key={size} onClick={() => table.showRows(size)}>
            {size}
          </Link>
        ),
      )}
    </div>
  );
});

/** Ways to write to people. Those without a name are left out. */
export function Contacts({ people }: { people: readonly Contact[] }) {
  const named = people.filter(({ display_name }) => display_name);
  return (
    <span className={styles.contacts}>
      {named.map(({ display_name, email }, index) => (
        <span key={email ?? display_name}>
          {index > 0 && ", "}
          {email ? <Link href={`mailto:${email}`}>{display_name}</Link> : display_name}
        </span>
      ))}
    </span>
  );
}

interface FilterProps {
  table: Pick<PagedTable<unknown>, "filters" | "filter">;
  /** In the address. */
  name: string;
  label: string;
}

export const Filter = observer(function Filter({ table, name, label }: FilterProps) {
  const isOn = table.filters[name] === "true";
  return (
    <Checkbox
      label={label}
      checked={isOn}
      onChange={(_, isWanted) => table.filter({ [name]: isWanted ? "true" : undefined })}
    />
  );
});
