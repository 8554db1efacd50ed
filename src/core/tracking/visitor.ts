import { tabStorage } from "../store/tab_storage";

const KEY = "tracking:visitor";

/** Names whoever uses this tab, signed in or not yet, until it is closed. It tells nothing about them. */
export function getVisitorId(): string {
  const known = tabStorage.get(KEY);
  if (known) return known;
  const id = crypto.randomUUID();
  tabStorage.set(KEY, id);
  return id;
}

/** Whether the visitor is among so many per cent of all. The answer stays the same at each load of the page. */
export function isInSample(percent: number): boolean {
  return (Number.parseInt(getVisitorId().slice(0, 8), 16) / 2 ** 32) * 100 < percent;
}
