/*
 * Joins the table of pages with a new model for each opened dialog. A start page that isn't known
 * is dropped, and the model then begins with the list.
 */
import { pagedDialog } from "../../console/paged_dialog/paged_dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import type { ScannedBlog } from "../blogs/connected_blogs";
import { SettingsModel } from "./settings_model";
import { SETTINGS_PAGES } from "./pages";

interface SettingsDialogProps {
  dialog: OpenDialog<unknown>;
  classId: string;
  /** The page at which they open; any other word opens the list of all settings. */
  startPage?: string;
  scannedBlog?: ScannedBlog;
}

type StartPage = NonNullable<SettingsModel["startPage"]>;

/**
 * "invite_coteacher" has no entry in the table, so it is allowed by name; the model picks the
 * right teachers page for it after loading.
 */
const isPage = (name = ""): name is StartPage => name === "invite_coteacher" || name in SETTINGS_PAGES;

export default pagedDialog(
  SETTINGS_PAGES,
  ({ dialog, classId, startPage, scannedBlog }: SettingsDialogProps) =>
    new SettingsModel(dialog, classId, isPage(startPage) ? startPage : undefined, scannedBlog),
);
