/** The last part of a blog's address, however much of that somebody has pasted or typed. */
export function subdomainIn(address: string): string {
  // A blog may itself be called "blog".
  const name = address.trim().replace(/^(?:.*?\/)?blog\/(?=\w)/i, "");
  return name.replace(/[/?#].*$/, "");
}
