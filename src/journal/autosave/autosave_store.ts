import { UnfinishedWork } from "../../core/storage/unfinished_work";
import type { AutosaveContext, AutosaveDraft, AutosaveRecord } from "./autosave_record";

const posts = new UnfinishedWork<AutosaveRecord>("posts");

const placeOf = ({ classId, itemId, newItemId }: AutosaveContext) => `${classId} ${itemId ?? newItemId}`;

/** Unfinished posts. Somebody may work on several for the same class, each in a tab of its own. */
export const autosaveStore = {
  get: (context: AutosaveContext) => posts.get(context.personId, placeOf(context)),

  /** The latest first. */
  async getAll(personId: string, classId: string): Promise<AutosaveRecord[]> {
    const records = await posts.getAll(personId, classId);
    return records.sort((one, other) => other.timestamp - one.timestamp);
  },

  async save(draft: AutosaveDraft): Promise<void> {
    const record = { ...draft, id: crypto.randomUUID(), timestamp: Date.now() };
    await posts.save(record, draft.personId, placeOf(draft));
  },

  remove: (context: AutosaveContext) => posts.remove(context.personId, placeOf(context)),
};
