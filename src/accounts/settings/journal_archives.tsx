/*
 * Lists the journals open to the current role and downloads one of them as a zip. A click on a row
 * stores its item in `itemInWork`, which marks that row and disables the download buttons of all
 * rows. A flag then picks the route: either `download` asks for the address itself and clears the
 * item, or the modal appears, hands its file to `takeFile` and clears the item through `finish`.
 * Both routes pass an address to `openFile`, which checks it before saving.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { tellError } from "../../console/alerts/or_tell";
import { DownloadFileModal } from "../../console/download_file/download_file_modal";
import { ActionRow } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { flagStore } from "../../core/flags/flag_store";
import { Loaded } from "../../core/store/loaded";
import { saveFileFrom } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { tell } from "../../design/dialogs/ask";
import styles from "./step.module.css";

/** A journal that one may take along: of one student in one class. */
interface ClassExportItem {
  class_id: string;
  class_name: string;
  child_id: string;
  child_name: string;
}

const CONTENTS = "including images, videos, audio recordings, and text captions.";

class DownloadStudentDataController {
  readonly items = new Loaded(
    async () => {
      // Any role other than teacher, students included, uses the parent path.
      const role = accountStore.currentRole === "teacher" ? "teacher" : "parent";
      const path = `/api/person/${role}/get_student_class_ids`;
      return (await get<{ class_export_items: ClassExportItem[] }>(path)).class_export_items;
    },
    { whenNeeded: true },
  );
  /** Its zip is being made. */
  @observableRef accessor itemInWork: ClassExportItem | null = null;

  /**
   * The order of the cases counts: being both student and parent is tested before the teacher
   * role, and the child's wording is left for whoever matches none of the others.
   */
  get words(): { heading: string; label: string } {
    const isStudent = accountStore.isStudent();
    const whose =
      isStudent && accountStore.isParent()
        ? "yours and your child's Kivora journals"
        : accountStore.currentRole === "teacher"
          ? "your students' Kivora journal"
          : isStudent
            ? "your Kivora journal"
            : "your child's Kivora journal";
    // The combined wording starts with "yours", not with "your child's", so a student who is also
    // a parent gets "Student:", while someone who is just a parent gets "Child:".
    return {
      heading: `Download a .zip archive of ${whose}, ${CONTENTS}`,
      label: whose.startsWith("your child's") ? "Child:" : "Student:",
    };
  }

  /** Larger journals take long, so a window of their own follows how far they are. */
  get hasProgress(): boolean {
    return flagStore.isOn("enable-async-journal-downloads-class-app");
  }

  download = async (item: ClassExportItem): Promise<void> => {
    this.itemInWork = item;
    // With the progress window, setting `itemInWork` is all there is to do here: the component
    // renders the modal from it, and the item stays set until the modal calls `finish`.
    if (this.hasProgress) return;
    const { class_id, child_id, child_name, class_name } = item;
    try {
      const { redirect_url } = await get<{ redirect_url?: string }>("/api/export/download_zip", {
        student_id: child_id,
        class_id,
      });
      // An answer without an address counts as an empty journal, not as a failure.
      if (redirect_url) {
        openFile(redirect_url);
        void tell({
          title: "Download Started!",
          message: "Downloading journal archives can take a while depending on your Internet connection.",
        });
      } else {
        void tell({ message: `Sorry - ${child_name} hasn't added any items to ${class_name} yet!` });
      }
    } catch (error) {
      void tellError(error);
    } finally {
      // Runs after a success, an empty journal and a failed request alike; without it the buttons
      // would stay disabled.
      this.finish();
    }
  };

  /**
   * An arrow function, because the modal receives it bare as `onExit`.
   */
  finish = (): void => {
    this.itemInWork = null;
  };

  /**
   * Leaves `itemInWork` as it is, so the modal stays mounted until its `onExit` runs.
   */
  takeFile = (item: ClassExportItem, url: string | null | undefined): void => {
    if (url) openFile(url);
    else void tell({ message: `There are no items to download yet for ${item.child_name}!` });
  };
}

/** Files of our own come from their own origin. */
function openFile(address: string): void {
  const { origin } = window.location;
  // `canParse` goes first because `new URL` throws on a malformed address. A relative one such as
  // "/a.zip" takes the page's origin.
  const url = URL.canParse(address, origin) && new URL(address, origin);
  // An https address passes from any host; another scheme needs the origin of the page or of
  // `filesOrigin`.
  if (url && (url.protocol === "https:" || [origin, buildSettings.filesOrigin].includes(url.origin))) {
    saveFileFrom(url);
  }
}

export default observer(function JournalArchives() {
  // The initializer runs once per mount, so a rerender keeps the loaded list and the item in work.
  const [controller] = useState(() => new DownloadStudentDataController());
  const { itemInWork, words } = controller;
  return (
    <div className={styles.step}>
      <p>{words.heading}</p>
      <Show loaded={controller.items} empty={<p>There are no journals to download.</p>}>
        {(items) => (
          <ul className={styles.archives}>
            {items.map((item) => {
              // Compares by identity, which works because `itemInWork` holds a reference to the
              // clicked item, not a converted copy.
              const isInWork = item === itemInWork;
              return (
                <ActionRow
                  key={`${item.class_id} ${item.child_id}`}
                  actions={
                    <Button
                      variant="outlined"
                      color="primary"
                      aria-label={
                        isInWork ? undefined : `Download Journal: ${item.child_name}, ${item.class_name}`
                      }
                      disabled={itemInWork !== null}
                      isBusy={isInWork && !controller.hasProgress}
                      onClick={() => void controller.download(item)}
                    >
                      {isInWork ? "Preparing Zip" : "Download Journal"}
                    </Button>
                  }
                >
                  {item.class_name}
                  <small>
                    {words.label} {item.child_name}
                  </small>
                </ActionRow>
              );
            })}
          </ul>
        )}
      </Show>
      {itemInWork && controller.hasProgress && (
        <DownloadFileModal
          title="Downloading Journal..."
          downloadUrl="/api/export/download_journal_zip"
          downloadUrlParams={{ class_id: itemInWork.class_id, student_id: itemInWork.child_id }}
          onExit={controller.finish}
          onFileReady={(url) => controller.takeFile(itemInWork, url)}
        />
      )}
    </div>
  );
});
