/*
 * Collects the rows of an import and gives out its preview as JSON text. add turns the details of
 * a row into text at once, and pieces later sets these texts between brackets written by hand. All
 * rows must be added before pieces or seenChanges is read, as both show just what has been
 * collected by then.
 */
import {
  UNREADABLE_CSV,
  type BulkUpdateArtifact,
  type BulkUpdateDetail,
} from "../../../src/core/records/bulk_update";
import { marksOf } from "./compare";
import type { FileRow } from "./file_row";

const IN_A_PIECE = 1000;

/** What an import would do. Its JSON grows row by row: written at once, that of a large file would hold others up. */
export class PreviewText {
  readonly #counts = { error: 0, warnings: 0, created: 0, updated: 0, deleted: 0 };
  readonly #errors: string[] = [];
  readonly #warnings: string[] = [];
  readonly #updates: string[] = [];
  readonly #reassigned = { teachers: new Set<string>(), students: new Set<string>() };
  readonly #seen: string[] = [];
  refusedRows = 0;

  add(row: FileRow): void {
    // A refused row shows its errors and nothing else. With three errors it adds 3 to the error
    // count, but 1 to refusedRows.
    if (row.errors.length) {
      this.refusedRows += 1;
      this.#counts.error += row.errors.length;
      this.#errors.push(...row.errors.map(json));
      return;
    }
    this.#counts.warnings += row.warnings.length;
    this.#warnings.push(...row.warnings.map(json));
    if (!row.outcome) return;
    this.#counts[row.outcome] += 1;
    // A bare member, row number first; seenChanges adds the commas and braces.
    this.#seen.push(`"${row.row}":${JSON.stringify(marksOf(row))}`);
    this.#updates.push(...row.updates.map((update) => json({ ...update, object_name: row.name })));
    for (const id of row.reassigned.teachers) this.#reassigned.teachers.add(id);
    for (const id of row.reassigned.students) this.#reassigned.students.add(id);
  }

  /** The JSON of `SeenChanges`. */
  get seenChanges(): string {
    return `{${this.#seen.join(",")}}`;
  }

  /** The JSON of `BulkUpdateArtifact`. */
  *pieces(): Generator<string> {
    yield `{"counts":${JSON.stringify(this.#counts)},"errors":{"details":[`;
    yield* joined(this.#errors);
    yield `]},"warnings":{"details":[`;
    yield* joined(this.#warnings);
    yield `]},"updates":{"details":[`;
    yield* joined(this.#updates);
    const people = JSON.stringify({
      reassigned_teachers: [...this.#reassigned.teachers],
      reassigned_students: [...this.#reassigned.students],
    });
    // `people` is a whole object. Without its first brace its members continue "updates", its last
    // brace closes "updates", and the brace after it closes the artifact.
    yield `],${people.slice(1)}}`;
  }
}

function* joined(details: string[]): Generator<string> {
  // 2500 details come in three pieces of 1000, 1000 and 500, the later two beginning with a comma.
  // An empty list yields nothing, which leaves a valid "[]".
  for (let at = 0; at < details.length; at += IN_A_PIECE) {
    yield (at ? "," : "") + details.slice(at, at + IN_A_PIECE).join(",");
  }
}

const json = (detail: BulkUpdateDetail) => JSON.stringify(detail);

export function unreadable(reason: string): string {
  const artifact: BulkUpdateArtifact = {
    counts: { error: 1 },
    errors: { details: [{ message: `${UNREADABLE_CSV}: ${reason}` }] },
    warnings: {},
  };
  return JSON.stringify(artifact);
}
