import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { OBJECT_CREATION_LIMITS } from "../../console/constants/creation_limits";
import { Show } from "../../console/elements/loaded";
import { LinkRow, SettingsSection } from "../../console/elements/settings_rows";
import { CheckButton } from "../../console/elements/square_buttons";
import { ThemePicker } from "../../console/elements/theme_picker";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { ActivityCollection } from "../../core/records/activity";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { CollectionEditor, PICTURES, type CollectionPage, type PictureName } from "./collection_editor";
import styles from "./collections.module.css";
import { PicturePage } from "./picture_page";

type Props = { model: CollectionEditor };

const Main = observer(function Main({ model }: Props) {
  const { fields } = model;
  const set = (change: Partial<typeof fields>) => runInAction(() => Object.assign(fields, change));
  return (
    <Show loaded={model.collection}>
      {(collection) => (
        <div className={styles.form}>
          <TextField
            fullWidth
            label="Collection Name"
            placeholder="Name your collection"
            maxLength={OBJECT_CREATION_LIMITS.PROMPT_COLLECTION_NAME_CHAR_LIMIT}
            value={fields.name}
            onChange={({ target }) => set({ name: target.value })}
          />
          <TextField
            multiline
            fullWidth
            label="Collection Description"
            placeholder="Describe your collection..."
            maxLength={OBJECT_CREATION_LIMITS.PROMPT_COLLECTION_DESCRIPTION_CHAR_LIMIT}
            value={fields.description}
            onChange={({ target }) => set({ description: target.value })}
          />
          <h3>Collection Color</h3>
          <ThemePicker selected={fields.theme} onSelect={(theme) => set({ theme })} />
          {model.isEditorial && <EditorialOptions model={model} collection={collection} />}
        </div>
      )}
    </Show>
  );
});

const EditorialOptions = observer(function EditorialOptions({
  model,
  collection,
}: Props & { collection: ActivityCollection }) {
  return (
    <>
      <SettingsSection title="EDITORIAL OPTIONS">
        <LinkRow label="Change Activity Order" onClick={() => void model.changeOrder()} />
        {(Object.keys(PICTURES) as PictureName[]).map((name) => {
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

const Save = observer(function Save({ model }: Props) {
  return (
    <CheckButton disabled={!model.fields.name.trim() || model.isBusy} onClick={() => void model.save()} />
  );
});

const PAGES: Record<CollectionPage, DialogPage<CollectionEditor>> = {
  main: { title: "Edit Collection", Body: Main, EndButton: Save },
  picture: {
    title: ({ pictureName }) => `Upload Image: ${pictureName}`,
    Body: ({ model }) => <PicturePage fileTypes={[".png"]} onDone={model.takePicture} />,
    back: (model) => model.goBack(),
  },
};

interface CollectionEditorDialogProps {
  dialog: OpenDialog<ActivityCollection>;
  collectionId: string;
}

export default function CollectionEditorDialog({ dialog, collectionId }: CollectionEditorDialogProps) {
  const [model] = useState(() => new CollectionEditor(dialog, collectionId));
  return <PagedDialog model={model} pages={PAGES} />;
}
