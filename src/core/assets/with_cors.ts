/** Storage answers other origins only at an address of its own: browsers may have kept the answer for this one. */
export function withCors(address: string): string {
  if (!address.startsWith("http")) return address;
  return `${address}${address.includes("?") ? "&" : "?"}kivoraCors=1`;
}
