import { Combobox } from "@base-ui/react/combobox";
import { observer } from "mobx-react-lite";
import { useContext, useEffect, useRef, useState, type ReactNode } from "react";
import { deviceInfo } from "../../../core/environment/device_info";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { joinClasses } from "../../../design/core/palette";
import paper from "../../../design/core/popover.module.css";
import { Close } from "../../../design/icons/close";
import { OverlayContainer } from "../../../design/overlays/modal";
import { ThemeStyle } from "../../../design/theme/theme_provider";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import type { ClassRoleKey } from "../../audiences/class_role_key";
import { conversationTypeOf, isDraftId } from "../../conversations/conversation_utils";
import type { ClassRecipientRole } from "../../graphql/enums";
import { peopleCache } from "../../people/people_cache";
import type { FoundPerson } from "../../people/people_search";
import type { KnownPerson } from "../../people/person";
import {
  getPersonRelationshipContext,
  relatedStudentsText,
  type PersonRelationshipContext,
} from "../../people/relationships";
import { AddClassesButton } from "./add_classes_button";
import { FittingItems } from "./fitting_items";
import { RecipientSearch } from "./recipient_search";
import styles from "./recipient_search_input.module.css";
import { RecipientSearchOption } from "./recipient_search_option";

export interface RecipientSearchInputProps {
  personRecipients: readonly KnownPerson[];
  classRoleKeyRecipients: readonly ClassRoleKey[];
  /** What the chips say of the people, by their ids. */
  personRelationshipContextMap?: Readonly<Record<string, PersonRelationshipContext>>;
  addPerson: (person: KnownPerson, personRelationship?: PersonRelationshipContext) => void;
  removePerson?: (personId: string) => void;
  removeClassRoleKey?: (classId: string, role: ClassRecipientRole) => void;
  resetRecipients?: () => void;
  /** Without it there are no classes to add. */
  openAddClassesDialog?: () => void;
  /** For an announcement. */
  isClosedToGroup: boolean;
  /** Whether the list of people may show at all. */
  open: boolean;
  isAutocompleteFocused: boolean;
  setAutocompleteFocused: (isFocused: boolean) => void;
  onSearchTextFieldFocus?: () => void;
  onSearchTextFieldBlur?: () => void;
  onChangeSearchText?: (text: string) => void;
  autoFocus?: boolean;
  /** On phones the list fills the room below the field. */
  fullScreen?: boolean;
  size?: "small";
}

type Recipient = KnownPerson | ClassRoleKey;

const isClass = (recipient: Recipient): recipient is ClassRoleKey => "classFilter" in recipient;
const idOf = (recipient: Recipient) =>
  isClass(recipient) ? `${recipient.classFilter.id}-${recipient.role}` : recipient.id;

/** The "To" field: finds people by their names, and shows whoever was chosen. */
export const RecipientSearchInput = observer(function RecipientSearchInput(props: RecipientSearchInputProps) {
  const { personRecipients, classRoleKeyRecipients, isClosedToGroup, fullScreen = false } = props;
  const { isAutocompleteFocused, setAutocompleteFocused, onChangeSearchText, openAddClassesDialog } = props;
  const [search] = useState(() => new RecipientSearch(isClosedToGroup));
  /** By Escape, until somebody types on. */
  const [isWavedAway, setWavedAway] = useState(false);
  const field = useRef<HTMLDivElement>(null);
  const input = useRef<HTMLInputElement>(null);
  const isWide = useIsWidescreen();
  const { trackEvent } = useEventTracking();

  const { text, isPending, people } = search;
  useEffect(() => () => search.setText(""), [search]);
  useEffect(() => onChangeSearchText?.(text), [text, onChangeSearchText]);
  useBlurOnWayBack(input);

  const recipients: readonly Recipient[] = [...personRecipients, ...classRoleKeyRecipients];
  const chosenIds = new Set(recipients.map(idOf));
  const options = people.results.filter(({ id }) => !chosenIds.has(id));
  const { isLoading, error } = people.requestState;
  const isListOpen =
    props.open &&
    !isWavedAway &&
    (options.length > 0 || isLoading || (text !== "" && !isPending)) &&
    (deviceInfo.isTouchEnabled || isAutocompleteFocused);
  const isActive = isAutocompleteFocused || isListOpen;

  const write = (words: string) => {
    setWavedAway(false);
    search.setText(words);
  };

  const take = (person: FoundPerson, byPointer: boolean) => {
    if (!person.canMessageUserForType?.includes(conversationTypeOf(isClosedToGroup))) return;
    if (byPointer) {
      const found = { type: "person", resultText: person.displayName, searchText: text };
      trackEvent("selectSearchResult", found);
    }
    const { isSecondaryResult: _, isLastSecondaryResult: __, primaryUser, ...record } = person;
    const known = peopleCache.getCachedPerson(person.id)?.person;
    props.addPerson(record, known && getPersonRelationshipContext(known, { primaryPerson: primaryUser }));
    write("");
    input.current?.focus();
  };

  const remove = (recipient: Recipient) => {
    if (isClass(recipient)) props.removeClassRoleKey?.(recipient.classFilter.id, recipient.role);
    else props.removePerson?.(recipient.id);
  };

  const labelOf = (recipient: Recipient): string => {
    if (isClass(recipient)) return classAudienceLabel(recipient);
    const context = props.personRelationshipContextMap?.[recipient.id];
    const children = context && relatedStudentsText(context);
    return children ? `${recipient.displayName} ${children}` : recipient.displayName;
  };

  const list = (
    <Suggestions isLoading={isLoading} hasFailed={error !== undefined} isClosedToGroup={isClosedToGroup} />
  );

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
          fullScreen && isActive && text !== "" && styles.low,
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
              search.refresh();
              setAutocompleteFocused(true);
              props.onSearchTextFieldFocus?.();
            }}
            onBlur={() => {
              setAutocompleteFocused(false);
              props.onSearchTextFieldBlur?.();
            }}
            onKeyDown={(event) => {
              if (event.key !== "Enter" || !deviceInfo.isTouchEnabled) return;
              // It closes the keyboard there.
              event.preventBaseUIHandler();
              event.currentTarget.blur();
            }}
          />
        </Combobox.Chips>
        <EndAdornment
          hasRecipients={recipients.length > 0}
          isActive={isActive && !(fullScreen && text)}
          resetRecipients={props.resetRecipients}
          openAddClassesDialog={openAddClassesDialog}
        />
      </div>
      {fullScreen ? (
        isListOpen && <div className={styles.wholeList}>{list}</div>
      ) : (
        <FloatingList anchor={field}>{list}</FloatingList>
      )}
    </Combobox.Root>
  );
});

function placeholder(hasRoom: boolean, isAnnouncement: boolean): string {
  if (!hasRoom) return t("messaging:searchBar.addRecipients");
  return isAnnouncement
    ? t("messaging:searchBar.onlyOwnersCanSeeRecipientNames")
    : t("messaging:searchBar.recipientsCanSeeEachOther");
}

const ROLE_NAMES = {
  TEACHER: "common:teachers",
  STUDENT: "common:students",
  FAMILY: "common:familyMembers",
} as const;

function classAudienceLabel({ role, classFilter: { className } }: ClassRoleKey): string {
  return t("messaging:classRoleInClassName", { roleString: t(ROLE_NAMES[role]), className });
}

/** Whoever steps back to a draft wants to read it, without the keyboard over it. */
function useBlurOnWayBack(input: React.RefObject<HTMLInputElement | null>): void {
  useEffect(() => {
    const blur = () => isDraftId(location.pathname.split("/").at(-1)) && input.current?.blur();
    window.addEventListener("popstate", blur);
    return () => window.removeEventListener("popstate", blur);
  }, [input]);
}

function RecipientChip({ label, removal }: { label: string; removal: Record<string, string> }) {
  const { trackEvent } = useEventTracking();
  return (
    <Combobox.Chip className={styles.chip}>
      <span dir="auto" className={styles.chipLabel}>
        {label}
      </span>
      <Combobox.ChipRemove
        aria-label={t("messaging:removeAudience.confirmationButtonPerson", { removalName: label })}
        className={styles.remove}
        onClick={() => trackEvent("removeToMember", removal)}
      >
        <Close size={16} />
      </Combobox.ChipRemove>
    </Combobox.Chip>
  );
}

/** On one line, while nobody works on them. */
function RecipientSummary({ labels }: { labels: readonly string[] }) {
  return (
    <span data-testid=":truncated-chips" className={styles.summary}>
      <FittingItems
        items={labels}
        more={(shown) => (
          <>
            {/* The first may end in its own. */}
            {shown !== 1 && t("common:ellipsis")}{" "}
            <Button
              variant="outlined"
              size="small"
              testId={shown === undefined ? undefined : ":see-all-draft-recipients-btn"}
              instrument="seeAllDraftRecipients"
            >
              {t("messaging:searchBar.andMore", { count: labels.length - (shown ?? 1) })}
            </Button>
          </>
        )}
      />
    </span>
  );
}

interface EndAdornmentProps extends Pick<
  RecipientSearchInputProps,
  "resetRecipients" | "openAddClassesDialog"
> {
  hasRecipients: boolean;
  isActive: boolean;
}

function EndAdornment({ hasRecipients, isActive, resetRecipients, openAddClassesDialog }: EndAdornmentProps) {
  if (!hasRecipients) return <AddClassesButton onClick={openAddClassesDialog} />;
  if (!isActive) return null;
  return (
    <div className={styles.bar}>
      {resetRecipients && (
        <Button instrument="clearAllRecipients" testId=":clear-all-recipients-btn" onClick={resetRecipients}>
          {t("messaging:searchBar.clearAll")}
        </Button>
      )}
      <AddClassesButton onClick={openAddClassesDialog} />
    </div>
  );
}

interface SuggestionsProps {
  isLoading: boolean;
  hasFailed: boolean;
  isClosedToGroup: boolean;
}

function Suggestions({ isLoading, hasFailed, isClosedToGroup }: SuggestionsProps) {
  if (isLoading) return <CircularProgress size={20} className={styles.spinner} />;
  return (
    <>
      <Combobox.Empty className={styles.empty}>
        {hasFailed ? t("common:cannotLoad") : t("common:noResults")}
      </Combobox.Empty>
      <Combobox.List className={styles.list}>
        {(person: FoundPerson) => (
          <RecipientSearchOption
            key={`${person.primaryUser?.id} ${person.id}`}
            person={person}
            isClosedToGroup={isClosedToGroup}
          />
        )}
      </Combobox.List>
    </>
  );
}

function FloatingList({
  anchor,
  children,
}: {
  anchor: React.RefObject<HTMLDivElement | null>;
  children: ReactNode;
}) {
  const container = useContext(OverlayContainer);
  const theme = useContext(ThemeStyle);
  return (
    <Combobox.Portal container={container}>
      <Combobox.Positioner anchor={anchor} sideOffset={6} className={paper.positioner} data-overlay="">
        <Combobox.Popup className={joinClasses(paper.popup, styles.popup)} style={theme}>
          {children}
        </Combobox.Popup>
      </Combobox.Positioner>
    </Combobox.Portal>
  );
}
