/*
 * Loads a family account by the parent's email and removes a child from it by id. Two forms share
 * the state: the first fills `family`, and the second appears once that is there. After a removal
 * the family is loaded again, so the list of children comes from the service and isn't edited
 * here.
 */
import { useState } from "react";
import { get, post } from "../../../core/api/request";
import type { FamilyAccount } from "../../../core/records/support_tools";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import { PersonLink } from "../../frame/person_link";
import styles from "../../frame/tool.module.css";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const FLASH_MS = 1500;

export function RemoveChild() {
  const [email, setEmail] = useState("");
  const [childId, setChildId] = useState("");
  const [family, setFamily] = useState<FamilyAccount>();

  // Serves the first form and the reload after a removal, hence the address as a parameter instead
  // of a read of the box.
  const load = async (wait: Wait, parent_email: string) => {
    const found = await wait(get<FamilyAccount>("/api/org/remove_child_tool", { parent_email }));
    // The family on show and the pasted id both stay if nothing comes back.
    if (!found) return;
    setFamily(found);
    // Emptied together with the change of family, so that an id pasted for one family isn't
    // carried over to the next.
    setChildId("");
  };

  // Gets the family on show, so the parent's id belongs to the children listed, even if another
  // address has been typed since.
  const remove = async (wait: Wait, { parent }: FamilyAccount) => {
    const child_id = childId.trim();
    if (!child_id) return tell({ message: "Please paste a child ID." });
    const isSure = await ask({
      message: "Are you sure you want to remove this child?",
      ok: "remove child",
      tone: "DANGER",
    });
    if (!isSure) return;
    // A missing reply stops here, before success is announced or the list reloaded.
    if (!(await wait(post("/api/org/remove_child_tool", { parent_id: parent.id, child_id })))) return;
    // Not awaited, so the reload starts at once and doesn't wait for the notice to go.
    void flash("Child successfully removed from family account", FLASH_MS);
    // Uses the loaded parent's address, as the email box may hold something else by now.
    await load(wait, parent.email);
  };

  return (
    <>
      <ToolForm
        button="Get Associated Children"
        isReady={email.trim() !== ""}
        run={(wait) => load(wait, email.trim())}
      >
        <TextBox label="Parent Email" value={email} onChange={setEmail} />
      </ToolForm>
      {family && (
        <>
          <ToolForm isQuiet button="Remove Child" run={(wait) => remove(wait, family)}>
            <TextBox
              label="Paste ID of child you want to remove here"
              value={childId}
              onChange={setChildId}
            />
          </ToolForm>
          <h2>- parent -</h2>
          <ul className={styles.record}>
            <li>Parent Name: {family.parent.name}</li>
            <li>Parent Email: {family.parent.email}</li>
            <li>
              Parent ID: <PersonLink id={family.parent.id} />
            </li>
          </ul>
          <h2>- children -</h2>
          {family.children.map(({ id, name, class_list }) => (
            <ul key={id} className={styles.record}>
              <li>Child Name: {name}</li>
              {class_list.map(({ class_name }, place) => (
                // eslint-disable-next-line react/no-array-index-key -- two classes may have one name
                <li key={place}>Class: {class_name}</li>
              ))}
              <li>
                Child ID: <PersonLink id={id} />
              </li>
            </ul>
          ))}
        </>
      )}
    </>
  );
}
