/*
 * Searches people by name and returns a flat list in which each hit is followed by those who
 * belong to it. The service gives the hits first, then the loader passed in fetches their
 * relations by id, and toRows joins the two. The account and the flag are read only in findPeople,
 * so toRows depends on nothing but its arguments.
 */
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import { FOUND_PERSON } from "./people_fields";
import type { PeopleLoader } from "./people_loader";
import type { KnownPerson } from "./person";

/** Somebody whom the search found, or who belongs to the one found above. */
export interface FoundPerson extends KnownPerson {
  isSecondaryResult?: true;
  isLastSecondaryResult?: boolean;
  /** Whom they belong to. */
  primaryUser?: { id: string; displayName: string };
}

const peopleSearch = gqlDocument<{ peopleConnection: { people: KnownPerson[] } }>(`
  query peopleSearch($searchText: String!, $isClosedToGroup: Boolean!) {
    peopleSearch(input: { searchText: $searchText, isClosedToGroup: $isClosedToGroup }) {
      __typename
      ... on PeopleSearchPayload { peopleConnection { pageInfo { startCursor } people { ${FOUND_PERSON} } } }
      ${ERROR}
    }
  }`);

/** Those with such a name, and below each who belongs to them, as far as `related` knows or finds out. */
export async function findPeople(
  searchText: string,
  isClosedToGroup: boolean,
  related: PeopleLoader,
): Promise<FoundPerson[]> {
  const { people } = (await ask(peopleSearch, { searchText, isClosedToGroup })).peopleConnection;
  // A failed load doesn't reject but leaves an entry without a person, so such a hit is still
  // shown, with nobody below it.
  await related.load(people.map(({ id }) => id));
  return toRows(people, (id) => related.find(id)?.person, {
    ownId: accountStore.authUser?.person_id,
    showsMore: flagStore.isOn("show-more-related-people-on-search"),
  });
}

interface RowOptions {
  ownId?: string;
  /** Colleagues and children, not only parents. */
  showsMore: boolean;
}

export function toRows(
  hits: readonly KnownPerson[],
  relatedOf: (id: string) => KnownPerson | undefined,
  { ownId, showsMore }: RowOptions,
): FoundPerson[] {
  // Must be complete before rows are filtered, since a hit may come before or after the one it
  // belongs to. A row below a hit is judged by that hit's id, so the two stay or go together.
  const relatedIds = new Set<string>();
  const rows = hits.flatMap((hit): FoundPerson[] => {
    const primaryUser = { id: hit.id, displayName: hit.displayName };
    const related = relatedTo(hit, relatedOf(hit.id), showsMore);
    for (const { id } of related) relatedIds.add(id);
    return [
      hit,
      ...related.map((person, index) => ({
        ...person,
        isSecondaryResult: true as const,
        primaryUser,
        isLastSecondaryResult: index === related.length - 1,
      })),
    ];
  });
  // Here a person may appear both as a hit and below others; only the signed-in person is taken
  // out, in either place.
  if (showsMore) return rows.filter(({ id }) => id !== ownId);
  // Who belongs to somebody else that was found is shown only there.
  return rows.filter((row) => !relatedIds.has(row.primaryUser?.id ?? row.id));
}

/**
 * Without a record of relations the default has none, and the result is empty.
 */
function relatedTo(
  { id }: KnownPerson,
  { parents = [], teaches = [], children = [] }: KnownPerson = { id, displayName: "" },
  showsMore: boolean,
): KnownPerson[] {
  const more = [
    ...teaches.flatMap(({ teachers = [] }) => teachers).filter((teacher) => teacher.id !== id),
    ...children,
    ...children.flatMap((child) => child.parents ?? []).filter((parent) => parent.id !== id),
  ];
  const all = [...parents, ...(showsMore ? more : [])];
  // Somebody reached twice, such as a colleague in two classes, gets one row, at the place where
  // they first came up.
  return [...new Map(all.map((person) => [person.id, person])).values()];
}
