/*
 * Holds the state behind the dialog that writes to other teachers: who is suggested, who is typed
 * in, who is chosen and which view is open. `load` fills the rows, the view changes them through
 * `select`, `selectAll` and `type`, and the computed values derive from the rows who will be
 * written to. `send` posts the chosen ones and closes the dialog with true, while `leave` and
 * `goOn` dismiss it. The `cta` decides both the wording and whether an activity or an invitation
 * goes out.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { get, post } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import { validateEmail } from "../../core/shared/validate_email";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { flash, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** Somebody who may hear of an activity: suggested by the service, or typed in. */
export interface Colleague {
  email: string;
  name?: string;
  first_name?: string;
  selected: boolean;
  isTyped?: boolean;
}

interface Suggestions {
  invite_list?: Colleague[];
  sender_name?: string;
  num_preselected?: number;
}

export interface ColleaguesInputs {
  /** Without one, colleagues are invited to try Kivora. */
  activity?: Activity;
  /** From where somebody comes, for the reports. */
  cta: string;
  /** The ids of those that have just got the activity. */
  sharedToClasses?: readonly string[];
  /** Staff see what somebody else would. */
  viewerId?: string;
  readOnlyMode?: boolean;
}

/**
 * May stand before a `cta`. The constructor cuts it off, so "MISSING_CTA::kva1" behaves as "kva1",
 * and `load` looks for it in the untouched input to report it.
 */
const MISSING = "MISSING_CTA::";
const FIELDS = 5;

/** Tells teachers of one's school about an activity, or about Kivora. */
export class Colleagues {
  readonly cta: string;
  /**
   * Only a new array is noticed here, not a push into the old one. Changes within a row are
   * noticed because each row is an observable object of its own.
   */
  @observableRef accessor colleagues: readonly Colleague[] | undefined;
  @observable accessor isChoosing: boolean;
  senderName: string | undefined;
  /**
   * Goes along with both sending and closing. It stays at zero until `load` has its reply.
   */
  #counts = { num_preselected: 0, num_suggestions: 0 };
  readonly #sending = new OneAtATime();

  constructor(
    readonly inputs: ColleaguesInputs,
    private readonly dialog: OpenDialog<boolean>,
  ) {
    // Must come before the next line, since `onlyChooses` reads `this.cta`.
    this.cta = inputs.cta.replace(MISSING, "").trim();
    this.isChoosing = this.onlyChooses;
  }

  /** There is no summary to come back to. */
  get onlyChooses(): boolean {
    return this.cta === "kva1_explicit" || this.cta === "prompt-details";
  }

  get sendsActivity(): boolean {
    return this.onlyChooses || this.cta === "kva1";
  }

  /**
   * True for an explicit read-only mode, or when the viewer is somebody other than the person
   * signed in. It stops sending and the tracking in `#log`, but leaves choosing and typing
   * possible.
   */
  get #isReadOnly(): boolean {
    const { readOnlyMode, viewerId } = this.inputs;
    return readOnlyMode || (viewerId !== undefined && viewerId !== accountStore.personId);
  }

  async load(): Promise<void> {
    const { cta, inputs } = this;
    if (inputs.cta.includes(MISSING)) {
      const params = { event: "Missing CTA on client", cta };
      void get("/api/invite/teacher/log_interaction", params).catch(() => {});
    }
    this.#log("viewModal");
    const params = { view_as: inputs.viewerId, cta };
    const reply = await orTell(get<Suggestions>("/api/invite/teacher/activity/get_send_list", params));
    const { invite_list: suggested = [], sender_name, num_preselected = 0 } = reply ?? {};
    // `senderName` and the counts are plain fields that nobody observes. They have to be set
    // before `colleagues`, whose change is what makes the view render and read them.
    this.senderName = sender_name;
    this.#counts = { num_preselected, num_suggestions: suggested.length };
    // Fills up to five rows but leaves at least one to type in: 2 suggestions get 3 fields, 7 get
    // 1. Without suggestions, as after an empty reply, there are 6.
    const fields = suggested.length ? Math.max(FIELDS - suggested.length, 1) : FIELDS + 1;
    this.colleagues = [
      ...suggested.map((one) => observable(one)),
      ...Array.from({ length: fields }, newField),
    ];
  }

  /**
   * An address that isn't valid never counts, even if its row arrived selected. This list is what
   * gets sent, and the send button is disabled while it is empty.
   */
  @computed get selected(): readonly Colleague[] {
    return this.colleagues?.filter(({ selected, email }) => selected && validateEmail(email)) ?? [];
  }

  get suggested(): readonly Colleague[] {
    return this.colleagues?.filter(({ isTyped }) => !isTyped) ?? [];
  }

  /**
   * Rows without a valid address are passed over; otherwise the empty field at the end would keep
   * "Select All" from ever being ticked.
   */
  @computed get areAllSelected(): boolean {
    return this.colleagues?.every(({ selected, email }) => selected || !validateEmail(email)) ?? false;
  }

  selectAll(selected: boolean): void {
    // One action for the whole loop, so observers react once and not after each row. Typed rows
    // with a valid address are changed too.
    runInAction(() => {
      for (const one of this.colleagues ?? []) if (validateEmail(one.email)) one.selected = selected;
    });
  }

  select(colleague: Colleague, selected: boolean): void {
    colleague.selected = selected;
  }

  /** Whoever is typed in whole is chosen, and the next field appears. */
  type(colleague: Colleague, email: string): void {
    // Has to be read before the new address is written. Only the step from not valid to valid adds
    // a field; going from one valid address to another adds none.
    const wasValid = validateEmail(colleague.email);
    runInAction(() => {
      colleague.email = email;
      colleague.selected = validateEmail(email);
      if (colleague.selected && !wasValid) this.colleagues = [...this.colleagues!, newField()];
    });
  }

  /** "Ana, Ben, Chloe, and 2 other teachers at your school." */
  get recipients(): string {
    const { selected } = this;
    const named = selected.filter(({ name }) => name).slice(0, 3);
    // `first_name` goes first; without it the name is cut at its first space, so "Ana Maria"
    // becomes "Ana".
    const [first, second, third] = named.map(({ first_name, name }) => first_name || name!.split(" ")[0]);
    if (!first) return "0 teachers at your school.";
    if (!second) return first;
    if (!third) return `${first} and ${second}.`;
    const others = selected.length - 3;
    if (!others) return `${first}, ${second}, and ${third}.`;
    return `${first}, ${second}, ${third}, and ${others} other ${others === 1 ? "teacher" : "teachers"} at your school.`;
  }

  choose(isChoosing: boolean): void {
    this.#log("change");
    this.isChoosing = isChoosing;
  }

  readonly send = async (): Promise<void> => {
    // A second press while a request is under way does nothing, so the same invitations don't go
    // out twice.
    if (this.#isReadOnly || this.#sending.isBusy) return;
    this.#log("send");
    const { activity } = this.inputs;
    const params = {
      ...(activity && {
        prompt_id: activity.prompt_id,
        is_public_prompt: activity.author_id !== accountStore.personId,
      }),
      ...this.#counts,
      cta: this.cta,
      selected_teachers: JSON.stringify(this.selected),
    };
    const reply = await this.#sending.run(() =>
      orTell(withSpinner("Sending invites...", post("/api/invite/teacher/create", params))),
    );
    // Without a reply the dialog stays open with its choices kept, and sending can be tried again.
    if (!reply) return;
    await flash(this.sendsActivity ? "Activity Sent!" : "Invites Sent!", 3000);
    this.dialog.close(true);
  };

  /** To the class that has got the activity: that declines nothing. */
  readonly goOn = (): void => this.dialog.dismiss();

  /**
   * An arrow function, as the view passes it on by itself as a handler and `this` must still hold.
   */
  readonly leave = (): void => {
    this.#log("close");
    if (!this.#isReadOnly) {
      const params = { ...this.#counts, cta: this.cta };
      // Nobody waits for this record. A failure is swallowed, so it can't hold up the closing.
      void get("/api/invite/teacher/activity/log_close", params).catch(() => {});
    }
    this.dialog.dismiss();
  };

  #log(action: "send" | "close" | "change" | "viewModal"): void {
    if (this.#isReadOnly) return;
    const kind = this.sendsActivity ? "activity" : "generic";
    trackingService.trackCustomPageView(`/share/${kind}/${action}/${this.cta}`);
  }
}

/**
 * Each call makes a separate object, so typing in one empty field leaves the others alone.
 * `isTyped` keeps the row out of `suggested`.
 */
const newField = (): Colleague => observable({ email: "", selected: false, isTyped: true });
