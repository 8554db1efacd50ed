/*
 * Shows a calendar and a time field for a post's date and saves what was picked. The controller
 * keeps the picked day and time apart from the post and lays them over its date whenever that is
 * read. Saving therefore reloads the post first and works out the date afterwards, so that a part
 * not picked here follows the newest state. The dialog closes once the save succeeds.
 */
import type { Dayjs } from "dayjs";
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { isLineLost } from "../../core/api/api_error";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Calendar } from "../../design/inputs/calendar";
import { dayjs } from "../../strings";
import { Waiting } from "../making/waiting";
import { movePost } from "../records/change_post";
import { reloadItem } from "../records/load_item";
import type { Post } from "../records/posts";
import styles from "./post_date.module.css";

const EARLIEST = new Date(2010, 0, 1);
const TIME = "HH:mm";
const PATH = "/api/item/update_create_date";

/** The day and the time under which a post is filed. */
class DateSelectorController {
  /** What was chosen here. All else of the date is as colleagues have left it. */
  @observableRef accessor chosen: { day?: Date; time?: Dayjs } = {};
  readonly saving = new OneAtATime();
  /**
   * Fixed when the dialog opens, so the calendar's limit doesn't move while it is in use.
   */
  readonly latest = new Date();

  constructor(
    private readonly item: Post,
    private readonly dialog: OpenDialog,
  ) {}

  /** With the seconds that the post has. */
  get date(): Date {
    const { day, time } = this.chosen;
    // create_date counts seconds, while Date takes milliseconds.
    const date = new Date(this.item.create_date * 1000);
    // Year, month and day are set in one call. Going from 31 January to 15 February in separate
    // steps, the month alone would give 31 February, which rolls over into March.
    if (day) date.setFullYear(day.getFullYear(), day.getMonth(), day.getDate());
    // Seconds aren't passed, so they stay: 14:05:37 with 09:30 picked becomes 09:30:37.
    if (time) date.setHours(time.hour(), time.minute());
    return date;
  }

  readonly setDay = (day: Date): void => {
    // A new object each time, because observableRef notices a replaced value and not a change
    // inside it.
    this.chosen = { ...this.chosen, day };
  };

  /** An emptied field leaves the time as it is. */
  readonly setTime = (text: string): void => {
    const time = dayjs(text, TIME);
    if (time.isValid()) this.chosen = { ...this.chosen, time };
  };

  readonly editDate = async (): Promise<void> => {
    if (await this.saving.run(() => orTell(this.#save()))) this.dialog.close();
  };

  async #save(): Promise<unknown> {
    const { item } = this;
    // On a lost line it goes out as soon as it can, from the date that is known here.
    await reloadItem(item).catch((error: unknown) => {
      // Any other error is thrown on to orTell in editDate, and the date isn't sent.
      if (!isLineLost(error)) throw error;
    });
    // The date has to be read after the reload. If just the time 09:30 was picked and a colleague
    // has meanwhile moved the post to 3 May, 3 May at 09:30 is sent.
    return movePost(item, PATH, fieldsOf(item, this.date.getTime() / 1000));
  }
}

/**
 * Takes the date in seconds and cuts off a fraction, so a whole number is sent.
 */
const fieldsOf = ({ class_id }: Post, date: number) => ({
  class_id,
  create_date: Math.floor(date),
  user_id: accountStore.personId,
});

interface PostDateProps {
  item: Post;
  dialog: OpenDialog;
}

export default observer(function PostDate({ item, dialog }: PostDateProps) {
  // The controller is made on the first render and kept, so a different item passed later wouldn't
  // reach it.
  const [controller] = useState(() => new DateSelectorController(item, dialog));
  const { date, saving, latest } = controller;
  return (
    <>
      <ModalHeader
        title="Edit Date"
        endButton={<CheckButton disabled={saving.isBusy} onClick={() => void controller.editDate()} />}
      />
      <DialogContent className={styles.content}>
        {saving.isBusy ? (
          <Waiting />
        ) : (
          <>
            <Calendar value={date} minDate={EARLIEST} maxDate={latest} onPick={controller.setDay} />
            <TextField
              type="time"
              aria-label="Time"
              value={dayjs(date).format(TIME)}
              onChange={({ target }) => controller.setTime(target.value)}
            />
          </>
        )}
      </DialogContent>
    </>
  );
});
