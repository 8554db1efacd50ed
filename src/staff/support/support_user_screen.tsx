/*
 * Draws the account that SupportUser loads: a spinner until the record is there, then the record
 * card, the token lists and, when some repair is allowed, the repairs. Observing the controller
 * lets repairs turn up as their flags are answered.
 */
import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import { SUPPORT_LINKS } from "../users/linkify";
import { RecordCard, Tokens } from "../users/record_card";
import { Repairs } from "../users/repairs";
import styles from "../users/user.module.css";
import { openSupportPage, supportFrame, trailLink } from "./trail";
import { SupportUser } from "./support_user";

const SupportUserScreen = observer(function SupportUserScreen({ controller }: { controller: SupportUser }) {
  const { user, repairs, work } = controller;
  if (!user) return <FullScreenSpinner />;
  // Takes these tokens out of the record, so they appear in lists of their own and not in the card
  // too.
  const { ios_tokens, android_tokens, ...record } = user;
  return (
    <section className={styles.layout}>
      <div className={styles.main}>
        <RecordCard record={record} links={SUPPORT_LINKS} />
        <Tokens title="IOS TOKENS" tokens={ios_tokens} empty="No IOS Tokens" />
        <Tokens title="ANDROID TOKENS" tokens={android_tokens} empty="No Android Tokens" />
        <Tokens title="WEB TOKENS" tokens={[]} empty="No Web Tokens" />
      </div>
      {repairs.length > 0 && <Repairs repairs={repairs} work={work} />}
    </section>
  );
});

export default defineScreen(SupportUser, SupportUserScreen, {
  // Whoever came by a name search gets a link that opens the same search again; without from, that
  // link is left out.
  frame: ({ from }) => {
    const search = from ? [trailLink("User Name Search", () => openSupportPage("userSearch", from))] : [];
    return supportFrame(...search, { text: "User Lookup" });
  },
});
