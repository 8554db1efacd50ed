/*
 * Builds a paged table and its columns for lists of people that come whole from the service.
 * Sorting and paging happen here, after each load: the `sortField` of a clicked column picks a
 * function from `KEYS`, the rows are sorted by it, and one page is cut out. A column's `sortField`
 * and its entry in `KEYS` must therefore be spelled alike.
 */
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import type { RecordList } from "../../core/records/account";
import type { FoundPerson } from "../../core/records/staff";
import { Link } from "../../design/core/link";
import { compare } from "../frame/compare";

/**
 * What to sort by for each field. Lists count by their length, as their columns show them, and a
 * missing email or country counts as an empty text, so `compare` gets no undefined from these two.
 */
const KEYS: Partial<Record<string, (person: FoundPerson) => string | number>> = {
  last_name: ({ last_name }) => last_name,
  email: ({ email = "" }) => email,
  access_to_classes_ids: (person) => person.access_to_classes_ids.length,
  children_ids: ({ children_ids }) => children_ids.length,
  last_seen_country: ({ last_seen_country = "" }) => last_seen_country,
  person_id: ({ person_id }) => person_id,
};

/** People of whom the service sends all at once. */
export function peopleTable(load: () => Promise<RecordList<FoundPerson>>): PagedTable<FoundPerson> {
  // The order and page before anybody picks another; `display_name` has no entry in `KEYS` and is
  // reached through the fallback below.
  const usual = { page: 1, count: ADMIN_TABLE_PAGE_SIZE, sortField: "display_name", sortDirection: "asc" };
  return new PagedTable(usual, async ({ page, count, sortField, sortDirection }) => {
    const { objects } = await load();
    // A field without an entry sorts by display name.
    const keyOf = KEYS[sortField] ?? (({ display_name }: FoundPerson) => display_name);
    // `toSorted` makes a new array, so the reversal below leaves the loaded list as it was.
    const sorted = objects.toSorted((one, other) => compare(keyOf(one), keyOf(other)));
    // Turns the whole ascending order round, people with equal keys included.
    if (sortDirection === "desc") sorted.reverse();
    // Pages count from 1: page 3 with a count of 10 takes rows 20 to 29. A page past the end is
    // empty, and `total` counts everybody, not just this page.
    return { rows: sorted.slice((page - 1) * count, page * count), total: sorted.length };
  });
}

interface PeopleLinks {
  /** Where an id or address leads. */
  hrefOf: (key: string) => string;
  /**
   * Left out, links get no target of their own.
   */
  target?: "_blank";
}

export function peopleColumns({ hrefOf, target }: PeopleLinks): Column<FoundPerson>[] {
  // A missing or empty key is handed back as it is, so no link is drawn for it.
  const link = (key: string | undefined) =>
    key && (
      <Link href={hrefOf(key)} target={target}>
        {key}
      </Link>
    );
  return [
    { title: "First Name", draw: ({ first_name }) => <span dir="auto">{first_name}</span> },
    {
      title: "Last Name",
      sortField: "last_name",
      draw: ({ last_name }) => <span dir="auto">{last_name}</span>,
    },
    { title: "Display Name", draw: ({ display_name }) => <span dir="auto">{display_name}</span> },
    { title: "Email", sortField: "email", draw: ({ email }) => link(email) },
    {
      title: "# of Classes",
      sortField: "access_to_classes_ids",
      align: "right",
      draw: ({ access_to_classes_ids }) => access_to_classes_ids.length,
    },
    {
      title: "# of Children",
      sortField: "children_ids",
      align: "right",
      draw: ({ children_ids }) => children_ids.length,
    },
    {
      title: "Last Seen Country",
      sortField: "last_seen_country",
      draw: ({ last_seen_country }) => last_seen_country,
    },
    { title: "ID", sortField: "person_id", draw: ({ person_id }) => link(person_id) },
    { title: "Roles", draw: ({ roles, roles_string }) => roles_string ?? roles?.join(", ") },
  ];
}
