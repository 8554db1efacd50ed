/*
 * Runs a combobox in which typed words look for people and the chosen ones stand as chips. Words
 * go through write into a RecipientSearch, its results come back as options, and a pick goes
 * through take to the draft, to onPerson, or to both. The draft owns who is chosen and the parent
 * owns the focus state, while the field itself keeps only the search and whether Escape closed the
 * list. The combobox is fully controlled, so its callbacks have to turn each change into a call on
 * one of these owners.
 */
import { Combobox } from "@base-ui/react/combobox";
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState, type RefObject } from "react";
import { deviceInfo } from "../../../core/environment/device_info";
import { flagStore } from "../../../core/flags/flag_store";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { ComboboxPopup } from "../../../design/core/combobox_popup";
import { joinClasses } from "../../../design/core/join_classes";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import { roleName, type ClassRoleKey } from "../../audiences/class_role_key";
import { conversationTypeOf } from "../../conversations/conversation_utils";
import { isDraftId } from "../../graphql/placeholder_ids";

import type { DraftRecipients } from "../../people/draft_recipients";
import { peopleCache } from "../../people/people_cache";
import type { FoundPerson } from "../../people/people_search";
import type { KnownPerson } from "../../people/person";
import { getPersonRelationshipContext, relatedStudentsText } from "../../people/relationships";
import { EndAdornment, RecipientChip, RecipientSummary } from "./recipient_field_parts";
import { RecipientSearch } from "./recipient_search";
import styles from "./recipient_search_input.module.css";
import { Suggestions } from "./recipient_suggestions";

interface RecipientSearchInputProps {
  /** Whose recipients it shows, and changes. */
  draft?: DraftRecipients;
  /** Without a draft: gets whoever is chosen. */
  onPerson?: (person: KnownPerson) => void;
  /** Without it there are no classes to add. */
  openAddClassesDialog?: () => void;
  /** For an announcement. */
  isClosedToGroup: boolean;
  /** Whether the list of people may show at all. */
  open: boolean;
  /**
   * Held by the parent: the input reports focus and blur through setAutocompleteFocused, and the
   * field follows what comes back here.
   */
  isAutocompleteFocused: boolean;
  setAutocompleteFocused: (isFocused: boolean) => void;
  onSearchTextFieldFocus?: () => void;
  onChangeSearchText?: (text: string) => void;
  autoFocus?: boolean;
  /** On phones the list fills the room below the field. */
  fullScreen?: boolean;
  /**
   * Also brings the short placeholder, however wide the screen is.
   */
  size?: "small";
}

/**
 * People come from the search or the draft. Classes come only from the draft, as the options hold
 * nothing but people.
 */
type Recipient = KnownPerson | ClassRoleKey;

/**
 * The two kinds share no tag, so the presence of classFilter decides.
 */
const isClass = (recipient: Recipient): recipient is ClassRoleKey => "classFilter" in recipient;
/**
 * One class can be chosen for several roles, so the role belongs to the key: class "c1" with role
 * "STUDENT" gives "c1-STUDENT". Chips, the equality test and the comparison of old and new values
 * all rely on this key.
 */
const idOf = (recipient: Recipient) =>
  isClass(recipient) ? `${recipient.classFilter.id}-${recipient.role}` : recipient.id;

/** The "To" field: finds people by their names, and shows whoever was chosen. */
export const RecipientSearchInput = observer(function RecipientSearchInput(props: RecipientSearchInputProps) {
  const { draft, isClosedToGroup, fullScreen = false } = props;
  const { isAutocompleteFocused, setAutocompleteFocused, onChangeSearchText, openAddClassesDialog } = props;
  // Made once per mounted field, so that the text, the results and the typing pause outlive a
  // render. It keeps the isClosedToGroup of the first render.
  const [search] = useState(() => new RecipientSearch(isClosedToGroup));
  /** By Escape, until somebody types on. */
  const [isWavedAway, setWavedAway] = useState(false);
  const field = useRef<HTMLDivElement>(null);
  const input = useRef<HTMLInputElement>(null);
  const isWide = useIsWidescreen();
  const { trackEvent } = useEventTracking();

  const { text, isPending, results } = search;
  // When the field goes away, emptying the text cancels the pending pause and forgets the request,
  // so no search starts for a field that is gone.
  useEffect(() => () => search.setText(""), [search]);
  useEffect(() => onChangeSearchText?.(text), [text, onChangeSearchText]);
  useBlurOnWayBack(input);

  // Without a draft there are no chips: whoever is picked goes to onPerson alone. The array is new
  // on each render, which is why the effect below depends on its length.
  const recipients: readonly Recipient[] = draft
    ? [...draft.personRecipients, ...draft.classRoleKeyRecipients]
    : [];
  useEffect(() => {
    // It stands behind the chips, which have just appeared.
    if (isAutocompleteFocused) input.current?.scrollIntoView({ block: "nearest" });
  }, [isAutocompleteFocused, recipients.length]);
  const chosenIds = new Set(recipients.map(idOf));
  // Whoever is already chosen drops out of the suggestions: results a, b, c with b chosen leave a
  // and c.
  const options = results.filter(({ id }) => !chosenIds.has(id));
  const { isLoading, error } = search.request;
  // There must be something to show: options, a running request, or a text whose search is over,
  // so that the empty message can appear. During the pause after typing, with no earlier results,
  // the list stays shut. Touch devices don't need the focus, because scrolling the full-screen
  // list blurs the input and would otherwise close it.
  const isListOpen =
    props.open &&
    !isWavedAway &&
    (options.length > 0 || isLoading || (text !== "" && !isPending)) &&
    (deviceInfo.isTouchEnabled || isAutocompleteFocused);
  // Decides between single chips and the short summary. An open list counts as well, since on
  // touch devices it can outlast the focus.
  const isActive = isAutocompleteFocused || isListOpen;
  /** The list needs the room. */
  const isLow = fullScreen && isActive && text !== "";

  // New words bring back a list that Escape had closed.
  const write = (words: string) => {
    setWavedAway(false);
    search.setText(words);
  };

  // Adds a found person, then empties the text and returns the focus for the next name. Somebody
  // who can't be messaged in this type of conversation is ignored, and so is one for whom
  // canMessageUserForType is missing.
  const take = (person: FoundPerson, byPointer: boolean) => {
    if (!person.canMessageUserForType?.includes(conversationTypeOf(isClosedToGroup))) return;
    if (byPointer) {
      const found = { type: "person", resultText: person.displayName, searchText: text };
      trackEvent("selectSearchResult", found);
    }
    // These fields describe a place in the result list, not the person, so they stay out of the
    // record that the draft and onPerson receive. The primaryUser is still needed for the context
    // below.
    const { isSecondaryResult: _, isLastSecondaryResult: __, primaryUser, ...record } = person;
    // Stays undefined while the flag is off or the cache has no entry for the person; the draft
    // then gets the person without a relationship context.
    const known = flagStore.isOn("messaging-gc-relationship-context-refactor")
      ? peopleCache.getCachedPerson(person.id)?.person
      : undefined;
    draft?.addPerson(record, known && getPersonRelationshipContext(known, { primaryPerson: primaryUser }));
    props.onPerson?.(record);
    // Goes through setText, which also drops the old results.
    write("");
    input.current?.focus();
  };

  // For a class the role is passed too, as the same class may stay chosen for another role.
  const remove = (recipient: Recipient) => {
    if (isClass(recipient)) draft?.removeClassRoleKey(recipient.classFilter.id, recipient.role);
    else draft?.removePerson(recipient.id);
  };

  // Adds the related students where the draft holds a context for the person: "Rosa" with the
  // students text "(Adam)" becomes "Rosa (Adam)". It names the chips, the summary and the combobox
  // items alike.
  const labelOf = (recipient: Recipient): string => {
    if (isClass(recipient)) return classAudienceLabel(recipient);
    const context = draft?.personRelationshipContextMap[recipient.id];
    const children = context && relatedStudentsText(context);
    return children ? `${recipient.displayName} ${children}` : recipient.displayName;
  };

  // The order matters. Nothing is said before a search has ended, so "no results" can't flash up
  // while somebody types, and a failure comes before "no results" because it leaves the list empty
  // too.
  const emptyText = text === "" || isPending ? "" : error ? t("common:cannotLoad") : t("common:noResults");
  const list = <Suggestions isLoading={isLoading} emptyText={emptyText} isClosedToGroup={isClosedToGroup} />;

  return (
    <Combobox.Root
      multiple
      items={options}
      filter={null}
      value={recipients}
      isItemEqualToValue={(one: Recipient, other: Recipient) => idOf(one) === idOf(other)}
      itemToStringLabel={labelOf}
      inputValue={text}
      onInputValueChange={(words, { reason }) => reason === "input-change" && write(words)}
      onValueChange={(next, { reason, event }) => {
        // Escape would empty the field.
        if (reason === "escape-key") return;
        // The combobox hands over the whole new list, so changes are found by comparing keys.
        // Going from a, b to a, c removes b and takes c.
        const nextIds = new Set(next.map(idOf));
        for (const one of recipients) if (!nextIds.has(idOf(one))) remove(one);
        const added = next.find((one) => !chosenIds.has(idOf(one)));
        if (added && !isClass(added)) take(added, event.type !== "keydown");
      }}
      open={isListOpen}
      onOpenChange={(_, { reason }) => reason === "escape-key" && setWavedAway(true)}
      inline={fullScreen}
    >
      {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- the keyboard reaches the input by itself */}
      <div
        ref={field}
        className={joinClasses(
          styles.field,
          isActive && styles.active,
          isLow && styles.low,
          props.size === "small" && styles.small,
        )}
        // The buttons in it go with the focus, and would miss their press.
        onMouseDown={(event) => event.target !== input.current && event.preventDefault()}
        onClick={() => input.current?.focus()}
      >
        <Combobox.Chips className={styles.chips}>
          <span className={styles.to}>{t("messaging:searchBar.to")}</span>
          {isActive &&
            recipients.map((recipient) => (
              <RecipientChip
                key={idOf(recipient)}
                label={labelOf(recipient)}
                removal={isClass(recipient) ? { type: "class", role: recipient.role } : { type: "person" }}
              />
            ))}
          {!isActive && recipients.length > 0 && <RecipientSummary labels={recipients.map(labelOf)} />}
          <Combobox.Input
            ref={input}
            autoFocus={props.autoFocus ?? true}
            autoComplete="off"
            enterKeyHint="search"
            data-testid=":msg-recipient-input"
            aria-expanded={isListOpen}
            aria-label={t("messaging:searchBar.to")}
            placeholder={recipients.length ? undefined : placeholder(isWide && !props.size, isClosedToGroup)}
            className={joinClasses(styles.input, !isActive && recipients.length > 0 && styles.hidden)}
            onFocus={() => {
              setWavedAway(false);
              // Looks again for a text that was left standing without results; with an empty text
              // or with results at hand it does nothing.
              search.refresh();
              setAutocompleteFocused(true);
              props.onSearchTextFieldFocus?.();
            }}
            onBlur={() => setAutocompleteFocused(false)}
            onKeyDown={(event) => {
              // Without touch, Enter is left to the combobox and its own handling of the
              // highlighted option.
              if (event.key !== "Enter" || !deviceInfo.isTouchEnabled) return;
              // It closes the keyboard there.
              event.preventBaseUIHandler();
              event.currentTarget.blur();
            }}
          />
        </Combobox.Chips>
        {!isLow && (
          <EndAdornment
            hasRecipients={recipients.length > 0}
            isActive={isActive}
            resetRecipients={() => draft?.resetRecipients()}
            openAddClassesDialog={openAddClassesDialog}
          />
        )}
      </div>
      {fullScreen ? (
        isListOpen && (
          // A finger that scrolls wants to see more of it, not the keyboard.
          <div className={styles.wholeList} onTouchMove={() => input.current?.blur()}>
            {list}
          </div>
        )
      ) : (
        <ComboboxPopup anchor={field} className={styles.popup}>
          {list}
        </ComboboxPopup>
      )}
    </Combobox.Root>
  );
});

function placeholder(hasRoom: boolean, isAnnouncement: boolean): string {
  // The caller grants room only on a wide screen and without a size, so the longer hints about who
  // sees whom appear just there.
  if (!hasRoom) return t("messaging:searchBar.addRecipients");
  return isAnnouncement
    ? t("messaging:searchBar.onlyOwnersCanSeeRecipientNames")
    : t("messaging:searchBar.recipientsCanSeeEachOther");
}

function classAudienceLabel({ role, classFilter: { className } }: ClassRoleKey): string {
  return t("messaging:classRoleInClassName", { roleString: roleName(role), className });
}

/** Whoever steps back to a draft wants to read it, without the keyboard over it. */
function useBlurOnWayBack(input: RefObject<HTMLInputElement | null>): void {
  useEffect(() => {
    // When popstate fires, the address is already that of the page gone to, so its last segment
    // tells whether this is a draft: "/messages/x" tests "x". The input is read at that moment,
    // and may be gone by then.
    const blur = () => isDraftId(location.pathname.split("/").at(-1)) && input.current?.blur();
    window.addEventListener("popstate", blur);
    return () => window.removeEventListener("popstate", blur);
  }, [input]);
}
