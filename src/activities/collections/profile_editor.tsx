/*
 * Edits the public profile of an author in a dialog with two pages, one for the words and colour
 * and one for the photo. Loading copies the stored profile into an observable draft, which the
 * inputs change directly. The stored profile stays beside it, so that the two can be compared to
 * find unsaved work. A chosen photo waits in the model until saving sends it along with the draft,
 * and the dialog then closes with the profile from the reply.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { creationLimits } from "../../console/constants/creation_limits";
import { Show } from "../../console/elements/show";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { get, post } from "../../core/api/request";
import type { PublicProfile } from "../../core/records/activity";
import { Loaded } from "../../core/store/loaded";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { formOf } from "../library_requests";
import styles from "./collections.module.css";
import { PicturePage } from "./picture_page";
import { PublicFields, SaveNamed } from "./public_fields";
import { isChanged, type PublicWords } from "./public_words";

/**
 * Loading and saving both answer in this shape.
 */
interface ProfileReply {
  public_profile: PublicProfile;
}

/** How an author appears to those who find their activities. */
class ProfileEditor extends PagedModel<"main" | "photo", PublicProfile> {
  /**
   * The draft. It stays the same object throughout, and its properties are overwritten when the
   * profile arrives, so the inputs can hold on to it.
   */
  readonly fields = observable<PublicWords>({ name: "", description: "", theme: undefined });
  /** A data URL, until it is saved. */
  @observable accessor newPhoto: string | undefined;
  readonly profile = new Loaded(
    async () => {
      const params = { public_profile_id: this.profileId };
      const { public_profile: profile } = await get<ProfileReply>("/api/profile", params);
      // The server says display_name where the draft says name. A missing description becomes "",
      // which a text field can show.
      const { display_name: name, description = "", theme } = profile;
      runInAction(() => Object.assign(this.fields, { name, description, theme }));
      return profile;
    },
    { whenNeeded: true },
  );

  constructor(
    dialog: OpenDialog<PublicProfile>,
    private readonly profileId: string,
  ) {
    super(dialog, "main");
  }

  /**
   * A newly chosen photo is work by itself, and the words are compared only without one. The
   * stored profile is given a name from its display_name first, or else every profile would look
   * changed. Before it has loaded, the comparison is false.
   */
  override get holdsWork(): boolean {
    const { value: profile } = this.profile;
    return Boolean(
      this.newPhoto ?? isChanged(this.fields, profile && { ...profile, name: profile.display_name }),
    );
  }

  readonly save = async (): Promise<void> => {
    const { name, description, theme } = this.fields;
    // The words travel in the query and the theme as its id alone. The photo goes into the body.
    const query = { public_profile_id: this.profileId, name, description, theme: theme?.theme_id };
    // Preparing the form is part of this promise, so a failure there reaches orTell just as a
    // failed request does.
    const send = async () => {
      const body = await formOf({ profile_photo: this.newPhoto });
      return post<ProfileReply>("/api/profile/edit", null, { body, query });
    };
    const reply = await this.once(() => orTell(send()));
    // Without a reply the dialog stays open with the draft and the photo still in it.
    if (reply) this.dialog.close(reply.public_profile);
  };

  /**
   * Leads back to the main page in either case. A call without a photo keeps the one chosen
   * earlier, if there was one.
   */
  readonly takePicture = (photo?: string): void => {
    this.newPhoto = photo ?? this.newPhoto;
    this.returnTo("main");
  };
}

type Props = { model: ProfileEditor };

const Main = observer(function Main({ model }: Props) {
  // The new photo is shown in place of the stored one before it has been saved.
  const { fields, newPhoto } = model;
  return (
    <Show loaded={model.profile}>
      {({ profile_photo_url }) => (
        <div className={styles.form}>
          <div className={styles.photo}>
            <Avatar size={96} imageOnly altText="" src={newPhoto ?? profile_photo_url} />
            <Button color="primary" onClick={() => model.open("photo")}>
              Edit
            </Button>
          </div>
          <PublicFields
            fields={fields}
            name={{
              label: "Name",
              placeholder: "Your Public Display Name",
              maxLength: creationLimits.public_profile_display_name_character_limit,
            }}
            description={{
              label: "About",
              placeholder: "A short description about yourself...",
              maxLength: creationLimits.public_profile_description_character_limit,
            }}
            colorHeading="Profile Color"
          />
        </div>
      )}
    </Show>
  );
});

const PAGES: Record<"main" | "photo", DialogPage<ProfileEditor>> = {
  main: { title: "Edit My Profile", Body: Main, EndButton: SaveNamed },
  photo: {
    title: "Upload Profile Photo",
    Body: ({ model }) => <PicturePage fileTypes={[".png", ".jpg"]} onDone={model.takePicture} />,
    // Going back this way skips takePicture, so a photo that was picked but not confirmed is
    // dropped.
    back: (model) => model.returnTo("main"),
  },
};

interface ProfileEditorProps {
  dialog: OpenDialog<PublicProfile>;
  profileId: string;
}

export default function ProfileEditorDialog({ dialog, profileId }: ProfileEditorProps) {
  // One model for the life of the dialog, since the draft would be lost with it.
  const [model] = useState(() => new ProfileEditor(dialog, profileId));
  return <PagedDialog model={model} pages={PAGES} />;
}
