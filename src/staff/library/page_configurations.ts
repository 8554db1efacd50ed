import { computed, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RecordList } from "../../core/records/account";
import { PUSH_CONFIRMATION, type LibraryEnvironment } from "../../core/records/library_approval";
import { LatestOnly } from "../../core/utils/latest_only";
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
  @observable accessor isBusy = false;
  readonly #loads = new LatestOnly();

  /** Answers what ends it. */
  start(): () => void {
    void this.#loadPages();
    const unguard = router.location.addLeaveGuard(({ path, search, isClosing }) => {
      if (!this.isModified) return true;
      if (!isClosing) {
        void this.#mayDrop().then(
          (isSure) => isSure && router.location.setPath(path).setSearch({ ...search }),
        );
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
        ...{ ok: "Leave", tone: "DANGER" },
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
    const reply = await orTell(
      get<{ configuration_json: unknown }>(`${ROOT}/get_configuration`, { page_id, environment }),
    );
    if (!reply || !isLatest()) return;
    runInAction(() => (this.text = JSON.stringify(reply.configuration_json, null, 8)));
  };

  readonly edit = (text: string): void => {
    runInAction(() => {
      this.text = text;
      this.isModified = true;
    });
  };

  @computed get canSave(): boolean {
    return !this.isBusy && this.text !== undefined;
  }

  /** To its own environment, or onwards to the next one. */
  readonly saveTo = async (environment: LibraryEnvironment): Promise<void> => {
    const { text, pageId } = this;
    if (!this.canSave || text === undefined) return;
    if (!isJson(text)) {
      await tell({
        ...{ title: "JSON Syntax Error", message: "Invalid config -- please check your json syntax." },
      });
      return;
    }
    const params = { page_id: pageId, environment, configuration_json: text };
    if (!(await this.#send(post(`${ROOT}/set_configuration`, params)))) return;
    await this.load(pageId, environment);
    await flash(`Activity Library Updated On ${ENVIRONMENT_LABELS[environment]}`, UPDATED_MS);
  };

  readonly push = async (): Promise<void> => {
    const question = { title: "Push Beta to Prod", ok: "Yes, Continue", tone: "DANGER" } as const;
    const isSure =
      (await ask({ ...question, message: "Have you tested all Activity Library changes on Beta?" })) &&
      (await ask({
        ...question,
        message: "Are you sure you want to push all Activity Library pages to all users right now?",
      }));
    if (!isSure) return;
    const request = post(`${ROOT}/push_beta_to_prod`, { confirmation: PUSH_CONFIRMATION });
    if (await this.#send(withSpinner("Pushing…", request))) {
      await flash("Successfully Pushed Beta to Prod!", PUSHED_MS);
    }
  };

  async #send(request: Promise<unknown>): Promise<boolean> {
    runInAction(() => (this.isBusy = true));
    const isDone = await orTell(request.then(() => true));
    runInAction(() => (this.isBusy = false));
    return isDone ?? false;
  }
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
