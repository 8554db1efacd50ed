import { runInAction } from "mobx";
import type { RecordList } from "../../core/records/account";
import type { ItemRecord } from "../../core/records/item";
import { NamedChanges, type ChangedIds } from "../../core/utils/named_changes";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { FolderChoice } from "./folder_choice";

/** An activity: new ones list their folders in one text. */
interface FiledActivity {
  folder_ids?: string;
  tags?: RecordList<{ tag_id: string }>;
}

/** What is filed, and who saves that. */
export interface TaggedFoldersHost {
  classId: string;
  item?: Pick<ItemRecord, "tag_ids" | "approval_status" | "published_to_blog">;
  prompt?: FiledActivity;
  /** False when the change was not saved. Whoever waits for it has been told. */
  updateTaggedFolders(changes: ChangedIds): Promise<boolean>;
}

/** Files a post or an activity into folders of its class. */
export class ManageTaggedFoldersController {
  readonly choice: FolderChoice;
  readonly saving = new OneAtATime();
  /** The folders in which it lies already. */
  #original = new Set<string>();
  readonly #changes = new NamedChanges();

  constructor(
    readonly host: TaggedFoldersHost,
    private readonly dialog: OpenDialog,
  ) {
    this.choice = new FolderChoice(host.classId, host.prompt !== undefined);
  }

  async start(): Promise<void> {
    const { choice, dialog } = this;
    if (!(await choice.load())) {
      dialog.dismiss();
      return;
    }
    const tagged = getFolderIds(this.host);
    this.#original = new Set(choice.folders.map(({ tag_id }) => tag_id).filter((id) => tagged.includes(id)));
    runInAction(() => choice.checkedFolderIds.replace(this.#original));
  }

  submitNewTags = async (): Promise<void> => {
    const { choice, dialog, host } = this;
    const changes = this.#changes.ids(this.#original, choice.checkedFolderIds);
    if (changes.added.length || changes.removed.length) {
      const isSaved = await this.saving.run(() => host.updateTaggedFolders(changes));
      if (!isSaved) return;
    }
    dialog.close();
  };
}

function getFolderIds({ item, prompt }: TaggedFoldersHost): string[] {
  if (item) return item.tag_ids ?? [];
  return prompt?.folder_ids?.split(",") ?? prompt?.tags?.objects.map(({ tag_id }) => tag_id) ?? [];
}
