/*
 * Lists the children of a family account by name and lets each be removed after a confirmation.
 * The list is read from the account data held by the settings, and a removal that succeeds writes
 * a shorter array back there, which the list reads on its next render. Each row has its own busy
 * state, so a removal under way in one row leaves the buttons of the others free.
 */
import { observer } from "mobx-react-lite";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type { ChildSummary } from "../../core/records/account";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { wholeName } from "../../core/shared/names";
import { ask, flash } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

type Props = { settings: AccountSettingsController };

/** The children of a family account. They are removed by the family, or by an administrator of their school. */
export default observer(function RemoveChildren({ settings }: Props) {
  const { childArray } = settings.accountSettingsData;
  if (!childArray.length) return <p>There are currently no children associated with your account.</p>;
  // `toSorted` gives a sorted copy, so the shared array keeps its own order. A child without a
  // display name is compared as "" and comes before the named ones.
  const children = childArray.toSorted((one, other) =>
    (one.display_name ?? "").localeCompare(other.display_name ?? ""),
  );
  return (
    <ul className={styles.archives}>
      {children.map((child) => (
        <Child key={child.person_id} settings={settings} child={child} />
      ))}
    </ul>
  );
});

function Child({ settings, child }: Props & { child: ChildSummary }) {
  const { accountSettingsData, isOwn, userInfo } = settings;
  const { isBusy, run } = useOneAtATime();
  const { person_id, display_name, profile_photo_url, attends } = child;
  // `||` rather than `??`, so that an empty whole name falls back to the display name too.
  const name = wholeName(child) || display_name;

  const remove = async () => {
    const question = `Permanently remove ${name}'s journal from ${userInfo.person_id ? "this" : "your"} account?`;
    const message = isOwn
      ? `${question}\nThis cannot be undone.`
      : `${question}\n\n${t("families:homeCodeStays")}`;
    if (!(await ask({ message, ok: "REMOVE", tone: "DANGER" }))) return;
    // A parent's request names only the child, while an administrator's names the parent as well.
    const isDone = await run(() =>
      orTell(
        isOwn
          ? post("/api/person/parent/remove_child_from_parent", { child_id: person_id })
          : post("/api/org/remove_child_tool", { parent_id: userInfo.person_id, child_id: person_id }),
      ),
    );
    // A removal that fails leaves the child in the list, and the button can be pressed again.
    if (!isDone) return;
    // Filters the array as it is now, not as it was when the dialog opened. If children 1 and 2 of
    // 1, 2 and 3 are removed at nearly the same time, the later one to finish still leaves only 3.
    accountSettingsData.childArray = accountSettingsData.childArray.filter(
      (other) => other.person_id !== person_id,
    );
    // Menus and homes follow.
    if (isOwn) void refreshDashboardInfo();
    await (isOwn
      ? flash("Child Removed", 2000)
      : flash("Child successfully removed from family account", 1500));
  };
  return (
    <li className={styles.child}>
      <Avatar src={profile_photo_url} imageOnly />
      <span className={styles.childName}>
        <strong>{name}</strong>
        <span>{attends?.objects[0]?.name}</span>
      </span>
      <Button
        variant="outlined"
        color="error"
        size="small"
        className={styles.remove}
        isBusy={isBusy}
        onClick={() => void remove()}
      >
        {t("families:removeStudent")}
      </Button>
    </li>
  );
}
