import { runInAction } from "mobx";
import { BackendError } from "../../core/api/api_error";
import { askWhoseStays } from "./ask_whose_stays";

type Words = Record<string, string>;

/**
 * Sends what somebody has changed in a form since `former`. Where a colleague has written something else meanwhile, they say
 * whose words stay. The colleague's then stand in the form, to be looked at before they are saved.
 */
export async function saveWords<Field extends string, Reply>(
  labels: Record<Field, string>,
  former: NoInfer<Record<Field, string>>,
  form: NoInfer<Record<Field, string>>,
  send: (changes: Words) => Promise<Reply>,
): Promise<Reply | undefined> {
  const fields = Object.keys(labels) as Field[];
  const changed = fields.filter((field) => form[field] !== former[field]);
  const changes = changed.flatMap((field) => [
    [field, form[field]],
    [`former_${field}`, former[field]],
  ]);
  try {
    return await send(Object.fromEntries(changes) as Words);
  } catch (error) {
    const { errorDict } = error instanceof BackendError ? error : {};
    if (!errorDict?.is_overwriting) throw error;
    const theirs = errorDict.theirs as Partial<Record<Field, string>>;
    const overwritten = fields.flatMap((field) =>
      theirs[field] === undefined ? [] : [[labels[field], theirs[field]] as const],
    );
    const whose = await askWhoseStays(overwritten);
    if (!whose) return undefined;
    runInAction(() => {
      Object.assign(former, theirs);
      if (whose === "theirs") Object.assign(form, theirs);
    });
    return whose === "mine" ? saveWords(labels, former, form, send) : undefined;
  }
}
