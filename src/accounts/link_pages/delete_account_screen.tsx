/*
 * Signs out whoever uses the device, has the link's token validated, shows what would go with the
 * account and deletes it after a confirmation. The controller creates the loader in `belongings`
 * once the sign-out is through; until then the screen shows the waiting page. Afterwards Linked
 * hands the loaded value to Deletion, whose button starts the deletion. Both requests carry the
 * same token from the route.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import { post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";
import { Button } from "../../design/core/button";
import { ask } from "../../design/dialogs/ask";
import { isolated, useText } from "../../strings";
import { FormPage, FormPageWaiting } from "../shared/form_page";
import { Linked } from "../shared/linked";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";

/** What goes with the account. */
interface Belongings {
  email: string;
  org_count?: number;
  class_count: number;
  item_count?: number;
  conversation_count: number;
  /** What others lose: classes with children that nobody else teaches, and what stands below posts. */
  ending_classes: string[];
  comment_count: number;
}

/**
 * Shared by the button of the page and that of the dialog, so that both name the same act.
 */
const CONFIRM = "Permanently Delete Account";

/** The last step, by the link of the mail that somebody asked for in their settings. */
class DeleteAccountController extends LinkedPage {
  @observableRef accessor belongings: Loaded<Belongings> | null = null;
  readonly #params = { delete_token: this.route.params.deleteToken };

  override start(): void {
    // Wrapped in a function and given to Loaded only after the sign-out, so the token isn't
    // validated while the earlier session still ends.
    const load = () => post<Belongings>("/api/auth/validate_delete_token", this.#params);
    void this.signOut("delete_account").then(() => (this.belongings = new Loaded(load)));
  }

  askToDelete = async (): Promise<void> => {
    const message = "Are you sure you want to delete your account? ";
    // The imported `ask` is the dialog, whereas `this.ask` below belongs to the controller and
    // runs the request. Anything but a confirmation ends here, before the server hears of it.
    if (!(await ask({ message, ok: CONFIRM, tone: "DANGER", isStacked: true }))) return;
    const isDeleted = await this.ask(async () => {
      await post("/api/person/delete_account", this.#params);
      // Gives success a truthy value of its own, whatever the reply holds, because the line after
      // the request goes by that alone.
      return true;
    });
    if (isDeleted && !this.signal.aborted) navService.goToPath("/login", true);
  };
}

/**
 * The plural is used for every count but 1: countOf(1, "class", "classes") gives "1 class", and 3
 * gives "3 classes". Words that don't just take an "s" must pass their own plural.
 */
function countOf(count: number, thing: string, plural = `${thing}s`): string {
  return `${count} ${count === 1 ? thing : plural}`;
}

export default defineScreen(
  DeleteAccountController,
  observer(function DeleteAccountScreen({ controller }) {
    const { belongings } = controller;
    if (!belongings) return <FormPageWaiting />;
    return (
      <FormPage>
        <Linked loaded={belongings}>
          {(value) => <Deletion belongings={value} controller={controller} />}
        </Linked>
      </FormPage>
    );
  }),
  { frame: () => linkedPageFrame() },
);

interface DeletionProps {
  belongings: Belongings;
  controller: DeleteAccountController;
}

/**
 * The screen above may use this constant before its definition, since it reads it only when it
 * renders, after the whole module has run.
 */
const Deletion = observer(function Deletion({ belongings, controller }: DeletionProps) {
  const t = useText();
  const { isLoading } = controller;
  const { email, org_count, class_count, item_count, conversation_count } = belongings;
  const { ending_classes, comment_count } = belongings;
  // A father has no classes, and need not read about them.
  const list = [
    org_count && countOf(org_count, "school"),
    class_count && countOf(class_count, "class", "classes"),
    item_count && countOf(item_count, "item"),
    conversation_count && countOf(conversation_count, "conversation"),
  ].filter((text) => typeof text === "string");
  // Only strings are left in `list`: a count of 0 or an absent one makes `&&` yield 0 or
  // undefined, which the filter drops. With 1 school, 0 classes and 3 items it holds "1 school"
  // and "3 items".
  return (
    <>
      <h1>Permanently delete account?</h1>
      <p>
        By clicking the button below, your Kivora account associated with <strong>{email}</strong> will be
        deleted.
      </p>
      <p>
        When your account is deleted, you will no longer be able to access your account
        {list.length > 0 && <>, including: {t("common:list", { list })}</>}.
      </p>
      {ending_classes.length > 0 && (
        <p>
          Classes without another teacher end for everybody:{" "}
          <strong>{t("common:list", { list: ending_classes.map(isolated) })}</strong>.
        </p>
      )}
      {comment_count > 0 && (
        <p>{countOf(comment_count, "comment")} of yours will disappear from the journals.</p>
      )}
      <Button
        variant="contained"
        color="error"
        size="large"
        isBusy={isLoading}
        onClick={() => void controller.askToDelete()}
      >
        {CONFIRM}
      </Button>
    </>
  );
});
