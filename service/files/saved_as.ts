/** The header that gives a file its name, in letters of any script, whether a browser saves it or shows it first. */
export function savedAs(name: string, use: "attachment" | "inline" = "attachment"): string {
  // An apostrophe would end the name.
  return `${use}; filename*=UTF-8''${encodeURIComponent(name).replaceAll("'", "%27")}`;
}
