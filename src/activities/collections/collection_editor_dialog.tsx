/*
 * Draws the dialog for editing a collection over a CollectionEditor, which holds all the state.
 * The main page has the public fields and, where the model allows them, the editorial options; a
 * row there leads to the page for one picture and back. The components keep nothing that has to
 * outlive a change of page.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { creationLimits } from "../../console/constants/creation_limits";
import { LinkRow, SettingsSection } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { ActivityCollection } from "../../core/records/activity";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { CollectionEditor, PICTURES, type CollectionPage, type PictureName } from "./collection_editor";
import styles from "./collections.module.css";
import { PicturePage } from "./picture_page";
import { PublicFields, SaveNamed } from "./public_fields";

type Props = { model: CollectionEditor };

const Main = observer(function Main({ model }: Props) {
  return (
    <Show loaded={model.collection}>
      {(collection) => (
        <div className={styles.form}>
          <PublicFields
            fields={model.fields}
            name={{
              label: "Collection Name",
              placeholder: "Name your collection",
              maxLength: creationLimits.prompt_collection_name_character_limit,
            }}
            description={{
              label: "Collection Description",
              placeholder: "Describe your collection...",
              maxLength: creationLimits.prompt_collection_description_character_limit,
            }}
            colorHeading="Collection Color"
          />
          {model.isEditorial && <EditorialOptions model={model} collection={collection} />}
        </div>
      )}
    </Show>
  );
});

/**
 * Gets the loaded collection from Main, so its rows can call the model's dialogs, which need it.
 */
const EditorialOptions = observer(function EditorialOptions({
  model,
  collection,
}: Props & { collection: ActivityCollection }) {
  // The resources appear only with a prompt_count above 0. Boolean matters there, since React
  // would print a bare 0.
  return (
    <>
      <SettingsSection title="EDITORIAL OPTIONS">
        <LinkRow label="Change Activity Order" onClick={() => void model.changeOrder()} />
        {(Object.keys(PICTURES) as PictureName[]).map((name) => {
          // A newly chosen picture goes before the saved one, so the row shows the choice before
          // it is saved. PICTURES leads from the name to the field: webCard reads
          // web_card_image_url.
          const picture = model.newPictures.get(name) ?? collection[PICTURES[name]];
          return (
            <LinkRow key={name} label={`${name} Image`} onClick={() => model.choosePicture(name)}>
              {picture && <img src={picture} alt="" className={styles.thumbnail} />}
            </LinkRow>
          );
        })}
      </SettingsSection>
      {Boolean(collection.prompt_count) && (
        <SettingsSection title="Implementation Resources">
          <LinkRow label="View / Update" onClick={() => void model.changeResources()} />
        </SettingsSection>
      )}
    </>
  );
});

const PAGES: Record<CollectionPage, DialogPage<CollectionEditor>> = {
  main: { title: "Edit Collection", Body: Main, EndButton: SaveNamed },
  picture: {
    // A function, because the title depends on the picture chosen last, as in "Upload Image:
    // webCard".
    title: ({ pictureName }) => `Upload Image: ${pictureName}`,
    // takePicture can be handed over without its model, being an arrow function that keeps its own
    // this.
    Body: ({ model }) => <PicturePage fileTypes={[".png"]} onDone={model.takePicture} />,
    // Goes back without touching the pictures chosen so far.
    back: (model) => model.goBack(),
  },
};

interface CollectionEditorDialogProps {
  dialog: OpenDialog<ActivityCollection>;
  collectionId: string;
}

export default function CollectionEditorDialog({ dialog, collectionId }: CollectionEditorDialogProps) {
  // The initializer runs only on the first render, so what was typed survives later ones. Another
  // collectionId therefore needs a newly mounted dialog.
  const [model] = useState(() => new CollectionEditor(dialog, collectionId));
  return <PagedDialog model={model} pages={PAGES} />;
}
