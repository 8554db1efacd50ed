/*
 * Tells components how far a list of people has come in peopleCache, and asks the cache for those
 * it lacks. peopleStatus folds the single entries into one status, usePeople adds the loading, and
 * usePerson narrows the result to one id. Nothing is kept in the hooks themselves: status is
 * computed from the cache at each render.
 */
import { useEffect } from "react";
import { peopleCache } from "./people_cache";
import type { KnownPerson } from "./person";

type PeopleStatus =
  | { requestStatus: "not loaded" | "loading" }
  | { requestStatus: "error"; error: Error }
  /** Whom the service doesn't show is missing. */
  | { requestStatus: "loaded"; people: ReadonlyMap<string, KnownPerson> };

type PersonStatus =
  | Exclude<PeopleStatus, { requestStatus: "loaded" }>
  | { requestStatus: "loaded"; person: KnownPerson | undefined };

interface Options {
  autoload?: boolean;
  /** Else people who couldn't be loaded are left out. */
  failOnAnyError?: boolean;
}

/** People for an `observer`, which load when it needs them. */
export function usePeople(
  ids: readonly string[],
  { autoload = true, failOnAnyError = true }: Options = {},
): [PeopleStatus, load: () => Promise<void>] {
  const load = () => peopleCache.updateBasicPeopleCache(ids);
  const status = peopleStatus(ids, failOnAnyError);
  // Only an id without any entry counts as missing. One that is loading or has failed has its
  // entry, so a failure isn't asked for again by itself; the returned `load` is there for that.
  const isMissing = autoload && ids.some((id) => !peopleCache.getCachedPerson(id));
  useEffect(() => {
    if (isMissing) void load();
  });
  return [status, load];
}

export function usePerson(
  id: string | undefined,
  options?: Options,
): [PersonStatus, load: () => Promise<void>] {
  const [status, load] = usePeople(id ? [id] : [], options);
  if (status.requestStatus !== "loaded") return [status, load];
  // Without an id the list is empty, which is never "loaded", so `id` is set here.
  return [{ requestStatus: "loaded", person: status.people.get(id!) }, load];
}

export function peopleStatus(ids: readonly string[], failOnAnyError: boolean): PeopleStatus {
  const entries = ids.flatMap((id) => peopleCache.getCachedPerson(id) ?? []);
  if (!ids.length || entries.length < ids.length) return { requestStatus: "not loaded" };
  // Errors are looked for before loading, so one failure shows while others are still on their
  // way.
  const error = entries.find(({ requestState }) => requestState.error)?.requestState.error;
  if (failOnAnyError && error) return { requestStatus: "error", error };
  if (entries.some(({ requestState }) => requestState.isLoading)) return { requestStatus: "loading" };
  const people = new Map(entries.flatMap(({ person }) => (person ? [[person.id, person]] : [])));
  // Compared with the distinct ids, as the map holds a person asked for twice only once.
  if (failOnAnyError && people.size < new Set(ids).size) {
    return { requestStatus: "error", error: new Error("Failed to load person") };
  }
  return { requestStatus: "loaded", people };
}
