/*
 * Fills the room below the search field with a spinner, the found people, or the words that say
 * why there is nobody. It takes the people from the surrounding combobox, not from props, so it
 * has to be rendered inside one.
 */
import { Combobox } from "@base-ui/react/combobox";
import { CircularProgress } from "../../../design/core/circular_progress";
import type { FoundPerson } from "../../people/people_search";
import styles from "./recipient_search_input.module.css";
import { RecipientSearchOption } from "./recipient_search_option";

interface SuggestionsProps {
  isLoading: boolean;
  /** Why there is nobody, once somebody has been looked for: it is read out. */
  emptyText: string;
  isClosedToGroup: boolean;
}

/** Whom the search has found. */
export function Suggestions({ isLoading, emptyText, isClosedToGroup }: SuggestionsProps) {
  // The spinner replaces earlier results too, although the search keeps them while the next
  // request runs.
  if (isLoading) return <CircularProgress size={20} className={styles.spinner} />;
  // The row key joins the ids of primaryUser and person, so one person listed under two others
  // still gets two distinct rows.
  return (
    <>
      <Combobox.Empty className={styles.empty}>{emptyText}</Combobox.Empty>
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
