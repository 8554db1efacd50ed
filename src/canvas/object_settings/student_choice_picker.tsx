/*
 * Offers the tools of one response frame as buttons and starts the one that is pressed. The picker
 * turns the frame's tool types into options. An option first closes the dialog through the onClose
 * it was handed and then calls the frame itself, so the caller learns that the picker closed, but
 * not which tool was chosen.
 */
import { ButtonBase } from "../../design/core/button_base";
import { useText } from "../../strings";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { toolTypeDetails, type ToolType } from "../frames/tool_types";
import { SettingsModal } from "./settings_modal";
import styles from "./student_choice_picker.module.css";

interface StudentChoicePickerProps {
  /** The response frame that offers several tools. */
  fabricObject: KivoraShortcut;
  onClose: () => void;
}

/** Asks students with which tool they want to respond. */
export function StudentChoicePicker({ fabricObject, onClose }: StudentChoicePickerProps) {
  const t = useText("creativeTools");
  // Keeps only types with an entry of their own in toolTypeDetails, because an option reads its
  // svgPath there and would throw without one. Object.hasOwn also turns away inherited names such
  // as toString. A frame without tool types gives an empty list, and so a dialog without options.
  const toolTypes = (fabricObject.toolTypes ?? []).filter((type) => Object.hasOwn(toolTypeDetails, type));
  return (
    <SettingsModal open title={t("creativeTools:studentChoicePickerTitle")} onClose={onClose} p={3}>
      <div className={styles.options}>
        {toolTypes.map((toolType) => (
          <StudentChoiceOption
            key={toolType}
            toolType={toolType}
            fabricObject={fabricObject}
            onClick={onClose}
          />
        ))}
      </div>
    </SettingsModal>
  );
}

interface OptionProps {
  toolType: ToolType;
  fabricObject: KivoraShortcut;
  /**
   * Closes the picker. It runs before the tool starts, so it must not count on the tool being
   * open.
   */
  onClick: () => void;
}

function StudentChoiceOption({ toolType, fabricObject, onClick }: OptionProps) {
  const t = useText("creativeTools");
  const start = () => {
    onClick();
    // The tool may open a dialog of its own, and needs this one to be gone.
    requestAnimationFrame(() => fabricObject.startTool(toolType));
  };
  return (
    <ButtonBase
      aria-label={`student-choice-select-${toolType}`}
      testId={`:${toolType}-student-choice`}
      instrument={`student-choice-click:${toolType}`}
      className={styles.option}
      onClick={start}
    >
      <span className={`${styles.picture} ${styles[toolType]}`}>
        <svg viewBox="0 0 64 64" width={64} height={64} aria-hidden>
          <path d={toolTypeDetails[toolType].svgPath} fill="currentColor" fillRule="evenodd" />
        </svg>
      </span>
      <span className={styles.name}>{t(`creativeTools:studentChoicePickerLabel.${toolType}`)}</span>
    </ButtonBase>
  );
}
