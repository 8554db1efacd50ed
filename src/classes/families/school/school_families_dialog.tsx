/*
 * Shows a school's family settings in a dialog, with a model whose leave dismisses it.
 */
import { useState } from "react";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { SchoolFamilies } from "./school_families";
import { SchoolFamiliesPage } from "./school_families_page";

interface Props {
  dialog: OpenDialog;
  orgId: string;
}

export default function SchoolFamiliesDialog({ dialog, orgId }: Props) {
  // The initializer runs at mount, so a later orgId doesn't reach the model.
  const [model] = useState(() => new SchoolFamilies(orgId, () => dialog.dismiss()));
  return <SchoolFamiliesPage model={model} />;
}
