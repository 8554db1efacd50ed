/*
 * Holds the state of the dialog that edits a collection. Loading copies the public words into
 * fields that the form changes, and chosen pictures gather beside them until save sends everything
 * in one request. The order and the resources are saved by dialogs of their own, whose results are
 * merged into the loaded collection without touching the form.
 */
import { observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { get } from "../../core/api/request";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import type { ActivityCollection } from "../../core/records/activity";
import { Loaded } from "../../core/store/loaded";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { openCollectionOrder, openCollectionResources } from "../dialogs";
import { libraryFrame } from "../library/frame";
import { editCollection, type CollectionReply } from "../library_requests";
import { isChanged, type PublicWords } from "./public_words";

export type CollectionPage = "main" | "picture";

/** By the names under which new ones are sent. */
export const PICTURES = {
  webCard: "web_card_image_url",
  webBanner: "web_banner_image_url",
  mobileCard: "mobile_card_image_url",
  mobileBanner: "mobile_banner_image_url",
} as const;
export type PictureName = keyof typeof PICTURES;

/** Changes a collection. Closes with the saved one. */
export class CollectionEditor extends PagedModel<CollectionPage, ActivityCollection> {
  readonly fields: PublicWords = observable({ name: "", description: "", theme: undefined } as PublicWords);
  /** Data URLs, until they are saved. */
  readonly newPictures = observable.map<PictureName, string>();
  /**
   * Set before the picture page opens; the page's title and takePicture rely on it.
   */
  pictureName: PictureName = "webCard";
  /**
   * Read once, when the editor is made. It also decides whether the activities are asked for with
   * the collection.
   */
  readonly isEditorial =
    flagStore.isOn("enable_prompt_collections_editorial_options") && !isMobileWebviewApp();
  readonly collection = new Loaded(
    async () => {
      const { prompt_collection: collection } = await get<CollectionReply>("/api/prompt/collection", {
        prompt_collection_id: this.collectionId,
        load_prompts: this.isEditorial || undefined,
      });
      const { name, description = "", theme } = collection;
      // After an await the code no longer runs in a MobX action, so the change needs one of its
      // own.
      runInAction(() => Object.assign(this.fields, { name, description, theme }));
      return collection;
    },
    { whenNeeded: true },
  );

  constructor(
    dialog: OpenDialog<ActivityCollection>,
    readonly collectionId: string,
  ) {
    super(dialog, "main");
  }

  /**
   * Compares the form with the loaded collection, so typing something and then undoing it leaves
   * no work behind, while a newly chosen picture counts until the dialog closes.
   */
  override get holdsWork(): boolean {
    return this.newPictures.size > 0 || isChanged(this.fields, this.collection.value);
  }

  readonly goBack = (): void => this.returnTo("main");

  choosePicture(name: PictureName): void {
    this.pictureName = name;
    this.open("picture");
  }

  /**
   * Without a picture it just goes back. A second choice under the same name replaces the first.
   */
  readonly takePicture = (picture?: string): void => {
    if (picture) this.newPictures.set(this.pictureName, picture);
    this.goBack();
  };

  /** After a failure it stays open, with all that was changed. */
  readonly save = async (): Promise<void> => {
    const { name, description, theme } = this.fields;
    // Holds only the pictures chosen here, such as webCard with its data URL; the others stay out
    // of the request.
    const pictures = Object.fromEntries(this.newPictures);
    const changes = { name, description, themeId: theme?.theme_id, ...pictures };
    const saved = await this.once(() => orTell(editCollection(this.collectionId, changes)));
    if (saved) this.dialog.close(saved);
  };

  /* The dialogs of the editorial options save by themselves */

  /** All is done then, unless something else waits here to be saved. */
  readonly changeOrder = async (): Promise<void> => {
    // The collection is there by now, because the row that calls this is drawn only with a loaded
    // one.
    const ordered = await openCollectionOrder({ collection: this.collection.value! }).result;
    this.#take(ordered);
    if (ordered && !this.holdsWork) this.leave();
  };

  /**
   * Unlike after a change of order, the editor stays open here.
   */
  readonly changeResources = async (): Promise<void> => {
    this.#take(await openCollectionResources({ collection: this.collection.value! }).result);
  };

  /** What is typed here stays. The library shows at once what is saved already. */
  #take(saved?: ActivityCollection): void {
    if (!saved) return;
    // What the reply contains wins, and what it leaves out stays as loaded. As holdsWork compares
    // with this value, changeOrder asks for it only afterwards.
    this.collection.value = { ...this.collection.value!, ...saved };
    libraryFrame.reload();
  }
}
