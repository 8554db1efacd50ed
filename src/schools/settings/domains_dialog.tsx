/*
 * Lists a school's email domains and lets one add or remove them. The list is read from
 * orgDataManager and never copied into local state, so it is the stored school that decides what
 * is shown; the only state kept here is the typed text. Adding and removing share one function,
 * which differs just by path and reports failure through its result.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { CheckedForm } from "../../console/elements/checked_form";
import { ModalHeader } from "../../console/elements/modal_header";
import { ActionRow } from "../../console/elements/settings_rows";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { ask, withSpinner } from "../../design/dialogs/ask";
import styles from "./settings.module.css";

interface DomainsDialogProps {
  orgId: string;
}

/** The ends of the addresses with which teachers belong to the school. */
export default observer(function DomainsDialog({ orgId }: DomainsDialogProps) {
  const [typed, setTyped] = useState("");
  // A school may come without the field, which then counts as having no domains and shows "No
  // domains."
  const { valid_domains = [] } = orgDataManager.get(orgId);

  // The template type admits exactly two paths, add_domain and remove_domain, so any other is a
  // compile error. The spinner covers the whole change, and orTell wraps both, so its result is
  // what callers test.
  const change = (path: `/api/org/${"add" | "remove"}_domain`, domain: string) =>
    orTell(withSpinner("Saving...", orgDataManager.change(path, { org_id: orgId, domain })));

  const remove = async (domain: string) => {
    // Nothing is sent unless the question is confirmed.
    if (await ask({ message: `Remove ${domain}?` })) await change("/api/org/remove_domain", domain);
  };

  return (
    <>
      <ModalHeader title="Domains" />
      <DialogContent className={styles.page}>
        {valid_domains.length ? (
          <ul>
            {valid_domains.map((domain) => (
              <ActionRow
                key={domain}
                actions={
                  <Link aria-label={`Remove: ${domain}`} onClick={() => void remove(domain)}>
                    Remove
                  </Link>
                }
              >
                {domain}
              </ActionRow>
            ))}
          </ul>
        ) : (
          <p>No domains.</p>
        )}
        <CheckedForm
          className={styles.invite}
          onSubmit={async () => {
            // The field is emptied after a success only; after a failure the text stays to be
            // corrected or sent again.
            if (await change("/api/org/add_domain", typed)) setTyped("");
          }}
        >
          <TextField
            fullWidth
            aria-label="Add a domain"
            placeholder="Add a domain"
            value={typed}
            onChange={({ target }) => setTyped(target.value)}
          />
          <Button type="submit" variant="contained">
            Add Domain
          </Button>
        </CheckedForm>
      </DialogContent>
    </>
  );
});
