import { UnfinishedWork } from "../../core/storage/unfinished_work";
import type { AutosaveDraft, AutosaveRecord } from "./autosave_record";

const posts = new UnfinishedWork<AutosaveRecord>("posts");

/** Unfinished posts: one for each person and class. */
export const autosaveStore = {
  get: (personId: string, classId: string) => posts.get(personId, classId),

  async save(draft: AutosaveDraft): Promise<void> {
    const record = { ...draft, id: crypto.randomUUID(), timestamp: Date.now() };
    await posts.save(record, draft.personId, draft.classId);
  },

  remove: (personId: string, classId: string) => posts.remove(personId, classId),
};
