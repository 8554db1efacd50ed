import { Combobox } from "@base-ui/react/combobox";
import { useContext, type ReactNode, type RefObject } from "react";
import { CircularProgress } from "../../../design/core/circular_progress";
import { joinClasses } from "../../../design/core/join_classes";
import paper from "../../../design/core/popover.module.css";
import { OverlayContainer } from "../../../design/overlays/modal";
import { t } from "../../../strings";
import type { FoundPerson } from "../../people/people_search";
import styles from "./recipient_search_input.module.css";
import { RecipientSearchOption } from "./recipient_search_option";

interface SuggestionsProps {
  isLoading: boolean;
  hasFailed: boolean;
  isClosedToGroup: boolean;
}

/** Whom the search has found. */
export function Suggestions({ isLoading, hasFailed, isClosedToGroup }: SuggestionsProps) {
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

/** Lies over what stands below the field. */
export function FloatingList({
  anchor,
  children,
}: {
  anchor: RefObject<HTMLDivElement | null>;
  children: ReactNode;
}) {
  const container = useContext(OverlayContainer);
  return (
    <Combobox.Portal container={container}>
      <Combobox.Positioner anchor={anchor} sideOffset={6} className={paper.positioner} data-overlay="">
        <Combobox.Popup className={joinClasses(paper.popup, styles.popup)}>{children}</Combobox.Popup>
      </Combobox.Positioner>
    </Combobox.Portal>
  );
}
