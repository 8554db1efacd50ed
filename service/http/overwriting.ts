import { overtaken, ServiceError } from "./errors";
import type { Parameters } from "./parameters";

/**
 * For words on which people work for a while. Beside "name" the page sends as "former_name" what it began with: what a
 * colleague has written there since stays until somebody has read it.
 */
export function refuseToOverwrite<Field extends string>(
  parameters: Parameters,
  stored: { readonly [Name in Field]: string | null },
  fields: readonly Field[],
): void {
  const theirs = fields.flatMap((field): [Field, string][] => {
    const [former, written] = [parameters.typed(`former_${field}`), parameters.typed(field)];
    const now = stored[field] ?? "";
    return former === undefined || written === undefined || [former, written].includes(now)
      ? []
      : [[field, now]];
  });
  if (theirs.length) throw overwriting(Object.fromEntries(theirs));
}

export function overwriting(theirs: Record<string, string> = {}): ServiceError {
  const details = { is_overwriting: true, theirs };
  return overtaken("This has changed.", "Please look at it again.", details);
}
