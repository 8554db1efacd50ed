/*
 * Asks whether the file is to bring new records or change existing ones, and hands the answer to
 * updater.choose. Nothing is kept here: DownloadStep and EditStep read the purpose from the same
 * updater.
 */
import type { ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { Add } from "../../design/icons/add";
import { Drawing } from "../../design/icons/drawing";
import { t } from "../../strings";
import { pluralOf } from "./labels";
import type { Updater } from "./updater";
import styles from "./updater.module.css";

/** Whether something new is to come, or what is there is to change. */
export function Choice({ updater }: { updater: Updater }) {
  const modelNamePlural = pluralOf(updater.type);
  const { orgName } = updater.options;
  // A plain function called during rendering, not a component, so it needs no props type or key.
  // Its purpose must be "new" or "edit", the values that the later steps compare with.
  const tile = (purpose: "new" | "edit", icon: ReactNode, label: string) => (
    <ButtonBase className={styles.tile} onClick={() => updater.choose(purpose)}>
      {icon}
      {label}
    </ButtonBase>
  );
  return (
    <DialogContent className={styles.content}>
      <h3>{t("bulkUpdate:addingOrEditing", { modelNamePlural, modelName: modelNamePlural, orgName })}</h3>
      <div className={styles.tiles}>
        {tile("new", <Add size={40} />, t("bulkUpdate:addNewModelNameCapitalized", { modelNamePlural }))}
        {tile(
          "edit",
          <Drawing size={40} />,
          t("bulkUpdate:editExistingModelNameCapitalized", { modelNamePlural }),
        )}
      </div>
    </DialogContent>
  );
}
