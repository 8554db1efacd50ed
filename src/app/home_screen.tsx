/*
 * Shows the name of the account with a button to sign out. The values come from `accountStore`,
 * and the observer draws again when they change.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { accountStore } from "../core/account/account_store";
import { NativeBridge } from "../core/host/native_bridge";
import { Button } from "../design/core/button";
import { t } from "../strings";
import { DevelopmentSignIn } from "./development_sign_in";
import styles from "./home_screen.module.css";

/** Says who is signed in, until the console stands here. */
export const HomeScreen = observer(function HomeScreen() {
  // Runs once after the first render, even when nobody is signed in.
  useEffect(() => NativeBridge.notifyFinishedLoadingScreen(), []);
  const { authUser, authClass, status } = accountStore;
  // Without a person's name the class's stands in; with neither, the paragraph is left out.
  const name = authUser?.display_name ?? authClass?.name;
  return (
    <main className={styles.page}>
      <img src="/kivora_mark.svg" alt="" className={styles.mark} />
      <h1 className={styles.title}>Kivora</h1>
      {name && <p data-testid=":signed-in-as">{name}</p>}
      {status !== "LOGGED_OUT" && (
        <Button variant="outlined" testId=":sign-out" onClick={() => void accountStore.logout()}>
          {t("common:signOut")}
        </Button>
      )}
      <DevelopmentSignIn />
    </main>
  );
});
