/*
 * Lets a teacher tick or untick the collections that hold one activity, or name a new one. The
 * picker loads the teacher's collections into one observable array, and the dialog draws its
 * checkboxes from that array. Ticking or unticking sends a request and, once it succeeds, closes
 * the dialog with the collections that hold the activity now. Creating a collection adds it to the
 * array and leaves the dialog open, so that it can be ticked next. Both kinds of request run
 * through the same guard, whose busy state disables the checkboxes and the Create button.
 */
import { observable, observableRef, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { creationLimits } from "../../console/constants/creation_limits";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { Pictured } from "../../console/paged_dialog/paged_dialog";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { ActivityCollection } from "../../core/records/activity";
import { sortedByName } from "../../core/shared/name_order";
import { Loaded } from "../../core/store/loaded";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { DialogContent } from "../../design/core/dialog";
import { Form } from "../../design/core/form";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Add } from "../../design/icons/add";
import { drawing } from "../../design/pictures/picture_address";
import { libraryFrame } from "../library/frame";
import { changeCollection, createCollection } from "../library_requests";
import styles from "./collections.module.css";

/** What a teacher did in the collections, and those that hold the activity now. */
interface CollectionPick {
  /**
   * Those that hold the activity when the dialog closes. A collection that was just joined stands
   * last, whatever its name.
   */
  promptCollections: ActivityCollection[];
  /**
   * Set only when ticking a box closed the dialog. Leaving by the exit button sets neither this
   * nor removedCollection.
   */
  addedCollection?: ActivityCollection;
  removedCollection?: ActivityCollection;
}

class CollectionPicker {
  /**
   * Replaced by a new array on every change, never altered in place, because it is the reference
   * that is observed.
   */
  @observableRef accessor collections: readonly ActivityCollection[] = [];
  /**
   * Shared by toggle and create, so a change of membership and the making of a collection count as
   * one queue of work for the buttons.
   */
  readonly changing = new OneAtATime();
  @observable accessor isCreating = false;
  /**
   * The list is kept in the collections field and not read from here, because create has to add to
   * it later. What is loaded here tells Show when there is something to draw.
   */
  readonly loaded = new Loaded(
    async () => {
      const { prompt_collections } = await get<{ prompt_collections: RecordList<ActivityCollection> }>(
        "/api/prompt/collection/user_collections",
      );
      const collections = prompt_collections.objects;
      // The code after an await is outside the action that started it, so both fields are set in
      // one of their own and observers see them change together. With no collections the naming
      // form opens by itself.
      runInAction(() => {
        this.collections = collections;
        // Somebody may be naming a new one by now.
        this.isCreating ||= !collections.length;
      });
      return collections;
    },
    { whenNeeded: true },
  );

  constructor(
    private readonly promptId: string,
    private readonly dialog: OpenDialog<CollectionPick>,
  ) {}

  /**
   * An arrow function, so that it keeps its picker when it is handed to filter as it is. A
   * collection without prompt_ids counts as not holding the activity.
   */
  holds = ({ prompt_ids }: ActivityCollection): boolean =>
    prompt_ids?.objects.includes(this.promptId) ?? false;

  get sorted(): ActivityCollection[] {
    return sortedByName(this.collections);
  }

  /** One change is what most come for, so the dialog ends with it. */
  async toggle(collection: ActivityCollection): Promise<void> {
    // Read before the request, since it decides both which request is sent and what the dialog
    // reports.
    const isHeld = this.holds(collection);
    const { prompt_collection_id } = collection;
    const params = { prompt_id: this.promptId, prompt_collection_id };
    const changed = await this.changing.run(() =>
      orTell(changeCollection(isHeld ? "remove_prompt" : "add_prompt", params)),
    );
    // Without a reply the dialog stays open and the boxes stay as they were.
    if (!changed) return;
    // The array still has the collection as it was before the request, so that one is left out and
    // the reply takes its place. With the activity in A and B, ticking C gives A, B and the new C,
    // while unticking B gives just A.
    const others = this.collections.filter((one) => one !== collection && this.holds(one));
    this.dialog.close(
      isHeld
        ? { promptCollections: others, removedCollection: changed }
        : { promptCollections: [...others, changed], addedCollection: changed },
    );
  }

  /**
   * Tells the form whether it may clear its field.
   */
  async create(name: string): Promise<boolean> {
    const create = () => orTell(createCollection(name.trim()));
    // A name of nothing but spaces becomes "" here and ends the method without a request.
    const created = name.trim() && (await this.changing.run(create));
    if (!created) return false;
    // The array is read again after the wait, so a list that was loaded meanwhile is kept.
    this.collections = [...this.collections, created];
    libraryFrame.bridge?.newCollectionWasAdded();
    return true;
  }

  readonly leave = (): void => this.dialog.close({ promptCollections: this.collections.filter(this.holds) });
}

interface CollectionPickerProps {
  dialog: OpenDialog<CollectionPick>;
  promptId: string;
}

/** Puts an activity into a collection of the teacher, or takes it out. */
export default observer(function CollectionPickerDialog({ dialog, promptId }: CollectionPickerProps) {
  // Made once for the life of the dialog. A later change of promptId would not reach it.
  const [picker] = useState(() => new CollectionPicker(promptId, dialog));
  // Read during the render of this observer, so that a change to the list, the form or the guard
  // draws the dialog again.
  const { sorted, isCreating, changing } = picker;
  return (
    <>
      <ModalHeader
        title="Add to Collection"
        endButton={
          !isCreating && (
            <IconButton aria-label="New collection" onClick={() => (picker.isCreating = true)}>
              <Add />
            </IconButton>
          )
        }
      >
        <ExitButton onClick={picker.leave} />
      </ModalHeader>
      <DialogContent className={styles.form}>
        {isCreating && <NewCollection picker={picker} />}
        <Show loaded={picker.loaded}>
          {() =>
            sorted.length ? (
              <div className={styles.choices}>
                {sorted.map((collection) => (
                  <Checkbox
                    key={collection.prompt_collection_id}
                    checked={picker.holds(collection)}
                    disabled={changing.isBusy}
                    onChange={() => void picker.toggle(collection)}
                    label={
                      <>
                        <i className={styles.dot} style={{ background: collection.theme?.color }} />
                        <span dir="auto">{collection.name}</span>
                      </>
                    }
                  />
                ))}
              </div>
            ) : (
              <Pictured picture={drawing("collections")}>
                <p>Organize your activities into collections</p>
              </Pictured>
            )
          }
        </Show>
      </DialogContent>
    </>
  );
});

const NewCollection = observer(function NewCollection({ picker }: { picker: CollectionPicker }) {
  const [name, setName] = useState("");
  const create = async () => {
    // The typed name is kept when creating fails, so that it can be sent again.
    if (await picker.create(name)) setName("");
  };
  return (
    <Form className={styles.newCollection} onSubmit={create}>
      <TextField
        autoFocus
        fullWidth
        aria-label="New collection"
        placeholder="New collection"
        maxLength={creationLimits.prompt_collection_name_character_limit}
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
      <Button type="submit" variant="contained" disabled={!name.trim() || picker.changing.isBusy}>
        Create
      </Button>
    </Form>
  );
});
