/*
 * Builds the words that stand with a person in messaging lists: their relationship to the
 * signed-in account, and marks for being blocked, an owner or disconnected.
 * getRelationshipContextText works from a cached person entry and hands back both the element and
 * the role found on the way, while blockedOrDisconnectedPrefix needs nothing but two booleans.
 */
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
  isBlocked?: boolean;
  isOwner?: boolean;
  /** In fewer words. */
  simplified?: boolean;
}

interface RelationshipText {
  textElement?: ReactNode;
  personRole?: RelationshipRole;
}

/** "Owner | Teacher in Room 12" */
export function getRelationshipContextText(
  entry: CachedPerson | undefined,
  { selectedStudent, isBlocked, isOwner, simplified }: Options,
): RelationshipText {
  const { authUser } = accountStore;
  // Loading comes first, so the placeholder stands even where the entry already holds a person,
  // and no personRole is given until the loading ends.
  if (entry?.requestState.isLoading) return { textElement: <Skeleton width={140} /> };
  const relationship =
    entry?.person && authUser && findRelationship(authUser, entry.person, { selectedStudent, simplified });
  // Without a person, a signed-in account or a relationship the result is empty, which leaves out
  // the blocked and owner marks as well.
  if (!relationship) return {};
  const blocked = <span className={styles.blocked}>{t("messaging:blocked")}</span>;
  const owner = <b>{t("messaging:owner")}</b>;
  // Blocked wins over owner: with both set, only the blocked mark precedes the relationship.
  return {
    personRole: relationship.personRole,
    textElement: (
      <>
        {isBlocked ? <>({blocked}) </> : isOwner && <>{owner} | </>}
        {relationship.relationshipString}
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
