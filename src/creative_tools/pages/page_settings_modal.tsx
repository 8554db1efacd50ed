/*
 * Shows a modal in which the user picks the aspect ratio of the current page. showPageSettings
 * opens it with the settings read from that page, and each choice goes both into the modal's own
 * state and through a callback to the canvas scene. Closing therefore has nothing left to save or
 * take back.
 */
import { useState } from "react";
import { useText } from "../../strings";
import { getPageSettings, LabeledSelect, SettingsModal, type PageSettings } from "../../canvas";
import type { EditorStore } from "../editor_store";
import { openDialog } from "../screen/open_dialog";

/** As they are stored with pages. */
const RATIOS = { freeform: 0, computer: 1.7778, tablet: 1.3333 };

interface Props {
  initialPageSettings: PageSettings;
  /**
   * When false the size choice is left out, and the modal has only its title.
   */
  isSizeEditable: boolean;
  onChangePageSettings: (settings: PageSettings) => void;
  removeModal: () => void;
}

/** What is chosen holds at once. */
function PageSettingsModal({
  initialPageSettings,
  isSizeEditable,
  onChangePageSettings,
  removeModal,
}: Props) {
  const t = useText();
  // The prop is read on the first render only. From then on this copy leads, and a change made to
  // the page elsewhere doesn't reach the open modal.
  const [settings, setSettings] = useState(initialPageSettings);
  return (
    <SettingsModal open p={4} title={t("creativeTools:pageSettingsModalTitle")} onClose={removeModal}>
      {isSizeEditable && (
        <LabeledSelect
          label={t("creativeTools:pageSettingsPageSize")}
          options={[
            { value: RATIOS.freeform, label: t("creativeTools:pageSettingsPageSizeFreeform") },
            { value: RATIOS.computer, label: t("creativeTools:pageSettingsPageSizeComputer") },
            { value: RATIOS.tablet, label: t("creativeTools:pageSettingsPageSizeTablet") },
          ]}
          value={settings.fixedAspectRatio || RATIOS.freeform}
          onUpdate={(fixedAspectRatio) => {
            // The spread carries the other settings along, since the callback takes a whole
            // PageSettings: choosing tablet on a page with canDelete false passes on canDelete
            // false with fixedAspectRatio 1.3333. The new object is named because settings still
            // holds the old one until the next render.
            const changed = { ...settings, fixedAspectRatio };
            setSettings(changed);
            onChangePageSettings(changed);
          }}
        />
      )}
    </SettingsModal>
  );
}

/**
 * Needs a current page: there is none while pages are still being made of photos.
 */
export async function showPageSettings(editor: EditorStore): Promise<void> {
  const { canvas, pages, flags } = editor;
  await openDialog(editor, (close) => (
    <PageSettingsModal
      initialPageSettings={getPageSettings(pages.currentPage!)}
      isSizeEditable={flags.value("canvas-aspect-ratio-behavior") === "editable"}
      onChangePageSettings={(settings) => canvas.scene?.editing.updatePageSettings(settings)}
      removeModal={() => close()}
    />
  ));
}
