/*
 * Puts the folder manager together from a table of three pages that share one Folders model. A row
 * of the list opens the page for editing, and the create button opens the one for a new folder.
 * The components hold no state: they draw what the model has and call its methods, which decide
 * when a page is left. Those that read changing values of the model are observers, so they follow
 * it without props being passed anew.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { AddButton } from "../../console/elements/add_button";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { pagedDialog, Pictured, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { noFolders } from "../../core/utils/folder_utils";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Right } from "../../design/icons/right";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { FolderEditor } from "./folder_editor";
import { t } from "../../strings";
import { FolderGlyph } from "./folder_glyph";
import { Folders, type FoldersPage } from "./folders";
import styles from "./folders.module.css";

type Props = { model: Folders };

/**
 * Sorts a copy of each section's folders, because sort works in place and would reorder the
 * model's own array while drawing. A new folder is pushed to the end there, yet appears by name
 * here: "Maths" lands between "Art" and "Science".
 */
const FolderList = observer(function FolderList({ model }: Props) {
  return (
    <Show loaded={model.sections} isEmpty={noFolders} empty={<NoFolders model={model} />}>
      {(sections) =>
        sections.map(({ name, tags }, index) => (
          // eslint-disable-next-line react/no-array-index-key -- sections have no id
          <section key={index}>
            {name && tags.objects.length > 0 && <h3 className={styles.heading}>{name}</h3>}
            {[...tags.objects]
              .sort((one, other) => one.tag_name.localeCompare(other.tag_name))
              .map((folder) => (
                <ButtonBase key={folder.tag_id} className={styles.row} onClick={() => model.edit(folder)}>
                  <FolderGlyph folder={folder} />
                  <span className={styles.name} dir="auto">
                    {folder.tag_name}
                  </span>
                  <span className={styles.count}>{t("common:itemWithCount", { count: folder.count })}</span>
                  <Right size={20} />
                </ButtonBase>
              ))}
          </section>
        ))
      }
    </Show>
  );
});

/**
 * describeNew can be handed over bare, since it is an arrow function that keeps its own `this`.
 */
function NoFolders({ model }: Props) {
  return (
    <Pictured picture={IMAGE_PATHS.EMPTY_STATES.no_folders}>
      <p>Create folders to organize work in your class by theme, subject area or project.</p>
      <AddButton onClick={model.describeNew}>+ Create a Folder!</AddButton>
      <a href={HELP_CENTER_URLS.setupFolders} target="_blank" rel="noopener noreferrer">
        Show me how
      </a>
    </Pictured>
  );
}

const CreateButton = observer(function CreateButton({ model }: Props) {
  // Until the sections have loaded an empty list stands in for them. When there are no folders the
  // list page shows its own create button, so the footer leaves this one out.
  if (noFolders(model.sections.value ?? [])) return null;
  return <AddButton onClick={model.describeNew}>+ Create a Folder!</AddButton>;
});

/**
 * Disabled while a request is under way. The press itself removes nothing yet, as the model asks
 * first.
 */
const RemoveButton = observer(function RemoveButton({ model }: Props) {
  return (
    <Button color="error" disabled={model.isBusy} onClick={() => void model.remove()}>
      Remove Folder from Class
    </Button>
  );
});

/**
 * Does the same as submitting the form of the new folder page.
 */
const SaveButton = observer(function SaveButton({ model }: Props) {
  return <CheckButton disabled={model.isBusy} onClick={() => void model.create()} />;
});

/**
 * Reads `input` while drawing, so a form that the model replaces is shown at once.
 */
const NewFolder = observer(function NewFolder({ model }: Props) {
  return <FolderEditor inputData={model.input} onSubmit={() => void model.create()} />;
});

/**
 * Submitting and going back both call save, so this page needs no button for it.
 */
const EditedFolder = observer(function EditedFolder({ model }: Props) {
  return <FolderEditor inputData={model.input} onSubmit={() => void model.save()} />;
});

/**
 * Keyed by FoldersPage, so a page name added there will not compile until it has an entry here.
 */
const PAGES: Record<FoldersPage, DialogPage<Folders>> = {
  folder_list: { title: "Manage Folders", Body: FolderList, Footer: CreateButton },
  edit_folder: {
    title: "Edit Folder",
    Body: EditedFolder,
    Footer: RemoveButton,
    // The model does the leaving: with an empty name it tells so and stays on the page.
    back: (model) => void model.save(),
  },
  create_folder: {
    title: "New Folder",
    Body: NewFolder,
    EndButton: SaveButton,
    // Returns to the list only after a yes to the question.
    back: (model) => void model.leaveNew(),
  },
};

/**
 * Each dialog gets a model of its own, so forms and loaded sections are not shared between two
 * openings.
 */
export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<unknown>; classId: string }) => new Folders(dialog, classId),
);
