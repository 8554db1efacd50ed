import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ExitButton } from "../../console/elements/exit_button";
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
import { changePost } from "../records/change_post";
import type { Post } from "../records/posts";
import styles from "./post_date.module.css";

const EARLIEST = new Date(2010, 0, 1);
const TIME = "HH:mm";

/** The day and the time under which a post is filed. */
class DateSelectorController {
  /** With the seconds that the post has. */
  @observable accessor date: Date;
  readonly saving = new OneAtATime();
  readonly latest = new Date();

  constructor(
    private readonly item: Post,
    private readonly dialog: OpenDialog,
  ) {
    this.date = new Date(item.create_date * 1000);
  }

  readonly setDay = (day: Date): void => {
    const { date } = this;
    runInAction(() => {
      this.date = new Date(date);
      this.date.setFullYear(day.getFullYear(), day.getMonth(), day.getDate());
    });
  };

  /** An emptied field leaves the time as it is. */
  readonly setTime = (text: string): void => {
    const time = dayjs(text, TIME);
    if (!time.isValid()) return;
    runInAction(() => (this.date = dayjs(this.date).hour(time.hour()).minute(time.minute()).toDate()));
  };

  readonly editDate = async (): Promise<void> => {
    const { item, date, dialog } = this;
    const params = {
      class_id: item.class_id,
      create_date: Math.floor(date.getTime() / 1000),
      user_id: accountStore.personId,
    };
    const isDone = await this.saving.run(() =>
      orTell(changePost(item, "/api/item/update_create_date", params)),
    );
    if (isDone) dialog.close();
  };
}

interface PostDateProps {
  item: Post;
  dialog: OpenDialog;
}

export default observer(function PostDate({ item, dialog }: PostDateProps) {
  const [controller] = useState(() => new DateSelectorController(item, dialog));
  const { date, saving, latest } = controller;
  return (
    <>
      <ModalHeader
        title="Edit Date"
        endButton={<CheckButton disabled={saving.isBusy} onClick={() => void controller.editDate()} />}
      >
        <ExitButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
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
