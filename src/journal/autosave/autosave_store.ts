import { UnfinishedWork } from "../../core/storage/unfinished_work";
import { AutosaveEditMode, type AutosaveContext, type AutosaveRecord } from "./autosave_record";

const posts = new UnfinishedWork<AutosaveRecord>("posts");

const placeOf = ({ classId, itemId, newItemId }: AutosaveContext) => `${classId} ${itemId ?? newItemId}`;

/** Unfinished posts. Somebody may work on several for the same class, each in a tab of its own. */
export const autosaveStore = {
  get: (context: AutosaveContext) => posts.get(context.personId, placeOf(context)),

  /** The latest first. */
  async getAll(personId: string, classId: string): Promise<AutosaveRecord[]> {
    // What shared devices kept before it had a name for its class.
    const older = personId === classId ? await posts.getAll("", classId) : [];
    const records = [...older, ...(await posts.getAll(personId, classId))];
    return records.sort((one, other) => other.timestamp - one.timestamp);
  },

  save: (record: AutosaveRecord) => posts.save(record, record.personId, placeOf(record)),
  remove: (context: AutosaveContext) => posts.remove(context.personId, placeOf(context)),

  /** The stored post that it changes was deleted: it goes on as a post of its own. */
  async makeNew(record: AutosaveRecord): Promise<AutosaveRecord> {
    const made = {
      ...record,
      itemId: undefined,
      itemVersion: undefined,
      editId: undefined,
      newItemId: crypto.randomUUID(),
      isPostDeleted: true,
      editMode: record.promptId ? AutosaveEditMode.NEW_PROMPT_RESPONSE : AutosaveEditMode.NEW_POST,
    };
    await this.save(made);
    await this.remove(record);
    return made;
  },
};
