import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { Loaded } from "../../console/elements/loaded";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import type { Activity, ActivityCollection } from "../../core/records/activity";
import { flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { editCollection, getCollection, reorderPromptsInPromptCollection } from "../library_requests";

export type CollectionPage = "main" | "picture" | "order" | "resources";
export type Section = NonNullable<ActivityCollection["editorial_sections_json"]>["sections"][number];
export type Resource = NonNullable<ActivityCollection["implementation_resources"]>["resources"][number];

/** By the names under which new ones are sent. */
export const PICTURES = {
  webCard: "web_card_image_url",
  webBanner: "web_banner_image_url",
  mobileCard: "mobile_card_image_url",
  mobileBanner: "mobile_banner_image_url",
} as const;
export type PictureName = keyof typeof PICTURES;

interface Fields {
  name: string;
  description: string;
  theme?: ActivityCollection["theme"];
}

/** Changes a collection. Closes with the saved one. */
export class CollectionEditor extends PagedModel<CollectionPage, ActivityCollection> {
  readonly fields: Fields = observable({ name: "", description: "", theme: undefined } as Fields);
  /** Data URLs, until they are saved. */
  readonly newPictures = observable.map<PictureName, string>();
  pictureName: PictureName = "webCard";
  @observableRef accessor resources: readonly Resource[] = [];
  /** Activities in their order, and headings between them. */
  @observableRef accessor activities: readonly Activity[] = [];
  @observableRef accessor sections: readonly Section[] = [];
  readonly isEditorial =
    Boolean(featureFlagsService.variation(FEATURE_FLAGS.ENABLE_PROMPT_COLLECTIONS_EDITORIAL_OPTIONS)) &&
    !isMobileWebviewApp();
  readonly collection = new Loaded(async () => {
    const collection = await getCollection(this.collectionId, this.isEditorial);
    const { name, description = "", theme, implementation_resources } = collection;
    runInAction(() => {
      Object.assign(this.fields, { name, description, theme });
      this.resources = implementation_resources?.resources ?? [];
    });
    return collection;
  });

  constructor(
    dialog: OpenDialog<ActivityCollection>,
    readonly collectionId: string,
  ) {
    super(dialog, "main");
  }

  readonly goBack = (): void => this.returnTo("main");

  choosePicture(name: PictureName): void {
    this.pictureName = name;
    this.open("picture");
  }

  readonly takePicture = (picture?: string): void => {
    if (picture) runInAction(() => this.newPictures.set(this.pictureName, picture));
    this.goBack();
  };

  /** After a failure it stays open, with all that was changed. */
  readonly save = async (): Promise<void> => {
    const saved = await this.#send(this.resources);
    if (saved) this.dialog.close(saved);
  };

  #send(resources: readonly Resource[]): Promise<ActivityCollection | undefined> {
    const { name, description, theme } = this.fields;
    return this.once(() =>
      orTell(
        editCollection(this.collectionId, {
          ...{ name, description, themeId: theme?.theme_id },
          ...Object.fromEntries(this.newPictures),
          ...(this.isEditorial && { implementationResources: { resources: [...resources] } }),
        }),
      ),
    );
  }

  /* Resources are saved at once */

  async saveResources(resources: readonly Resource[]): Promise<boolean> {
    const before = this.resources;
    runInAction(() => (this.resources = resources));
    const saved = await this.#send(resources);
    runInAction(() => (this.resources = saved?.implementation_resources?.resources ?? before));
    if (saved) void flash(t("common:changesSaved"), 1000);
    return saved !== undefined;
  }

  /* Order */

  readonly openOrder = (): void => {
    const { prompts, editorial_sections_json } = this.collection.value!;
    runInAction(() => {
      this.activities = prompts?.objects ?? [];
      this.sections = editorial_sections_json?.sections ?? [];
    });
    this.open("order");
  };

  /** Activities, each below the headings that stand before it. */
  get rows(): readonly (Activity | Section)[] {
    return this.activities.flatMap((activity, place) => [
      ...this.sections.filter(({ index }) => index === place),
      activity,
    ]);
  }

  readonly move = (from: number, to: number): void => {
    const { rows } = this;
    const moved = rows.toSpliced(from, 1).toSpliced(to, 0, rows[from]!);
    const activities = moved.filter(isActivity);
    const sections = this.sections.map((section) => {
      const next = moved.slice(moved.indexOf(section) + 1).find(isActivity);
      return { section, index: next ? activities.indexOf(next) : section.index };
    });
    // Headings of the same activity stand as they were dropped.
    const placeOf = ({ section }: (typeof sections)[number]) => moved.indexOf(section);
    runInAction(() => {
      this.activities = activities;
      this.sections = sections
        .toSorted((one, other) => placeOf(one) - placeOf(other))
        .map(({ section, index }) => ({ ...section, index }));
    });
  };

  /** In the place of the one before it, or on top. */
  putSection(section: Section, before?: Section): void {
    runInAction(() => {
      this.sections = before
        ? this.sections.map((one) => (one === before ? section : one))
        : [...this.sections, section];
    });
  }

  removeSection(section: Section): void {
    runInAction(() => (this.sections = this.sections.filter((one) => one !== section)));
  }

  readonly saveOrder = async (): Promise<void> => {
    const { activities, sections, collectionId } = this;
    const saved = await this.once(() =>
      orTell(
        reorderPromptsInPromptCollection(collectionId, {
          ordered_prompt_ids: activities.map(({ prompt_id }) => prompt_id).join(","),
          editorial_sections_json: JSON.stringify({ sections }),
        }),
      ),
    );
    if (saved) this.dialog.close(this.collection.value!);
  };
}

export const isActivity = (row: Activity | Section): row is Activity => "prompt_id" in row;
