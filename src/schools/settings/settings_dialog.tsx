/*
 * Makes the settings model once, in the state's initializer, so that redraws keep the same page
 * and edits, and gives it to the paged dialog.
 */
import { useState } from "react";
import { PagedDialog } from "../../console/paged_dialog/paged_dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { SETTINGS_PAGES } from "./pages";
import { SchoolSettings } from "./school_settings";

export default function SettingsDialog({ dialog, orgId }: { dialog: OpenDialog<unknown>; orgId: string }) {
  const [model] = useState(() => new SchoolSettings(dialog, orgId));
  return <PagedDialog model={model} pages={SETTINGS_PAGES} />;
}
