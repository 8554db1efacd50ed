/*
 * Holds the state of a district's setup and moves it from step to step. The dialog reads the
 * observable fields and calls the methods; begin and connect send the requests and change the step
 * according to the outcome. A failure leaves or returns the user to the step where they can try
 * again, and then tells them. What gets registered is also written to districtDataService, so that
 * other views of the district agree with it.
 */
import { observable, runInAction } from "mobx";
import { createElement } from "react";
import { tellError } from "../../console/alerts/or_tell";
import { districtDataService } from "../../console/data/district_data_service";
import { ClientNetworkError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { DistrictInfo } from "../../core/records/school";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { choose } from "../../design/dialogs/ask";
import { copyText } from "../../design/dialogs/copy_text";
import { t } from "../../strings";

export type SetupStep = "intro" | "connect" | "connecting" | "connected";

const COPIED_MS = 2000;

/** Connects a district to its learning platform: the platform learns to know Kivora, then Kivora the platform. */
export class DistrictSetup {
  @observable accessor step: SetupStep = "intro";
  @observable accessor address = "";
  @observable accessor clientId = "";
  /** That Kivora stands in the platform's settings, too. */
  @observable accessor isConfirmed = false;
  /**
   * Set when connect refuses the address, and cleared by the next goTo, not by typing.
   */
  @observable accessor hasBadAddress = false;
  @observable accessor isCopied = false;
  /** As it was registered. */
  @observable accessor registeredId = "";
  /**
   * Its isBusy disables the button of the first step while the request of begin is under way.
   */
  readonly beginning = new OneAtATime();

  constructor(
    private readonly districtId: string,
    isConnected: boolean,
  ) {
    // A connected district skips the form. Its id is fetched without waiting, so registeredId is
    // empty at first.
    if (!isConnected) return;
    this.step = "connected";
    void this.#showRegistered();
  }

  /** The platform reads it from outside, wherever this page was opened. */
  get configUrl(): string {
    return `${buildSettings.publicUrl}/api/lti/config?district_id=${this.districtId}`;
  }

  get canConnect(): boolean {
    return Boolean(this.address && this.clientId && this.isConfirmed);
  }

  /**
   * The address and the client id survive a change of step, but the confirmation doesn't. After a
   * failed registration the form is still filled, and canConnect stays false until the box is
   * ticked again.
   */
  goTo = (step: SetupStep): void => {
    runInAction(() => Object.assign(this, { step, isConfirmed: false, hasBadAddress: false }));
  };

  begin = (): Promise<void> =>
    this.beginning.run(async () => {
      // The step changes only once the configuration exists; after an error the user is still at
      // "intro".
      try {
        await post("/api/lti/create_config", null, { query: { district_id: this.districtId } });
        this.goTo("connect");
      } catch (error) {
        await tellOr(error, "setupErrorState", ":district-setup-get-started-close-error-btn");
      }
    });

  write = (changes: Partial<Pick<DistrictSetup, "address" | "clientId" | "isConfirmed">>): void => {
    runInAction(() => Object.assign(this, changes));
  };

  copyUrl = async (): Promise<void> => {
    if (!(await copyText(this.configUrl))) return;
    this.isCopied = true;
    setTimeout(() => (this.isCopied = false), COPIED_MS);
  };

  connect = async (): Promise<void> => {
    // The step is checked as well, because it turns to "connecting" before the request leaves: a
    // second call during it does nothing.
    if (!this.canConnect || this.step !== "connect") return;
    if (!isWebAddress(this.address)) {
      this.hasBadAddress = true;
      await tellProblem("urlErrorState", ":district-setup-close-btn");
      return;
    }
    this.goTo("connecting");
    try {
      const query = { district_id: this.districtId, client_id: this.clientId, domain_url: this.address };
      await post("/api/lti/register_district", null, { query });
    } catch (error) {
      this.goTo("connect");
      await tellOr(error, "connectionErrorState", ":district-setup-close-error-btn");
      return;
    }
    this.goTo("connected");
    // What was typed is shown at once, and the server's answer replaces it if one comes. Taking
    // the origin drops any path from the address; it can't throw, as isWebAddress has let the
    // address through.
    this.#show([`${new URL(this.address).origin}:::${this.clientId.trim()}`]);
    await this.#showRegistered();
  };

  async #showRegistered(): Promise<void> {
    const { districtId: district_id } = this;
    // A failed request counts as no answer: what is shown already stays, and nobody is told.
    const info = await get<DistrictInfo>("/api/district/info", { district_id }).catch(() => undefined);
    if (info?.lms_issuer_client_ids?.length) this.#show(info.lms_issuer_client_ids);
  }

  /** The dashboard behind follows. */
  #show(lms_issuer_client_ids: string[]): void {
    const [platform = ""] = lms_issuer_client_ids;
    // Entries join platform and client id with ":::", so "a:::42" gives "42". An entry without the
    // separator is shown whole.
    this.registeredId = platform.split(":::")[1] ?? platform;
    districtDataService.updateDistrictInfo(this.districtId, { lms_issuer_client_ids });
  }
}

function isWebAddress(text: string): boolean {
  // The order matters, since new URL throws on text that can't be parsed. The protocol includes
  // its colon; "mailto:" parses, but is refused.
  return URL.canParse(text) && /^https?:$/.test(new URL(text).protocol);
}

/** With the page on which it shows, for the count of presses. */
const PROBLEMS = {
  setupErrorState: "lmsLtiDistrictSetupPage",
  urlErrorState: "lmsConnectKivoraLtiPage",
  connectionErrorState: "lmsConnectKivoraLtiPage",
} as const;
type Problem = keyof typeof PROBLEMS;

/** What was typed isn't to blame for a lost connection. */
async function tellOr(error: unknown, problem: Problem, testId: string): Promise<void> {
  // A lost connection gets the general message, without the test id and without the count of
  // presses.
  if (error instanceof ClientNetworkError) await tellError(error);
  else await tellProblem(problem, testId);
}

async function tellProblem(problem: Problem, testId: string): Promise<void> {
  const text = t(`ltiIntegration:districtSetup.${problem}.message`);
  // False for the other two problems, which makes the message plain text instead of an element
  // with a sample in bold.
  const sample = problem === "urlErrorState" && t("ltiIntegration:districtSetup.urlErrorState.sampleUrl");
  const answer = await choose(
    {
      title: t(`ltiIntegration:districtSetup.${problem}.header`),
      message: sample
        ? createElement("span", {}, text, createElement("br"), createElement("b", {}, sample))
        : text,
    },
    { close: { text: t("ltiIntegration:districtSetup.closeBtn"), tone: "DANGER", testId } },
  );
  // An empty answer isn't counted as a press.
  if (answer) trackScreenEvent("districtSetupCloseClicked", PROBLEMS[problem]);
}
