/*
 * Runs the dialog in which somebody chooses the folders of a post or makes a new folder on the
 * way. A controller, made once per opening, loads the data and saves the result, while its choice
 * holds the sections, the ticked ids and the form of a new folder. As long as that form's data
 * exists, the form takes the place of the list; otherwise the list is shown once the sections have
 * come.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { AddButton } from "../../console/elements/add_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { BackButton, CheckButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import { noFolders } from "../../core/utils/folder_utils";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Waiting } from "../making/waiting";
import { FolderEditor } from "../../classes";
import { ManageTaggedFoldersController, type FiledThing } from "./manage_tagged_folders_controller";
import { TaggedFoldersList } from "./tagged_folders_list";
import styles from "./tagging.module.css";

interface TaggedFoldersEditorProps extends FiledThing {
  dialog: OpenDialog;
}

export default observer(function TaggedFoldersEditor({ dialog, ...filed }: TaggedFoldersEditorProps) {
  // The initializer runs only on the first render, so the controller keeps the props it was opened
  // with.
  const [controller] = useState(() => new ManageTaggedFoldersController(filed, dialog));
  const { choice, saving } = controller;
  useEffect(() => {
    void controller.start();
  }, [controller]);
  // The dialog gets a function, not a value, so it can read the current state of the work whenever
  // it asks. What askWhile returns becomes the cleanup of the effect.
  useEffect(() => dialog.askWhile(() => choice.holdsWork), [dialog, choice]);
  const { folderSections, inputData, creating } = choice;

  // While the folder is being created, the form gives way to the waiting sign and the check button
  // is off, so neither can submit a second time.
  if (inputData) {
    return (
      <>
        <ModalHeader
          title="New Folder"
          endButton={<CheckButton disabled={creating.isBusy} onClick={() => void choice.createNewFolder()} />}
        >
          <BackButton onClick={choice.leaveNewFolder} />
        </ModalHeader>
        <DialogContent>
          {creating.isBusy ? (
            <Waiting>Saving...</Waiting>
          ) : (
            <FolderEditor inputData={inputData} onSubmit={() => void choice.createNewFolder()} />
          )}
        </DialogContent>
      </>
    );
  }
  const isInstructor = accountStore.isInstructor();
  // Null means that the sections are still loading, which must not count as empty, or the
  // invitation to create a folder would show too early.
  const isEmpty = folderSections !== null && noFolders(folderSections);
  // Teachers see this button in one place at a time: in the body beside the help link when there
  // are no folders, otherwise in the actions at the bottom. For others it is false, which renders
  // nothing.
  const createButton = isInstructor && (
    <AddButton onClick={choice.describeNewFolder}>+ Create a Folder!</AddButton>
  );
  return (
    <>
      <ModalHeader
        title="Select Folders"
        endButton={
          <CheckButton
            disabled={saving.isBusy || !folderSections}
            onClick={() => void controller.submitNewTags()}
          />
        }
      />
      <DialogContent>
        {saving.isBusy || !folderSections ? (
          <Waiting>{saving.isBusy ? "Saving..." : undefined}</Waiting>
        ) : (
          <TaggedFoldersList
            folderSections={folderSections}
            checkedFolderIds={choice.checkedFolderIds}
            item={filed.item}
          />
        )}
        {isEmpty && isInstructor && (
          <div className={styles.empty}>
            {createButton}
            <a href={HELP_CENTER_URLS.setupFolders} target="_blank" rel="noopener noreferrer">
              Show me how
            </a>
          </div>
        )}
      </DialogContent>
      {folderSections && !isEmpty && createButton && <DialogActions>{createButton}</DialogActions>}
    </>
  );
});
