/*
 * Shows what a lookup found: links to pick from when several accounts match, or else one account
 * with its record, push tokens and repairs. The controller keeps the loaded reply and the running
 * repair, and the components here only draw them. A removed token disappears because the
 * controller puts a new value in `found`, which the observer draws again.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import type { UserRecord } from "../../core/records/staff";
import { PersonLink } from "../frame/person_link";
import { STAFF_LINKS } from "./linkify";
import { RecordCard, Tokens } from "./record_card";
import { Repairs } from "./repairs";
import styles from "./user.module.css";
import { lookUpFrame, UserLookup } from "./user_lookup";
import { repairsOf } from "./user_repairs";

const UserLookupScreen = observer(function UserLookupScreen({ controller }: { controller: UserLookup }) {
  return (
    <Show loaded={controller.found}>
      {(found) =>
        found.multiple_users_found ? (
          <section className={styles.people}>
            <h1>Multiple Users Found</h1>
            {found.multiple_users_found.map((id) => (
              <PersonLink key={id} id={id} />
            ))}
          </section>
        ) : (
          <User controller={controller} user={found} />
        )
      }
    </Show>
  );
});

/**
 * Prepares the record for printing without changing `user`, which `removeToken` and `repairsOf`
 * get as it was loaded.
 */
function User({ controller, user }: { controller: UserLookup; user: UserRecord }) {
  // The tokens are taken out of the printed record because they have lists of their own below it.
  const { ios_tokens, android_tokens, ...record } = user;
  const { _dy_create_date: date } = user.person_info;
  // The creation date comes in seconds and `Date` wants milliseconds: 1700000000 prints as
  // "2023-11-14T22:13:20.000Z". The cast keeps the record's type, which says number;
  // `JSON.stringify` makes the text. With no date the field is left alone.
  const person_info = {
    ...user.person_info,
    ...(date !== undefined && { _dy_create_date: new Date(date * 1000) as unknown as number }),
  };
  // `repairsOf` builds new objects at each drawing, so the running repair is known by its title in
  // `controller.work`, not by its object.
  return (
    <section className={styles.layout}>
      <div className={styles.main}>
        <RecordCard record={{ ...record, person_info }} links={STAFF_LINKS} />
        <Tokens
          title="IOS TOKENS"
          tokens={ios_tokens}
          onRemove={(token) => void controller.removeToken(user, "ios", token)}
        />
        <Tokens
          title="ANDROID TOKENS"
          tokens={android_tokens}
          onRemove={(token) => void controller.removeToken(user, "android", token)}
        />
        {/* Kivora sends no notifications to browsers yet. */}
        <Tokens title="WEB TOKENS" tokens={[]} />
      </div>
      {controller.mayRepair && <Repairs repairs={repairsOf(user)} work={controller.work} />}
    </section>
  );
}

export default defineScreen(UserLookup, UserLookupScreen, { frame: lookUpFrame });
