/*
 * Shows the dialog for an object's captions and alternative text, each section under its own flag
 * and captions for videos only. The fabric object itself is the state: an edit is written into it,
 * reported to the caller and then drawn again. There is no draft, so closing the dialog neither
 * saves nor undoes anything.
 */
import type { FabricObject } from "fabric";
import { useReducer } from "react";
import type { Flags } from "../../core/flags/flags";
import { useText } from "../../strings";
import type { KivoraVideo } from "../objects/kivora_video";
import { isShape, isVideo } from "../objects/object_types";
import { getCanEditVideoCaptions, getFabricObjectIsAccessible } from "./accessibility_rules";
import { AltTextEditor, type DescribedObject } from "./alt_text_editor";
import type { CaptionRecord } from "./captions";
import { CaptionsEditor } from "./captions_editor";
import styles from "./object_settings.module.css";
import { SettingsModal } from "./settings_modal";

interface AccessibilitySettingsModalProps {
  fabricObject: FabricObject;
  flags: Flags;
  /** The object was changed. */
  onUpdateFabricObject: (object: FabricObject) => void;
  removeModal: () => void;
}

/** What those hear and read who can't see or hear an object. Each change holds at once. */
export function AccessibilitySettingsModal(props: AccessibilitySettingsModalProps) {
  const t = useText("accessibility");
  const { fabricObject, flags, onUpdateFabricObject, removeModal } = props;
  // The two flags are read in different ways: this one by its value, where "ON" and true both
  // count, the next one as a plain switch.
  const canEditCaptions = getCanEditVideoCaptions(flags.value("video-captions-mode"));
  const canEditAltText = flags.isOn("canvas-custom-alt-text");
  // The count itself is never read. Raising it makes React render again, which it wouldn't do by
  // itself when a field of the fabric object changes.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // Takes only the fields that change, such as { captions }, and leaves the others alone. The
  // object is changed before the callback runs, so the caller already finds the new values on it.
  const update = (changes: object) => {
    Object.assign(fabricObject, changes);
    onUpdateFabricObject(fabricObject);
    redraw();
  };
  return (
    <SettingsModal open title={t("accessibility:accessibilitySettingModalTitle")} onClose={removeModal} p={3}>
      {isVideo(fabricObject) && canEditCaptions && (
        <section className={styles.section}>
          <h3>{t("accessibility:accessibilitySettingCaptionSectionTitle")}</h3>
          <CaptionsEditor
            fabricObjectCaptions={((fabricObject as KivoraVideo).captions ?? []) as CaptionRecord[]}
            onUpdateCaptions={(captions) => update({ captions })}
          />
        </section>
      )}
      {canEditAltText && (
        <section className={styles.section}>
          <h3>{t("accessibility:accessibilitySettingAltTextSectionTitle")}</h3>
          <AltTextEditor
            objectType={kindOf(fabricObject)}
            isAccessible={getFabricObjectIsAccessible(fabricObject)}
            altText={fabricObject.kivoraAltText ?? ""}
            onUpdateIsAccessible={(kivoraIsAccessible) => update({ kivoraIsAccessible })}
            onUpdateAltText={(kivoraAltText) => update({ kivoraAltText })}
          />
        </section>
      )}
    </SettingsModal>
  );
}

/**
 * Shapes are asked for first, through their own test, and the rest are matched by their fabric
 * type. A type outside the three named here ends as "other", so there is a text for every object.
 */
function kindOf(object: FabricObject): DescribedObject {
  if (isShape(object)) return "shape";
  return (["image", "kivoraVideo", "textbox"] as const).find((type) => type === object.type) ?? "other";
}
