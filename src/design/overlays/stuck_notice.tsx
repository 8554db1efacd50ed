import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { stuck } from "../../core/api/stuck";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { isFileComing } from "../../core/utils/save_file";
import { useText } from "../../strings";
import { Snackbar } from "../core/snackbar";
import { dialogStack } from "../dialogs/open_dialog";

/** Long enough to be read, in milliseconds. */
const GOOD_NEWS_MS = 4000;

/** Tells quietly that what people have sent is stuck on a lost line, and when it has arrived, wherever they are by then. */
export const StuckNotice = observer(function StuckNotice() {
  const t = useText();
  const isOnline = useOnlineStatus();
  useEffect(lockStuckWords, []);
  useEffect(keepTabWhileSending, []);
  // Once the line is back, a film still takes its time.
  const isStuck = stuck.count > 0;
  return (
    <Snackbar
      key={String(isStuck)}
      open={isStuck ? !isOnline : stuck.hasArrived}
      // Below, people write.
      anchorOrigin={{ vertical: "top", horizontal: "center" }}
      message={t(isStuck ? "common:stuck" : "common:hasArrived")}
      autoHideDuration={isStuck ? undefined : GOOD_NEWS_MS}
      onClose={() => isStuck || (stuck.hasArrived = false)}
      testId=":stuck-notice"
      // Also where the page has gone with its sign-in, and only waits for this.
      style={{ visibility: "visible" }}
    />
  );
});

/** What is on its way goes out again and again, but only as long as the page lasts. Within it everybody may go on. */
function keepTabWhileSending(): () => void {
  const ask = (event: Event) => isFileComing() || event.preventDefault();
  const letGo = () => window.removeEventListener("beforeunload", ask);
  const stop = reaction(
    () => stuck.count > 0 || dialogStack.isBusy,
    (isSending) => (isSending ? window.addEventListener("beforeunload", ask) : letGo()),
  );
  return () => {
    stop();
    letGo();
  };
}

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Words that are stuck can't be changed unnoticed: the fields around a busy button rest until it has ended. */
function lockStuckWords(): () => void {
  let locked: Field[] = [];
  const unlock = () => {
    for (const field of locked) field.readOnly = false;
    locked = [];
  };
  const lockAnew = (count: number) => {
    unlock();
    if (!count) return;
    const places = [...document.querySelectorAll("[aria-busy=true]")].map((busy) =>
      busy.closest("form, dialog, [role=dialog]"),
    );
    const fields = places.flatMap((place) => [...(place?.querySelectorAll<Field>("input, textarea") ?? [])]);
    locked = fields.filter((field) => !field.readOnly);
    for (const field of locked) field.readOnly = true;
  };
  // Once its button has heard of it, too.
  const stop = reaction(() => stuck.count, lockAnew, { delay: 100 });
  // In a field that rests the space bar would scroll the page away.
  const keepPlace = (event: KeyboardEvent) => {
    if (event.key === " " && locked.includes(event.target as Field)) event.preventDefault();
  };
  document.addEventListener("keydown", keepPlace);
  return () => {
    stop();
    unlock();
    document.removeEventListener("keydown", keepPlace);
  };
}
