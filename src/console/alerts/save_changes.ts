import { BackendError } from "../../core/api/api_error";
import type { EditedRecord } from "../../core/store/edited_record";
import { askWhoseStays } from "./ask_whose_stays";

/**
 * Sends what somebody has changed in a record. Where a colleague has written something else in one of the `texts` meanwhile,
 * they say whose words stay. Theirs then stand in the form, to be looked at, and nothing is saved.
 */
export async function saveChanges<Fields extends object, Reply>(
  record: EditedRecord<Fields>,
  texts: Partial<Record<keyof Fields, string>>,
  send: (changes: Partial<Fields>) => Promise<Reply>,
): Promise<Reply | undefined> {
  const { stored, edited, changes } = record;
  const fields = Object.keys(texts) as (keyof Fields & string)[];
  const former = fields.flatMap((field) => (field in changes ? [[`former_${field}`, stored[field]]] : []));
  try {
    const reply = await send({ ...changes, ...Object.fromEntries(former) });
    // Somebody may have gone on typing meanwhile.
    record.take(edited, edited);
    return reply;
  } catch (error) {
    const { errorDict } = error instanceof BackendError ? error : {};
    if (!errorDict?.is_overwriting) throw error;
    const theirs = errorDict.theirs as Partial<Fields>;
    const overwritten = fields.filter((field) => field in theirs);
    const whose = await askWhoseStays(overwritten.map((field) => [texts[field]!, theirs[field] as string]));
    record.take({ ...stored, ...theirs });
    if (whose === "theirs") record.change(theirs);
    return whose === "mine" ? saveChanges(record, texts, send) : undefined;
  }
}
