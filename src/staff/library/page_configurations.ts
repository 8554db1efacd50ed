import { computed, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RecordList } from "../../core/records/account";
import { PUSH_CONFIRMATION, type LibraryEnvironment } from "../../core/records/library_approval";
import { LatestOnly } from "../../core/utils/latest_only";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";

const ROOT = "/api/admin/prompt_library";
const UPDATED_MS = 1500;
const PUSHED_MS = 2000;

export const ENVIRONMENT_LABELS: Record<LibraryEnvironment, string> = {
  prod: `Production (${new URL(buildSettings.publicUrl).host})`,
  beta: "Beta",
  dev_and_qa: "Latest",
  testing: "Testing (Feature Flag Enabled)",
};

/** The library's pages, as Kivora's editors write them. */
export class PageConfigurations {
  @observable accessor pageIds: readonly string[] = [];
  @observable accessor pageId = "";
  @observable accessor environment: LibraryEnvironment = "dev_and_qa";
  /** Nothing until it has come for this page and environment: only that may be saved. */
  @observable accessor text: string | undefined;
  @observable accessor isModified = false;
  readonly saving = new OneAtATime();
  /** As it was read. */
  #stored = "";
  readonly #loads = new LatestOnly();

  /** Answers what ends it. */
  start(): () => void {
    void this.#loadPages();
    const unguard = router.location.addLeaveGuard(({ isClosing, goOn }) => {
      if (!this.isModified) return true;
      if (!isClosing) {
        void this.#mayDrop().then((isSure) => isSure && goOn());
      }
      return false;
    });
    return () => {
      unguard();
      this.#loads.cancel();
    };
  }

  async #loadPages(): Promise<void> {
    const reply = await orTell(get<{ page_ids: RecordList<string> }>(`${ROOT}/get_page_ids`));
    const pageIds = reply?.page_ids.objects ?? [];
    runInAction(() => (this.pageIds = pageIds));
    if (pageIds[0]) await this.load(pageIds[0], "dev_and_qa");
  }

  async #mayDrop(): Promise<boolean> {
    const isSure =
      !this.isModified ||
      (await ask({
        title: "Leave without saving?",
        message: "Your changes to this page are not saved yet.",
        ok: "Leave",
        tone: "DANGER",
      }));
    if (isSure) runInAction(() => (this.isModified = false));
    return isSure;
  }

  readonly choose = async (pageId: string, environment: LibraryEnvironment): Promise<void> => {
    if (await this.#mayDrop()) await this.load(pageId, environment);
  };

  readonly load = async (page_id: string, environment: LibraryEnvironment): Promise<void> => {
    const isLatest = this.#loads.start();
    runInAction(() => {
      Object.assign(this, { pageId: page_id, environment, text: undefined, isModified: false });
    });
    const text = await orTell(readPage(page_id, environment));
    if (text === undefined || !isLatest()) return;
    this.#stored = text;
    runInAction(() => (this.text = text));
  };

  readonly edit = (text: string): void => {
    runInAction(() => {
      this.text = text;
      this.isModified = true;
    });
  };

  @computed get canSave(): boolean {
    return !this.saving.isBusy && this.text !== undefined;
  }

  /** To its own environment, or onwards to the next one. */
  readonly saveTo = async (environment: LibraryEnvironment): Promise<void> => {
    const { text, pageId } = this;
    if (!this.canSave || text === undefined) return;
    if (!isJson(text)) {
      await tell({
        title: "JSON Syntax Error",
        message: "Invalid config -- please check your json syntax.",
      });
      return;
    }
    const save = async () => {
      if (environment === this.environment && !(await this.#mayReplace())) return false;
      await post(`${ROOT}/set_configuration`, { page_id: pageId, environment, configuration_json: text });
      return true;
    };
    const isSaved = await this.saving.run(() => orTell(save()));
    if (!isSaved) return;
    await this.load(pageId, environment);
    await flash(`Activity Library Updated On ${ENVIRONMENT_LABELS[environment]}`, UPDATED_MS);
  };

  /** Two may work on the same page. */
  async #mayReplace(): Promise<boolean> {
    if ((await readPage(this.pageId, this.environment)) === this.#stored) return true;
    return ask({
      title: "Replace the changes of a colleague?",
      message: "Somebody has updated this page since you opened it.",
      ok: "Replace",
      tone: "DANGER",
    });
  }

  readonly push = async (): Promise<void> => {
    const question = { title: "Push Beta to Prod", ok: "Yes, Continue", tone: "DANGER" } as const;
    const isSure =
      (await ask({ ...question, message: "Have you tested all Activity Library changes on Beta?" })) &&
      (await ask({
        ...question,
        message: "Are you sure you want to push all Activity Library pages to all users right now?",
      }));
    if (!isSure) return;
    const push = async () => {
      await withSpinner("Pushing…", post(`${ROOT}/push_beta_to_prod`, { confirmation: PUSH_CONFIRMATION }));
      return true;
    };
    if (await this.saving.run(() => orTell(push())))
      await flash("Successfully Pushed Beta to Prod!", PUSHED_MS);
  };
}

async function readPage(page_id: string, environment: LibraryEnvironment): Promise<string> {
  const params = { page_id, environment };
  const reply = await get<{ configuration_json: unknown }>(`${ROOT}/get_configuration`, params);
  return JSON.stringify(reply.configuration_json, null, 8);
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
