import type { ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { Skeleton } from "../../../design/core/skeleton";
import { t } from "../../../strings";
import type { CachedPerson } from "../../people/people_loader";
import type { RelationshipRole } from "../../people/relationships";
import { findRelationship } from "./plain_relationship";
import styles from "./relationship_text.module.css";

interface Options {
  /** Below whom somebody stands in a list. */
  selectedStudent?: { id: string; displayName: string };
  includeName?: boolean;
  isBlocked?: boolean;
  isOwner?: boolean;
  /** In fewer words. */
  simplified?: boolean;
}

interface RelationshipText {
  textElement?: ReactNode;
  personRole?: RelationshipRole;
}

/** "Rosa Marchetti (Owner, Teacher in Room 12)", or as much of it as is wanted and known. */
export function getRelationshipContextText(
  entry: CachedPerson | undefined,
  { selectedStudent, includeName, isBlocked, isOwner, simplified }: Options,
): RelationshipText {
  const { authUser } = accountStore;
  const person = entry?.person;
  if (!person || !authUser) {
    return person || entry?.requestState.isLoading ? { textElement: <Skeleton width={140} /> } : {};
  }
  const relationship = findRelationship(authUser, person, { selectedStudent, simplified });
  const words = relationship?.relationshipString;
  const blocked = <span className={styles.blocked}>{t("messaging:blocked")}</span>;
  const owner = <b>{t("messaging:owner")}</b>;
  const mark = isBlocked ? blocked : isOwner ? owner : undefined;
  const { personRole } = relationship ?? {};
  if (!includeName) {
    if (!words) return {};
    return {
      personRole,
      textElement: (
        <>
          {isBlocked ? <>({blocked}) </> : isOwner && <>{owner} | </>}
          {words}
        </>
      ),
    };
  }
  const { displayName } = person;
  if (words)
    return {
      personRole,
      textElement: (
        <>
          {displayName} ({mark}
          {mark && ", "}
          {words})
        </>
      ),
    };
  if (isBlocked)
    return {
      textElement: (
        <>
          {displayName} <span className={styles.blocked}>({t("messaging:blocked")})</span>
        </>
      ),
    };
  return {
    textElement: (
      <>
        {displayName}
        {isOwner && <> {owner} |</>}
      </>
    ),
  };
}

/** Before the name of somebody who was blocked, or doesn't see the conversation any more. */
export function blockedOrDisconnectedPrefix(isBlocked: boolean, cannotView: boolean): ReactNode {
  if (isBlocked)
    return (
      <>
        <b className={styles.blocked}>{t("messaging:blocked")}</b>{" "}
      </>
    );
  return (
    cannotView && (
      <>
        <b>{t("messaging:disconnected")}</b>{" "}
      </>
    )
  );
}
