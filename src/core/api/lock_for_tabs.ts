/** For work of which other tabs must know as long as it lasts. Some browsers have no locks, or refuse them in frames. */
export async function lockForTabs(
  name: string,
  work: () => unknown,
  mode: LockMode = "exclusive",
): Promise<void> {
  await globalThis.navigator?.locks?.request(name, { mode }, work).catch(() => {});
}
