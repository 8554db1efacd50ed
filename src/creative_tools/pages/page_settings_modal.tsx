import { useState } from "react";
import { useContainerFeatureFlag } from "../../core/store/containers";
import { useText } from "../../strings";
import { canvasUtils, LabeledSelect, SettingsModal, type PageSettings } from "../../canvas";
import type { EditorStore } from "../editor_store";
import { openDialog } from "../screen/open_dialog";

/** As they are stored with pages. */
const RATIOS = { freeform: 0, computer: 1.7778, tablet: 1.3333 };

interface Props {
  initialPageSettings: PageSettings;
  onChangePageSettings: (settings: PageSettings) => void;
  removeModal: () => void;
}

/** What is chosen holds at once. */
function PageSettingsModal({ initialPageSettings, onChangePageSettings, removeModal }: Props) {
  const t = useText();
  const [settings, setSettings] = useState(initialPageSettings);
  const isEditable = useContainerFeatureFlag("canvas-aspect-ratio-behavior") === "editable";
  return (
    <SettingsModal open p={4} title={t("creativeTools:pageSettingsModalTitle")} onClose={removeModal}>
      {isEditable && (
        <LabeledSelect
          label={t("creativeTools:pageSettingsPageSize")}
          options={[
            { value: RATIOS.freeform, label: t("creativeTools:pageSettingsPageSizeFreeform") },
            { value: RATIOS.computer, label: t("creativeTools:pageSettingsPageSizeComputer") },
            { value: RATIOS.tablet, label: t("creativeTools:pageSettingsPageSizeTablet") },
          ]}
          value={settings.fixedAspectRatio || RATIOS.freeform}
          onUpdate={(fixedAspectRatio) => {
            const changed = { ...settings, fixedAspectRatio };
            setSettings(changed);
            onChangePageSettings(changed);
          }}
        />
      )}
    </SettingsModal>
  );
}

export async function showPageSettings(editor: EditorStore): Promise<void> {
  const { canvas, pages } = editor;
  await openDialog(editor, (close) => (
    <PageSettingsModal
      initialPageSettings={canvasUtils.getPageSettings(pages.drawingState!.currentFabricData())}
      onChangePageSettings={(settings) => canvas.scene?.editing.updatePageSettings(settings)}
      removeModal={() => close()}
    />
  ));
}
