/*
 * Gives staff two tools on one screen. The first loads an activity and opens the sharing dialog
 * for it, read-only, as a chosen viewer would get it. The second asks the service whether
 * invitations to an email address are paused and lists the answer below the forms. Both take a
 * wait function from their caller, through which the request goes and which may come back with
 * nothing.
 */
import { observable, observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { openShareWithTeachers } from "../../activities";
import { orTell } from "../../console/alerts/or_tell";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import type { InvitePause } from "../../core/records/library_approval";
import { Checkbox } from "../../design/core/checkbox";
import { dayjs } from "../../strings";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { staffSettings } from "../staff_settings";
import { TextBox, ToolForm, type Wait } from "../frame/tool_form";
import styles from "./library.module.css";

/** Shows what others are asked after they have assigned an activity, and whether they are asked. */
class ShareActivity extends ScreenController {
  /**
   * The address goes before the test values from the settings, which only fill the boxes.
   */
  @observable accessor promptId = this.route.params.promptId ?? staffSettings.tests.activity;
  @observable accessor viewerId = this.route.params.viewerId ?? staffSettings.tests.teacher;
  @observable accessor email = "";
  @observable accessor isCleared = false;
  /**
   * Replaced whole by each check, so only the reference is observed.
   */
  @observableRef accessor pause: InvitePause | undefined;

  override start(): void {
    // Opens at once only if the address names both; with one of them missing the boxes are filled
    // and wait for the button.
    if (this.route.params.promptId && this.route.params.viewerId) void this.view(orTell);
  }

  /**
   * The type parameter ties the value to the field, so isCleared takes a boolean and the others a
   * string.
   */
  set<Name extends "promptId" | "viewerId" | "email" | "isCleared">(name: Name, value: this[Name]): void {
    this[name] = value;
  }

  readonly view = async (wait: Wait): Promise<void> => {
    // Read before the request, so typing while it runs doesn't change for whom the dialog opens.
    const viewerId = this.viewerId.trim();
    const params = { prompt_id: this.promptId.trim() };
    const reply = await wait(get<{ prompt: Activity }>("/api/admin/tool/get_prompt", params));
    // The signal is looked at after the wait, because the dialog would otherwise open over
    // whatever follows an aborted screen.
    if (!reply || this.signal.aborted) return;
    openShareWithTeachers({ activity: reply.prompt, viewerId, cta: "kva1", readOnlyMode: true });
  };

  readonly check = async (wait: Wait): Promise<void> => {
    // Cleared first, so the result for an earlier address doesn't stand there while the next check
    // runs or after it fails.
    this.pause = undefined;
    // An unticked box gives undefined instead of false. A ticked one makes this check also ask for
    // the suppression to be cleared.
    const params = { email: this.email.trim(), clear_suppression: this.isCleared || undefined };
    const pause = await wait(get<InvitePause>("/api/admin/check_promo_suppression", params));
    // Undefined when the wait brought nothing, which keeps the results hidden.
    this.pause = pause;
  };
}

type Props = { controller: ShareActivity };

const ShareActivityScreen = observer(function ShareActivityScreen({ controller }: Props) {
  const { promptId, viewerId, email, isCleared, pause } = controller;
  return (
    <StaffPage>
      <div className={styles.share}>
        <h1 className={styles.heading}>View Share Prompt Modal</h1>
        <p>
          Pass in a prompt ID and a person ID to see what the 'Share Activity' modal will look like for that
          user & prompt.
        </p>
        <ToolForm
          button="View Activity Share Modal"
          isReady={Boolean(promptId.trim() && viewerId.trim())}
          run={controller.view}
        >
          <TextBox label="Prompt Id" value={promptId} onChange={(id) => controller.set("promptId", id)} />
          <TextBox label="Viewer Id" value={viewerId} onChange={(id) => controller.set("viewerId", id)} />
        </ToolForm>
        <ToolForm button="Check Suppression" isReady={Boolean(email.trim())} run={controller.check}>
          <TextBox label="Email Address" value={email} onChange={(typed) => controller.set("email", typed)} />
          <Checkbox
            label="Clear Suppression"
            checked={isCleared}
            onChange={(_, isOn) => controller.set("isCleared", isOn)}
          />
        </ToolForm>
        {pause && <Pause pause={pause} />}
      </div>
    </StaffPage>
  );
});

/**
 * Takes seconds since 1970, not milliseconds: 86400 is one day after the start. Null and 0 both
 * give an empty text.
 */
const dateOf = (seconds: number | null) => (seconds ? dayjs.unix(seconds).format("LLL") : "");

type Line = [words: string, value: string | number | boolean];

/** Until when and why, where somebody isn't asked. */
const pauseLines = (what: string, isPaused: boolean, until: number | null, declined: number): Line[] => [
  [`${what} suppressed`, isPaused],
  ...(isPaused
    ? ([
        [`${what} suppressed until`, dateOf(until)],
        [`${what} consecutive decline count`, declined],
      ] satisfies Line[])
    : []),
];

function Pause({ pause }: { pause: InvitePause }) {
  // Each kind of invitation adds one line, or three while it is paused, and the two banners add
  // one each. With item approval paused and sharing not, that makes 3 + 1 + 2 = 6 lines. The words
  // serve as React keys, so they have to differ from line to line.
  const lines: Line[] = [
    ...pauseLines(
      "Item approval",
      pause.is_item_suppressed,
      pause.item_approval_suppressed_until,
      pause.item_approval_decline_count,
    ),
    ...pauseLines(
      "Share activity",
      pause.is_activity_suppressed,
      pause.activity_suppressed_until,
      pause.activity_decline_count,
    ),
    ["Feed Banner suppressed until", dateOf(pause.banner_suppressed_until)],
    ["School Selection Banner suppressed until", dateOf(pause.school_selection_banner_suppressed)],
  ];
  return (
    <section aria-live="polite">
      <h2 className={styles.heading}>Suppression Results:</h2>
      <ul className={styles.facts}>
        {lines.map(([words, value]) => (
          <li key={words}>
            {words}: {String(value)}
          </li>
        ))}
      </ul>
    </section>
  );
}

export default defineScreen(ShareActivity, ShareActivityScreen, { frame: staffFrame() });
