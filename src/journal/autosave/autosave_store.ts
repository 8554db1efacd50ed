import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { AutosaveEditMode, type AutosaveContext, type AutosaveRecord } from "./autosave_record";

const posts = new UnfinishedWork<AutosaveRecord>("posts");

/** The same stored post may be open in two tabs. */
const placeOf = ({ classId, itemId, editId, newItemId }: AutosaveContext) =>
  itemId ? `${classId} ${itemId} ${editId}` : `${classId} ${newItemId}`;

/** Unfinished posts. Somebody may work on several for the same class, each in a tab of its own. */
export const autosaveStore = {
  get: (context: AutosaveContext) => posts.get(context.personId, placeOf(context)),

  /** The latest first. */
  async getAll(personId: string, classId: string): Promise<AutosaveRecord[]> {
    // What shared devices kept before it had a name for its class.
    const older = personId === classId ? await posts.getAll("", classId) : [];
    const records = [...older, ...(await posts.getAll(personId, classId))];
    for (const record of records) {
      if (!record.itemId || (await this.get(record))) continue;
      // From when a stored post was kept once, whatever tab had it.
      await this.save(record);
      await posts.remove(record.personId, `${classId} ${record.itemId}`);
    }
    return records.sort((one, other) => other.timestamp - one.timestamp);
  },

  save: (record: AutosaveRecord) => posts.save(record, record.personId, placeOf(record)),
  remove: (context: AutosaveContext) => posts.remove(context.personId, placeOf(context)),

  /**
   * Somebody goes on with it, and has it for themselves from then on: a question about it that is still open in another tab
   * no longer reaches it.
   */
  async take(record: AutosaveRecord, personId: string): Promise<AutosaveRecord> {
    const taken = { ...record, id: crypto.randomUUID(), personId };
    await this.save(taken);
    if (personId !== record.personId) await this.remove(record);
    return taken;
  },

  /** The stored post that it changes was deleted: it goes on as a post of its own. */
  async makeNew(record: AutosaveRecord, newItemId: string = crypto.randomUUID()): Promise<AutosaveRecord> {
    const made = {
      ...record,
      itemId: undefined,
      itemVersion: undefined,
      editId: undefined,
      newItemId,
      isPostDeleted: true,
      editMode: record.promptId ? AutosaveEditMode.NEW_PROMPT_RESPONSE : AutosaveEditMode.NEW_POST,
    };
    await this.save(made);
    await this.remove(record);
    return made;
  },
};
