/*
 * Draws one found person as an item of the surrounding combobox, with name, relationship and, on
 * wide screens, a school in common. The search result says who it is and whether a message is
 * allowed, describePerson gives the words for the relationship, and the cached record gives the
 * schools. As the item's value is the found person itself, a pick hands that same object to the
 * combobox's change handler.
 */
import { Combobox } from "@base-ui/react/combobox";
import { observer } from "mobx-react-lite";
import { accountStore } from "../../../core/account/account_store";
import { getOrgIds } from "../../../core/account/roles";
import { flagStore } from "../../../core/flags/flag_store";
import { Hide } from "../../../design/icons/hide";
import { SecondaryListItemIcon } from "../../../design/icons/secondary_list_item_icon";
import { UserRoleIcon } from "../../../design/icons/user_role_icon";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import { conversationTypeOf } from "../../conversations/conversation_utils";

import { PersonAvatar } from "../../people/avatars";
import { peopleCache } from "../../people/people_cache";
import type { FoundPerson } from "../../people/people_search";
import type { KnownPerson } from "../../people/person";
import { describePerson } from "./describe_person";
import styles from "./recipient_search_option.module.css";

interface RecipientSearchOptionProps {
  person: FoundPerson;
  isClosedToGroup: boolean;
}

/** Somebody whom the search found. Who can't be messaged is shown all the same, so that nobody goes on searching. */
export const RecipientSearchOption = observer(function RecipientSearchOption({
  person,
  isClosedToGroup,
}: RecipientSearchOptionProps) {
  const isWide = useIsWidescreen();
  // A missing list counts as no, which disables the item and shows the note that replies are
  // turned off. The search field makes the same test again before it adds anybody.
  const canMessage = person.canMessageUserForType?.includes(conversationTypeOf(isClosedToGroup)) ?? false;
  const { children, relationship, role } = describePerson(person.id, { primaryPerson: person.primaryUser });
  // Narrow screens skip the lookup. Somebody who isn't in the cache simply gets no school.
  const school = isWide && sharedSchool(peopleCache.getCachedPerson(person.id)?.person);
  return (
    <Combobox.Item value={person} disabled={!canMessage} className={styles.option}>
      {person.isSecondaryResult && (
        <SecondaryListItemIcon isLastSecondaryResult={person.isLastSecondaryResult} />
      )}
      <PersonAvatar person={person} imageOnly altText="" />
      <span className={styles.words}>
        <span className={styles.first}>
          <span dir="auto" className={styles.name}>
            <b
              className={
                flagStore.isOn("messaging-gc-relationship-context-refactor") ? undefined : styles.plain
              }
            >
              {person.displayName}
            </b>{" "}
            {children}
          </span>
          {school && <span className={styles.school}>{school}</span>}
        </span>
        <span className={styles.second}>
          {flagStore.isOn("messaging-gc-context-visual-improvements") && (
            <UserRoleIcon role={role} className={styles.role} />
          )}
          <span className={styles.relationship}>{relationship}</span>
          {!canMessage && (
            <span data-testid=":replies-turned-off-box" className={styles.off}>
              <Hide size={16} />
              {t("messaging:repliesTurnedOff")}
            </span>
          )}
        </span>
      </span>
    </Combobox.Item>
  );
});

/** A school to which both belong: the first by name, where somebody is the most. */
function sharedSchool(person: KnownPerson | undefined): string | undefined {
  const { authUser } = accountStore;
  // Both sides are needed to compare: without a cached record or a signed-in account there is no
  // school to name.
  if (!person || !authUser) return undefined;
  const ownIds = getOrgIds(authUser);
  const { orgAdminOrgs, orgTeachesOrgs, orgFamilyOrgs, studentActiveOrgs } = person;
  // The order of the lists sets the rank: administrator, teacher, family, student. In each list
  // only named schools that the signed-in person shares are kept and sorted, and the first list
  // that yields a name wins. Somebody who administers no shared school but teaches at Oak and Elm
  // gets Elm, even if a family school is called Ash. Missing lists give undefined and are passed
  // over.
  return [orgAdminOrgs, orgTeachesOrgs, orgFamilyOrgs, studentActiveOrgs]
    .map((orgs) => orgs?.flatMap(({ id, name }) => (name && ownIds.includes(id) ? name : [])).sort()[0])
    .find(Boolean);
}
