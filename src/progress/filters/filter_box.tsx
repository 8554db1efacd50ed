/*
 * A text field with chips and a drop-down list for choosing several things, built on the Combobox
 * of Base UI. The choice belongs to the parent: it comes in as chosen, and each change hands a new
 * list to onChange. Only the typed text, the focus and whether the list is open are kept here.
 * Typing runs through type, which informs the parent, and the parent's findOptions does the
 * searching. A choice runs through choose, which tracks it, empties the text and usually closes
 * the list before it calls onChange.
 */
import { Combobox } from "@base-ui/react/combobox";
import { observer } from "mobx-react-lite";
import { useId, useRef, useState, type ReactNode } from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { ComboboxPopup } from "../../design/core/combobox_popup";
import { joinClasses } from "../../design/core/join_classes";
import { FieldFrame } from "../../design/core/text_field";
import fieldStyles from "../../design/core/text_field.module.css";
import { Close } from "../../design/icons/close";
import { DownArrow } from "../../design/icons/down_arrow";
import { t } from "../../strings";
import styles from "./filter_box.module.css";

export interface FilterOption {
  /**
   * Options are compared by id alone, since parents build new objects on each render. Ids must
   * therefore be unique across all groups of a box.
   */
  id: string;
  label: string;
  picture?: ReactNode;
  /** Stands for all that it brings along. */
  isHeading?: boolean;
  /** Ticked or not. Such an option never becomes a chip, and its choice leaves the list open. */
  isTicked?: boolean;
}

export interface OptionGroup {
  /**
   * Also the key of the group in the list, so groups of one box need different labels.
   */
  label?: string;
  items: readonly FilterOption[];
}

interface FilterBoxProps {
  label: string;
  placeholder: string;
  testId?: string;
  /** Recorded with each change. */
  event: string;
  /** What is offered for a text, in groups; more may come. What is chosen already is left out here. */
  findOptions: (text: string) => readonly OptionGroup[];
  /** Shown as chips. */
  chosen: readonly FilterOption[];
  /**
   * Gets the whole next choice, not the difference.
   */
  onChange: (chosen: readonly FilterOption[]) => void;
  /**
   * Gets the trimmed text, and also the empty text after each choice.
   */
  onType?: (text: string) => void;
}

/** So many show while nobody is choosing. */
const CHIPS_AT_REST = 2;

/** One field in which one finds several things by name. */
export const FilterBox = observer(function FilterBox(props: FilterBoxProps) {
  const { label, placeholder, testId, event, findOptions, chosen, onChange, onType } = props;
  const id = useId();
  const { trackEvent } = useEventTracking();
  // The popup is anchored to the whole box, not to the input, which moves as chips come and go.
  const field = useRef<HTMLDivElement>(null);
  const [text, setText] = useState("");
  const [isOpen, setOpen] = useState(false);
  // When focus moves from one element of the box to another, relatedTarget lies inside and this
  // stays true. Otherwise the chips would fold up while somebody tabs through them.
  const [hasFocus, setFocus] = useState(false);
  // The parent is asked only while the list is open. Groups left without options are dropped, so
  // no lone headings remain and the text for no results can appear.
  const groups = isOpen
    ? findOptions(text.trim())
        .map((group) => ({
          ...group,
          items: group.items.filter((option) => !chosen.some((chip) => chip.id === option.id)),
        }))
        .filter(({ items }) => items.length)
    : [];
  const type = (next: string) => {
    // The field keeps the text as typed. Trimming it here would make it impossible to type a space
    // between two words.
    setText(next);
    onType?.(next.trim());
  };
  const choose = (next: readonly FilterOption[]) => {
    // Told from the lengths alone: going from 2 to 3 is selectOption, from 3 to 2 removeOption,
    // and to 0 clear, even if the last chip was removed singly.
    const reason = next.length > chosen.length ? "selectOption" : next.length ? "removeOption" : "clear";
    trackEvent(event, { reason });
    type("");
    // An option with a tick is in next only right after its click, provided that the parent never
    // puts one into chosen. So several boxes can be ticked in a row, while any other choice closes
    // the list.
    if (!next.some(({ isTicked }) => isTicked !== undefined)) setOpen(false);
    onChange(next);
  };
  // With five chosen, two chips and "+3" are seen at rest, and all five once the box has focus.
  const shown = hasFocus ? chosen : chosen.slice(0, CHIPS_AT_REST);
  // The filter of the Combobox is switched off because findOptions has already matched the text; a
  // second match by label would hide options that the parent found in another way.
  return (
    <Combobox.Root
      multiple
      items={groups}
      filter={null}
      value={chosen}
      // Escape closes the list, and takes nothing away that somebody has chosen.
      onValueChange={(next, { reason }) => reason !== "escape-key" && choose(next)}
      inputValue={text}
      onInputValueChange={type}
      open={isOpen}
      onOpenChange={setOpen}
      isItemEqualToValue={(one: FilterOption, other: FilterOption) => one.id === other.id}
      itemToStringLabel={(option: FilterOption) => option.label}
      autoHighlight
    >
      <div
        ref={field}
        className={styles.box}
        onFocus={() => setFocus(true)}
        onBlur={({ currentTarget, relatedTarget }) => setFocus(currentTarget.contains(relatedTarget))}
      >
        <FieldFrame
          id={id}
          label={label}
          fullWidth
          endAdornment={
            <>
              <Combobox.Clear aria-label={`Clear ${label}`} className={styles.remove}>
                <Close size={16} />
              </Combobox.Clear>
              <Combobox.Trigger tabIndex={-1} aria-hidden className={styles.trigger}>
                <DownArrow size={16} />
              </Combobox.Trigger>
            </>
          }
        >
          <Combobox.Chips className={styles.chips}>
            {shown.map((option) => (
              <Combobox.Chip key={option.id} aria-label={option.label} className={styles.chip}>
                {option.picture}
                <span dir="auto" className={styles.words}>
                  {option.label}
                </span>
                <Combobox.ChipRemove aria-label={`Remove ${option.label}`} className={styles.remove}>
                  <Close size={14} />
                </Combobox.ChipRemove>
              </Combobox.Chip>
            ))}
            {chosen.length > shown.length && (
              <span className={styles.more}>+{chosen.length - shown.length}</span>
            )}
            <Combobox.Input
              id={id}
              autoComplete="off"
              placeholder={chosen.length ? undefined : placeholder}
              data-testid={testId}
              className={joinClasses(fieldStyles.input, styles.input)}
            />
          </Combobox.Chips>
        </FieldFrame>
      </div>
      <ComboboxPopup anchor={field} className={styles.popup}>
        <Combobox.Empty className={styles.empty}>{t("common:noResults")}</Combobox.Empty>
        <Combobox.List>
          {(group: OptionGroup) => (
            <Combobox.Group key={group.label ?? ""} items={group.items}>
              {group.label && (
                <Combobox.GroupLabel className={styles.groupLabel}>{group.label}</Combobox.GroupLabel>
              )}
              <Combobox.Collection>
                {(option: FilterOption) => <Option key={option.id} option={option} />}
              </Combobox.Collection>
            </Combobox.Group>
          )}
        </Combobox.List>
      </ComboboxPopup>
    </Combobox.Root>
  );
});

function Option({ option }: { option: FilterOption }) {
  const { label, picture, isHeading, isTicked } = option;
  // Undefined and false differ here: false still draws an empty checkbox. The checkbox is only a
  // picture of the state, as the item around it takes the click. Options with a tick show no label
  // text, so their picture has to carry the words, and the label goes to aria-label.
  return (
    <Combobox.Item value={option} className={joinClasses(styles.option, isHeading && styles.heading)}>
      {isTicked !== undefined && (
        <input type="checkbox" checked={isTicked} readOnly tabIndex={-1} aria-label={label} />
      )}
      {picture}
      {isTicked === undefined && (
        <span dir="auto" className={styles.words}>
          {label}
        </span>
      )}
    </Combobox.Item>
  );
}
