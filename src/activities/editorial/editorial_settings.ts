import { observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { get } from "../../core/api/request";
import type { Activity, EditorialSettings as Settings } from "../../core/records/activity";
import { ActivityLibraryAudience } from "../../core/records/enums";
import { Loaded } from "../../core/store/loaded";
import { changedFields, changedIds } from "../../core/utils/changes";
import { ask, flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { changeActivity } from "../library_requests";

const PATH = "/api/prompt/editorial/settings";

const LISTS = ["grade_levels", "subject_keywords", "contained_prompt_ids"] as const;

export type EditorialPage = "main" | "grades" | "subjects" | "keywords" | "fields" | "container";
export type EditedSettings = Settings["current_settings"];

/** How an activity stands in Kivora's library. What a page changes counts once its check is pressed. */
export class EditorialSettings extends PagedModel<EditorialPage, Activity> {
  readonly loaded = new Loaded(
    async () => {
      const settings = await get<Settings>(PATH, { prompt_id: this.activity.prompt_id });
      const { objects: contained } = settings.contained_prompts;
      runInAction(() => {
        Object.assign(this.edited, settings.current_settings, {
          contained_prompt_ids: contained.map(({ prompt_id }) => prompt_id),
        });
        for (const one of contained) this.contained.set(one.prompt_id, one);
      });
      return settings;
    },
    { whenNeeded: true },
  );
  readonly edited: EditedSettings = observable({}, {}, { deep: false });
  /** As it was when the page on show was opened. */
  #before: EditedSettings = {};
  /** Of the lesson, by id: also those added here. */
  readonly contained = observable.map<string, Activity>({}, { deep: false });

  constructor(
    dialog: OpenDialog<Activity>,
    readonly activity: Activity,
  ) {
    super(dialog, "main");
  }

  /** All pages but the first are opened from there, once they have come. */
  get settings(): Settings {
    return this.loaded.value!;
  }

  change(fields: Partial<EditedSettings>): void {
    runInAction(() => Object.assign(this.edited, fields));
  }

  openPage(page: EditorialPage): void {
    this.#before = { ...this.edited };
    this.open(page);
  }

  readonly discardPage = (): void => {
    this.change(this.#before);
    this.returnTo("main");
  };

  readonly keepPage = (): void => this.returnTo("main");

  /** To everybody at once, with all that a lesson holds: that wants a question. */
  async toggleAudience(audience: ActivityLibraryAudience): Promise<void> {
    const { audiences = [] } = this.edited;
    if (audiences.includes(audience)) {
      this.change({ audiences: audiences.filter((other) => other !== audience) });
      return;
    }
    const isPublic = audience === ActivityLibraryAudience.KIVORA_CONTENT;
    const question = {
      title: "Are you sure you want to publish this lesson and all activities inside it?",
      message:
        "This lesson and all activities inside will be visible to all teachers in the Kivora Lessons Library.",
      ok: "Continue",
      tone: "DANGER" as const,
    };
    if (!isPublic || (await ask(question))) this.change({ audiences: [...audiences, audience] });
  }

  readonly save = async (): Promise<void> => {
    const params = { prompt_id: this.activity.prompt_id, ...this.#form() };
    const saved = await this.once(() => orTell(changeActivity(PATH, params)));
    if (!saved) return;
    void flash("Settings Updated", 2000);
    this.dialog.close(saved);
  };

  /** All of them, and which were changed here: the rest is as colleagues have left it, also within lists. */
  #form(): Record<string, string | undefined> {
    const { edited } = this;
    const { prompt, current_settings: before, available_audiences } = this.settings;
    const form = inWords(edited);
    const changed = Object.keys(changedFields(inWords(before), form));
    const former = LISTS.map((name) => [`former_${name}`, before[name]?.join(",") ?? ""]);
    const audiences = prompt.library_audiences?.objects ?? [];
    const { added, removed } = changedIds(audiences, edited.audiences ?? []);
    // Libraries that the person may not set are never removed.
    const isOwn = (audience: string) => (available_audiences.objects as string[]).includes(audience);
    return {
      ...form,
      ...(Object.fromEntries(former) as Record<string, string>),
      changed_fields: changed.join(","),
      add_audiences: added.join(","),
      remove_audiences: removed.filter(isOwn).join(","),
    };
  }
}

/** As the service takes them. An emptied one is an empty text. */
const inWords = (settings: EditedSettings): Partial<Record<string, string>> =>
  Object.fromEntries(Object.entries(settings).map(([name, value]) => [name, value?.toString() ?? ""]));
