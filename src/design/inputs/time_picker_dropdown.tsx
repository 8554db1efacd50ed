/*
 * Lets someone set a time of day, through a select on touch devices and through a text field with
 * suggestions elsewhere. Both forms report through the same `change`, which tracks how the time
 * was set and then passes it to `onChange`. The text field keeps its words apart from the caller's
 * `time`: typing alters only the words, and a time goes out on blur, on Enter or on a pick from
 * the list.
 */
import { Autocomplete } from "@base-ui/react/autocomplete";
import { useContext, useId, useRef, useState } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { useText } from "../../strings";
import { joinClasses } from "../core/join_classes";
import { Select } from "../core/select";
import { FieldFrame } from "../core/text_field";
import fieldStyles from "../core/text_field.module.css";
import { TimeClock } from "../icons/time_clock";
import { OverlayContainer } from "../overlays/modal";
import popupStyles from "../core/popover.module.css";
import styles from "./time_picker_dropdown.module.css";
import {
  isValidTime,
  minuteOfDay,
  offeredTimes,
  parseTime,
  timeProperties,
  toEntry,
  withCurrentTime,
  type TimeEntry,
} from "./time_values";

interface TimePickerDropdownProps {
  time: Date | null | undefined;
  /** A time of today. It may be invalid: someone typed what is no time. */
  onChange: (time: Date) => void;
  /** Minutes between the offered times. */
  timeIncrement: number;
  minTime?: Date | null;
  /** Begins the names of the tracked events. */
  trackingPrefix: string;
  disabled?: boolean;
  showTimeIcon?: boolean;
  testId?: string;
  className?: string;
}

/** Fingers choose from a list; with a keyboard one may also type, in many ways. */
export function TimePickerDropdown(props: TimePickerDropdownProps) {
  const { trackingPrefix, onChange } = props;
  const t = useText();
  const { trackEvent } = useEventTracking();
  const change = (way: "Picker" | "Typing", time: Date) => {
    trackEvent(`${trackingPrefix}ChangedBy${way}`, timeProperties(time));
    onChange(time);
  };
  const Form = deviceInfo.isTouchEnabled ? TimeList : TimeField;
  return <Form {...props} label={t("messaging:scheduledMessages.create.timePlaceholder")} change={change} />;
}

interface FormProps extends TimePickerDropdownProps {
  label: string;
  change: (way: "Picker" | "Typing", time: Date) => void;
}

function TimeList({ time, change, timeIncrement, minTime, label, ...props }: FormProps) {
  // The select finds its value by text, so the entries need one for the current time even where
  // that falls between the steps, like 3:10 with steps of 30 minutes.
  const entries = withCurrentTime(offeredTimes(timeIncrement, minTime), time);
  // A time before `minTime` shows as the placeholder, just as a missing or invalid one does.
  const hasPassed = minTime && time && time < minTime;
  return (
    <Select
      value={!time || hasPassed || !isValidTime(time) ? "" : toEntry(time).text}
      placeholder={label}
      aria-label={label}
      options={entries.map(({ text }) => ({ value: text, label: text }))}
      onChange={(text) => change("Picker", entries.find((entry) => entry.text === text)!.time)}
      fullWidth
      disabled={props.disabled}
      testId={props.testId}
      className={props.className}
    />
  );
}

function TimeField({ time, change, timeIncrement, minTime, label, ...props }: FormProps) {
  const container = useContext(OverlayContainer);
  const id = useId();
  const field = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [isTyped, setTyped] = useState(false);
  /** What stands in the field, and the time that it means where our own words stand there. */
  const [shown, setShown] = useState<TimeEntry | string>(() =>
    time && isValidTime(time) ? toEntry(time) : "",
  );
  // The caller's last `time` in milliseconds, since a new Date object for the same moment is no
  // change.
  const [given, setGiven] = useState(time?.getTime());
  // An invalid time equals nothing, not even itself.
  if (!Object.is(given, time?.getTime())) {
    // Setting state while rendering makes React render again at once. `given` has to catch up
    // here, or that would go on without end.
    setGiven(time?.getTime());
    // A missing or invalid time leaves the words alone, so unreadable typing isn't wiped out when
    // the caller hands its result back.
    if (time && isValidTime(time)) setShown(toEntry(time));
  }

  const entries = offeredTimes(timeIncrement, minTime);
  const text = typeof shown === "string" ? shown : shown.text;
  // An entry brings its own time, because its words can't be read back in every language. Only
  // typed text is parsed.
  const meant = typeof shown === "string" ? parseTime(shown) : shown.time;
  const isSelected = (entry: TimeEntry) =>
    isValidTime(meant) && minuteOfDay(entry.time) === minuteOfDay(meant);

  const pick = (entry: TimeEntry) => {
    setShown(entry);
    // Otherwise the blur that follows would report the picked time once more, as typed.
    setTyped(false);
    change("Picker", entry.time);
  };
  // Readable text takes our own form, so "1530" becomes "오후 3:30" in Korean, while unreadable text
  // stays as typed. After typing, the time is reported even if it is invalid. `isTyped` lasts
  // until a pick, so Enter and the blur after it each report.
  const leave = () => {
    if (isValidTime(meant)) setShown(toEntry(meant));
    if (isTyped) change("Typing", meant);
  };

  return (
    <Autocomplete.Root
      items={entries}
      itemToStringValue={(entry: TimeEntry) => entry.text}
      mode="none"
      value={text}
      open={isOpen}
      onOpenChange={setOpen}
      onValueChange={(next, { reason }) => {
        // Only typing and clearing count here. A pressed item goes through `pick`, which stores
        // the whole entry; a bare string would lose its time.
        if (reason !== "input-change" && reason !== "input-clear") return;
        setShown(next);
        setTyped(true);
      }}
      disabled={props.disabled}
    >
      <div ref={field} className={props.className}>
        <FieldFrame
          id={id}
          fullWidth
          disabled={props.disabled}
          startAdornment={props.showTimeIcon && <TimeClock size={20} />}
        >
          <Autocomplete.Input
            id={id}
            aria-label={label}
            placeholder={label}
            data-testid={props.testId}
            className={fieldStyles.input}
            onFocus={() => setOpen(true)}
            // It keeps the focus when the list has closed.
            onClick={() => setOpen(true)}
            onBlur={leave}
            onKeyDown={({ key, currentTarget }) => {
              // Whoever has gone into the list takes a time from there.
              if (key !== "Enter" || currentTarget.ariaActiveDescendantElement) return;
              // Enter doesn't take the focus away, so no blur comes to finish the typing.
              setOpen(false);
              leave();
            }}
          />
        </FieldFrame>
      </div>
      <Autocomplete.Portal container={container}>
        <Autocomplete.Positioner
          anchor={field}
          sideOffset={6}
          className={popupStyles.positioner}
          data-overlay=""
        >
          <Autocomplete.Popup className={joinClasses(popupStyles.popup, styles.popup)} data-overlay="">
            <Autocomplete.List>
              {(entry: TimeEntry) => (
                <Autocomplete.Item
                  key={entry.text}
                  value={entry}
                  ref={isSelected(entry) ? scrollIntoList : undefined}
                  className={joinClasses(styles.time, isSelected(entry) && styles.selected)}
                  onClick={() => pick(entry)}
                >
                  {entry.text}
                </Autocomplete.Item>
              )}
            </Autocomplete.List>
          </Autocomplete.Popup>
        </Autocomplete.Positioner>
      </Autocomplete.Portal>
    </Autocomplete.Root>
  );
}

/** Only the list: the page around it stays where it is. */
function scrollIntoList(item: HTMLElement | null): void {
  // As a ref this is called when the selected item appears or another becomes selected, and with
  // null when one goes. Being the same function in each render, it doesn't undo someone's
  // scrolling.
  const list = item?.closest<HTMLElement>(`.${popupStyles.popup}`);
  // Puts the top of the item at half the height: at 400 in a list 200 high, it scrolls to 300.
  // Near the start the result is negative, which the browser takes as 0.
  if (item && list) list.scrollTop = item.offsetTop - list.clientHeight / 2;
}
