import { useEffect, useId, useRef, useState } from "react";
import { dayjs, inOwnOrder, useText } from "../../strings";
import { IconButton } from "../core/icon_button";
import { joinClasses } from "../core/join_classes";
import { Popover } from "../core/popover";
import { FieldFrame, TextField, type FieldProps } from "../core/text_field";
import fieldStyles from "../core/text_field.module.css";
import { Calendar as CalendarIcon } from "../icons/calendar";
import { Calendar } from "./calendar";
import styles from "./date_pickers.module.css";
import { withLatinDigits } from "./latin_digits";

const MONTHS = dayjs.Ls.en!.months!.map((name) => name.toLowerCase());

interface DateLimits {
  minDate?: Date | null;
  maxDate?: Date | null;
  disablePast?: boolean;
  disableFuture?: boolean;
}

interface DatePickerProps extends FieldProps, DateLimits {
  value: Date | null | undefined;
  /** The picked day, with the time of day that the value had; nothing when the field is emptied. */
  onChange: (date: Date | null) => void;
  onClose?: () => void;
  /** Like "L" or "MMMM D": forms of the language, or a pattern. */
  format?: string;
  /** The month that shows while there is no value. */
  initialFocusedDate?: Date | null;
  disabled?: boolean;
}

/** A field that shows a date and opens a calendar. */
export function DatePicker(props: DatePickerProps & { emptyLabel?: string }) {
  const { value, format = "L", emptyLabel, disabled, testId, label, inputClassName } = props;
  const id = useId();
  const [anchor, setAnchor] = useState<Element | null>(null);
  const text = value ? dayjs(value).format(format) : emptyLabel;
  return (
    <>
      <FieldFrame
        {...fieldProps(props)}
        id={id}
        disabled={disabled}
        endAdornment={props.endAdornment ?? <CalendarIcon size={20} className={styles.icon} />}
      >
        <button
          type="button"
          id={id}
          disabled={disabled}
          aria-haspopup="dialog"
          aria-describedby={label ? `${id}-date` : undefined}
          data-testid={testId}
          className={joinClasses(fieldStyles.input, styles.button, !value && styles.empty, inputClassName)}
          onClick={(event) => setAnchor(event.currentTarget.parentElement)}
        >
          {/* The label is the button's name: its own words are read after it. */}
          <span id={`${id}-date`}>{text}</span>
        </button>
      </FieldFrame>
      <CalendarPopover {...props} anchor={anchor} close={() => setAnchor(null)} />
    </>
  );
}

/**
 * A field into which one types a date, with a calendar beside it. It reports whole dates that are allowed; while none
 * stands there, it reports nothing, so that no earlier one goes on to count.
 */
export function KeyboardDatePicker(props: DatePickerProps) {
  const { value, onChange, format = "L", disabled, testId } = props;
  const t = useText();
  const [anchor, setAnchor] = useState<Element | null>(null);
  /** What someone is typing, or has left unreadable. */
  const [typed, setTyped] = useState<string>();
  const [hasFocus, setFocus] = useState(false);
  const input = useRef<HTMLInputElement>(null);
  // The field may now show the date in another form. What one types takes its place.
  useEffect(() => {
    if (hasFocus) input.current?.select();
  }, [hasFocus]);

  const read = (text: string) => {
    if (!text.trim()) return null;
    const date = parseDate(text, format, props.minDate);
    return date && isWithin(date, props) ? date : undefined;
  };
  const isUnreadable = typed !== undefined && read(typed) === undefined;

  return (
    <>
      <TextField
        {...fieldProps(props)}
        ref={input}
        value={typed ?? (value ? dayjs(value).format(format) : "")}
        placeholder={patternOf(format)}
        disabled={disabled}
        testId={testId}
        error={props.error || (isUnreadable && !hasFocus)}
        onChange={({ target }) => {
          setTyped(target.value);
          onChange(read(target.value) ?? null);
        }}
        onFocus={() => setFocus(true)}
        onBlur={() => {
          setFocus(false);
          if (!isUnreadable) setTyped(undefined);
        }}
        endAdornment={
          <IconButton
            aria-label={t("common:selectDate")}
            aria-haspopup="dialog"
            disabled={disabled}
            className={styles.opener}
            onClick={(event) => setAnchor(event.currentTarget.parentElement)}
          >
            <CalendarIcon size={20} />
          </IconButton>
        }
      />
      <CalendarPopover
        {...props}
        onChange={(date) => {
          setTyped(undefined);
          onChange(date);
        }}
        anchor={anchor}
        close={() => setAnchor(null)}
      />
    </>
  );
}

interface CalendarPopoverProps extends DatePickerProps {
  anchor: Element | null;
  close: () => void;
}

function CalendarPopover({ anchor, close, onChange, onClose, ...props }: CalendarPopoverProps) {
  const t = useText();
  const end = () => {
    close();
    onClose?.();
  };
  return (
    <Popover open={anchor !== null} anchorEl={anchor} onClose={end} aria-label={t("common:selectDate")}>
      <Calendar
        value={props.value}
        initialFocusedDate={props.initialFocusedDate}
        {...limitsOf(props)}
        onPick={(date) => {
          onChange(date);
          end();
        }}
      />
    </Popover>
  );
}

function limitsOf({ minDate, maxDate, disablePast, disableFuture }: DateLimits) {
  const today = new Date();
  return {
    minDate: minDate ?? (disablePast ? today : null),
    maxDate: maxDate ?? (disableFuture ? today : null),
  };
}

function isWithin(date: Date, limits: DateLimits): boolean {
  const { minDate, maxDate } = limitsOf(limits);
  const day = dayjs(date);
  return !(minDate && day.isBefore(minDate, "day")) && !(maxDate && day.isAfter(maxDate, "day"));
}

/**
 * Nothing for "02/30/2026", and for "3/5" while someone is still typing. "Jan 4" is the first one since the earliest day, if
 * there is one.
 */
export function parseDate(typed: string, format: string, earliest?: Date | null): Date | undefined {
  const text = withLatinDigits(typed.trim());
  // "20" may be the beginning of a year.
  const withCentury = text.replace(/^(\d{1,2}\D\d{1,2}\D)(2[1-9]|[3-9]\d)$/, "$120$2");
  return parsePattern(withCentury, format) ?? parsePattern(text, "YYYY-MM-DD") ?? parseNamed(text, earliest);
}

function parsePattern(text: string, format: string): Date | undefined {
  // The library insists on the zero of "03"; people don't.
  const pattern = patternOf(format)
    .replace(/(?<!M)MM(?!M)/, "M")
    .replace("DD", "D");
  const date = dayjs(text, pattern);
  const numbers = (words: string) => words.match(/\d+/g)?.map(Number).join();
  return date.isValid() && numbers(date.format(pattern)) === numbers(text) ? date.toDate() : undefined;
}

const NAMED = /^(?:(\p{L}{3,})\.? )?(\d{1,2})(?:st|nd|rd|th|\.)?(?: (\p{L}{3,})\.?)?(?:,? (\d{4}))?$/u;

/** "Jan 4, 2027" and "4 January 2027": the name of the month tells the order. */
function parseNamed(text: string, earliest?: Date | null): Date | undefined {
  const [, before, day, after, year] = NAMED.exec(text.replace(/\s+/g, " ")) ?? [];
  const name = before ?? after;
  if (!name || (before && after)) return undefined;
  const month = MONTHS.findIndex((one) => one.startsWith(name.toLowerCase()));
  const find = (inYear: number) => parsePattern(`${inYear}-${month + 1}-${day}`, "YYYY-MM-DD");
  if (year) return find(Number(year));
  if (!earliest) return undefined;
  const next = find(earliest.getFullYear());
  return next && dayjs(next).isBefore(earliest, "day") ? find(earliest.getFullYear() + 1) : next;
}

/** "L" is a form of the language, like "MM/DD/YYYY". */
function patternOf(format: string): string {
  return dayjs.Ls.en!.formats[format as "L"] ?? inOwnOrder(format);
}

function fieldProps(props: DatePickerProps): FieldProps {
  const { label, helperText, error, success, fullWidth, startAdornment, className, inputClassName } = props;
  return { label, helperText, error, success, fullWidth, startAdornment, className, inputClassName };
}
