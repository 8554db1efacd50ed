/*
 * Holds the state of the page editor: which page is open in which environment, its text as read,
 * and the text as changed. Loading the ids opens the first page, and later choices and finished
 * saves go through the same private opening step, which drops the changed text. A save checks the
 * syntax, compares with the service where needed, posts, and then reads the page again. Saves and
 * the push to production share one busy state.
 */
import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { askWhile } from "../../console/navigation/leave_question";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RecordList } from "../../core/records/account";
import { PUSH_CONFIRMATION, type LibraryEnvironment } from "../../core/records/library_approval";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, flash, tell, withSpinner } from "../../design/dialogs/ask";
import { askToLeave } from "../../design/dialogs/ask_to_leave";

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
  readonly pageIds = new Loaded(() => this.#loadIds(), { whenNeeded: true });
  @observable accessor pageId = "";
  @observable accessor environment: LibraryEnvironment = "dev_and_qa";
  /** The page as it was read. */
  @observableRef accessor stored: Loaded<string> | undefined;
  /** As it reads now, once somebody has changed it. */
  @observable accessor edited: string | undefined;
  /**
   * Shared by saveTo and push, so canSave is false while either of them runs.
   */
  readonly saving = new OneAtATime();

  /** Answers what ends it. */
  start(): () => void {
    void this.pageIds.ensure();
    return askWhile(() => this.isModified);
  }

  /** The first page opens with them. */
  async #loadIds(): Promise<readonly string[]> {
    const { page_ids } = await get<{ page_ids: RecordList<string> }>(`${ROOT}/get_page_ids`);
    const [first] = page_ids.objects;
    // Not awaited, so the ids don't wait for the page's text. With an empty list nothing opens and
    // pageId stays "".
    if (first) void this.#open(first, "dev_and_qa");
    return page_ids.objects;
  }

  #open(pageId: string, environment: LibraryEnvironment): Promise<unknown> {
    // Each opening gets its own Loaded, so a late reply for an earlier page ends up in an object
    // that is no longer shown.
    const stored = new Loaded(() => readPage(pageId, environment));
    // One action, so observers don't see the new page's id beside the old page's text.
    runInAction(() => Object.assign(this, { pageId, environment, stored, edited: undefined }));
    return stored.ensure();
  }

  readonly choose = async (pageId: string, environment: LibraryEnvironment): Promise<void> => {
    // An unmodified page changes without a question; a refusal leaves page, environment and text
    // as they were.
    if (!this.isModified || (await askToLeave())) await this.#open(pageId, environment);
  };

  readonly edit = (text: string): void => {
    this.edited = text;
  };

  /** Nothing until it has come for this page and environment: only that may be saved. */
  get text(): string | undefined {
    // An emptied field is "" and still counts as the text; with || the stored version would come
    // back.
    return this.edited ?? this.stored?.value;
  }

  get isModified(): boolean {
    // Typing the original text again still counts as a change, as nothing is compared here.
    return this.edited !== undefined;
  }

  get canSave(): boolean {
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
      // Only the page's own environment is compared, because stored was read from there and says
      // nothing about another one.
      if (environment === this.environment && !(await this.#mayReplace())) return undefined;
      const params = { page_id: pageId, environment, configuration_json: text };
      return post(`${ROOT}/set_configuration`, params);
    };
    // A falsy result, such as after a declined replacement, ends here and keeps the edited text.
    if (!(await this.saving.run(() => orTell(save())))) return;
    // Moves to the environment just written: copying from "dev_and_qa" to "beta" leaves the editor
    // on "beta".
    await this.#open(pageId, environment);
    await flash(`Activity Library Updated On ${ENVIRONMENT_LABELS[environment]}`, UPDATED_MS);
  };

  /** Two may work on the same page. */
  async #mayReplace(): Promise<boolean> {
    const current = await readPage(this.pageId, this.environment);
    // Both sides were formatted by inLines, so spacing makes no difference, but a changed order of
    // keys does.
    if (this.stored?.value === current) return true;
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
    // A function, so that the request starts only once saving.run calls it, after both questions.
    const push = () => post(`${ROOT}/push_beta_to_prod`, { confirmation: PUSH_CONFIRMATION });
    if (await this.saving.run(() => orTell(withSpinner("Pushing…", push()))))
      await flash("Successfully Pushed Beta to Prod!", PUSHED_MS);
  };
}

async function readPage(page_id: string, environment: LibraryEnvironment): Promise<string> {
  const params = { page_id, environment };
  const reply = await get<{ configuration_json: unknown }>(`${ROOT}/get_configuration`, params);
  return inLines(reply.configuration_json);
}

/**
 * {"title":"Games"} becomes three lines, the middle one indented by eight spaces.
 */
const inLines = (configuration: unknown): string => JSON.stringify(configuration, null, 8);

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
