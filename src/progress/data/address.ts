/** What a grid can be narrowed to, in the order of the boxes, each with its name in the address. */
const FILTER_NAMES = {
  students: "students",
  skills: "skills",
  folders: "folders",
  groups: "groups",
  subjects: "subjects",
  categories: "categories",
  prompts: "prompts",
  promptQueries: "prompt_queries",
  promptStates: "prompt_states",
} as const;

export type FilterKey = keyof typeof FILTER_NAMES;
export const FILTER_KEYS = Object.keys(FILTER_NAMES) as FilterKey[];

/** They narrow the activities alone. */
export const ACTIVITY_KEYS: readonly FilterKey[] = ["prompts", "promptQueries", "promptStates"];

/** Ids, or texts. Without a list, or with an empty one, everything is shown. */
export type ProgressFilters = { [Key in FilterKey]?: readonly string[] | undefined };

export type GridKind = "activities" | "skills";

interface GridAddress {
  kind: GridKind;
  filters: ProgressFilters;
}

const PAGE = /^\/class\/([^/]+)\/progress-dashboard\/(activities|skills)(?:\/(.*))?$/;

/**
 * The grid that an address names; nothing for another page. `path` is still encoded, so that a comma or a slash within a
 * title stays what it is. People type addresses too: what can't be read narrows nothing.
 */
export function readGridAddress(path: string): GridAddress | null {
  const [, , kind, rest = ""] = PAGE.exec(path) ?? [];
  if (!kind) return null;
  const filters: ProgressFilters = {};
  const segments = rest.split("/");
  for (let place = 0; place < segments.length; place++) {
    const key = FILTER_KEYS.find((one) => FILTER_NAMES[one] === segments[place]);
    if (!key) continue;
    const values = segments[++place]?.split(",").flatMap(decode) ?? [];
    if (segments[place] && values.length) filters[key] = values;
  }
  return { kind: kind as GridKind, filters };
}

export const writePagePath = (classId: string) => `/class/${encodeURIComponent(classId)}/progress-dashboard/`;

export function writeGridAddress(classId: string, { kind, filters }: GridAddress): string {
  const segments = (Object.keys(filters) as FilterKey[]).map((key) => {
    const values = filters[key] ?? [];
    return values.length && `/${FILTER_NAMES[key]}/${values.map(encodeURIComponent).join(",")}`;
  });
  return writePagePath(classId) + kind + segments.filter(Boolean).join("");
}

function decode(value: string): string[] {
  try {
    return [decodeURIComponent(value)];
  } catch {
    return [];
  }
}
