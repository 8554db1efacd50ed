/** The service keeps what isn't sent. So a box that was emptied is sent as such, one that was never filled isn't. */
export function orEmptied(typed: string, before?: string | null): string | undefined {
  return typed.trim() || (before ? "" : undefined);
}
