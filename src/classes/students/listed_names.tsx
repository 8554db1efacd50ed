/*
 * Parts a pasted list into names to add and names already in the class, then puts the outcome to
 * the teacher. The parting itself shows nothing; the count of new names and the known ones go on
 * to the question, or to a plain notice if nobody is new.
 */
import type { StudentRecord } from "../../core/records/class_info";
import { readName, wholeName } from "../../core/shared/names";
import { findNamesakes } from "../../core/shared/namesakes";
import { ask, tell } from "../../design/dialogs/ask";
import { ShortList } from "../../design/text/short_list";

/**
 * Teachers paste their whole list again once somebody has come. Names that they had `typed` before stay: they mean another
 * child.
 */
export function partNames(
  names: readonly string[],
  students: readonly StudentRecord[],
  typed: readonly string[] = [],
): { added: string[]; known: string[] } {
  const rows = typed.map((name) => ({ ...readName(name), display_name: name }));
  const whole = names.map((name) => wholeName(readName(name)));
  // Matches are told apart by object identity: a name matched to a typed row isn't in this set and
  // stays new. With Emma in the class and Emma typed, the first Emma listed is added and a second
  // one is known.
  const here = new Set<object>(students);
  const isKnown = findNamesakes(whole, [...rows, ...students]).map(
    (one) => one !== undefined && here.has(one),
  );
  return {
    added: names.filter((_, place) => !isKnown[place]),
    known: names.filter((_, place) => isKnown[place]),
  };
}

/** False also when the list names nobody new. */
export async function askToAdd(count: number, known: readonly string[]): Promise<boolean> {
  if (!count) {
    // If nobody is known either, this shows nothing.
    tellKnown(known);
    return false;
  }
  const question = `Add ${count === 1 ? "1 student" : `${count} students`} to your class?`;
  return ask(known.length ? { title: question, message: <Known names={known} /> } : { message: question });
}

export function tellKnown(names: readonly string[]): void {
  if (names.length) void tell({ message: <Known names={names} /> });
}

function Known({ names }: { names: readonly string[] }) {
  return (
    <>
      <p>{names.length === 1 ? "This student is" : "These students are"} in your class already:</p>
      <ShortList entries={names} most={10} />
      <p>If you mean another child of the same name, please type it where students are added one by one.</p>
    </>
  );
}
