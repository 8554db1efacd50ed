/** Which wave of a survey and which role: either side may be empty. */
export const SURVEY_FILTERS: readonly string[] = [
  "++",
  ...["", "initial", "rolling"].flatMap((wave) =>
    ["teacher", "parent", "org_admin"].map((role) => `${wave}++${role}`),
  ),
];

/** "28d Initial T". Administrators are an A. */
export function filterTitle(filterName: string): string {
  const [wave = "", role = ""] = filterName.split("++");
  const waveTitle = wave ? wave[0]!.toUpperCase() + wave.slice(1) : "All";
  return `28d ${waveTitle} ${role.charAt(0).toUpperCase().replace("O", "A")}`.trim();
}
