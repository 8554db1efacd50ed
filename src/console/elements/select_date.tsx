import { useEffect, useRef, useState } from "react";
import { Radio, RadioGroup } from "../../design/core/radio";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { TimePickerDropdown } from "../../design/inputs/time_picker_dropdown";
import { dayjs, today } from "../../strings";
import { DATE_PICKER_MAX_DATE } from "../constants/limits";
import styles from "./select_date.module.css";

const TEXTS = {
  question: "When will this activity be assigned to students?",
  now: "Assign Immediately",
  later: "Assign on a specific date and time",
  date: "Date:",
  time: "Time:",
};

interface SelectDateProps {
  texts?: typeof TEXTS;
  /** Until somebody wants to assign it later. */
  hidesPickers?: boolean;
  /** Of the chosen day, while nobody types there. */
  dayFormat?: string;
  /** In seconds, like what it reports. */
  startingUnixTimeStamp?: number | null;
  /** Gets what is chosen, also once at the start. */
  onUpdateTimestamp: (updatedUnixTimestamp: StartTime) => void;
}

/** When to assign an activity: in seconds, "" for at once, nothing while no date stands in the field, or none that can be read. */
export type StartTime = number | "" | undefined;

const inSeconds = (date: Date) => Math.floor(date.getTime() / 1000);

/** Lets a teacher assign an activity now or later. */
export function SelectDate({
  texts = TEXTS,
  hidesPickers,
  dayFormat = "MMM DD",
  startingUnixTimeStamp,
  onUpdateTimestamp,
}: SelectDateProps) {
  const [earliest] = useState(() => new Date());
  const [date, setDate] = useState(() =>
    startingUnixTimeStamp ? new Date(startingUnixTimeStamp * 1000) : earliest,
  );
  const [isLater, setLater] = useState(date > earliest);
  const [isTyping, setTyping] = useState(false);
  const [hasDay, setHasDay] = useState(true);
  const [unreadTimes, setUnreadTimes] = useState(0);

  const report = useRef(onUpdateTimestamp);
  useEffect(() => {
    report.current = onUpdateTimestamp;
  });
  useEffect(() => {
    const time = inSeconds(date);
    if (isLater && !hasDay) report.current(undefined);
    else report.current(isLater && time > inSeconds(new Date()) ? time : "");
  }, [date, isLater, hasDay]);

  const choose = (day: Date, time: Date) => {
    setLater(true);
    setDate(dayjs(day).hour(time.getHours()).minute(time.getMinutes()).toDate());
  };
  return (
    <RadioGroup
      label={texts.question}
      value={isLater ? "later" : "now"}
      onChange={(choice) => setLater(choice === "later")}
    >
      <Radio value="now" label={texts.now} />
      <Radio value="later" label={texts.later} />
      {/* eslint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- whoever opens a picker wants the second choice */}
      <div className={styles.pickers} hidden={hidesPickers && !isLater} onClick={() => setLater(true)}>
        <div
          onFocus={() => setTyping(true)}
          onBlur={({ currentTarget, relatedTarget }) => setTyping(currentTarget.contains(relatedTarget))}
        >
          <KeyboardDatePicker
            label={texts.date}
            value={hasDay ? date : null}
            // Only who changes it needs the year.
            format={isTyping ? "L" : dayFormat}
            minDate={earliest}
            maxDate={DATE_PICKER_MAX_DATE}
            onChange={(day) => {
              setHasDay(day !== null);
              if (day) choose(day, date);
              else setLater(true);
            }}
          />
        </div>
        <div>
          <span className={styles.label}>{texts.time}</span>
          <TimePickerDropdown
            // What is no time gives way to the one that still holds.
            key={unreadTimes}
            time={date}
            timeIncrement={15}
            minTime={dayjs(date).isSame(today(), "day") ? earliest : undefined}
            trackingPrefix="assignTime"
            onChange={(time) =>
              Number.isNaN(time.getTime()) ? setUnreadTimes(unreadTimes + 1) : choose(date, time)
            }
          />
        </div>
      </div>
    </RadioGroup>
  );
}
