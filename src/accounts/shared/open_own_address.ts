/** Follows an address that the service names, if it is one of Kivora's own pages. */
export function openOwnAddress(address: string): void {
  const { origin } = window.location;
  if (URL.canParse(address, origin) && new URL(address, origin).origin === origin) {
    window.location.assign(address);
  }
}
