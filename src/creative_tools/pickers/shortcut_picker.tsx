/*
 * Shows the response frames in a sheet and puts the chosen ones onto the page. Each cell reports
 * its press to the picker, which notes that something was picked and lets addFrame work out the
 * tools, build the frame and add it. The limit of one video per page shows up twice: the picker
 * warns and disables the video option, and addFrame checks again for itself. The info button opens
 * the introduction to frames through the hint that the editor holds.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { buildSettings } from "../../core/build_settings";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { Info } from "../../design/icons/info";
import { hasVideo } from "../assets/media_limits";
import { useEditor } from "../editor_context";
import type { EditorStore } from "../editor_store";
import { BetaTag } from "./beta_tag";
import {
  makeShortcutFromOption,
  SHORTCUT_OPTIONS,
  toolTypesOf,
  type ShortcutOption,
} from "./shortcut_options";
import styles from "./shortcut_picker.module.css";
import { PickerSheet } from "./picker_sheet";

/** Adds response frames. The last one is selected when the sheet closes. */
export const ShortcutPicker = observer(function ShortcutPicker() {
  const editor = useEditor();
  const { canvas, flags } = editor;
  // Remembered across redraws, so that closing the sheet without a pick leaves the selection
  // alone.
  const hasPicked = useRef(false);
  return (
    <PickerSheet
      label="Frames"
      onClose={() => hasPicked.current && canvas.scene?.selection.selectLastShape()}
    >
      <div className={styles.content}>
        <div className={styles.header}>
          <h2 className={styles.title}>Frames</h2>
          <IconButton size="small" color="inherit" aria-label="About frames" onClick={editor.framesHint.show}>
            <Info size={20} />
          </IconButton>
          {flags.isOn("creative-tools-frames-beta-tag") && <Feedback personId={editor.account.personId} />}
        </div>
        <p>
          Help students complete an activity by placing a shortcut to the tool they should use. Photos and
          videos will be automatically sized and placed to fit the frame.
        </p>
        {canvas.hasReachedVideoMax && (
          <p className={styles.warning}>
            <Info size={20} />
            You can only have 1 video per page. Some tools may be unavailable.
          </p>
        )}
        <div className={styles.grid}>
          {SHORTCUT_OPTIONS.map((option) => (
            <ShortcutCell
              key={option.id}
              option={option}
              disabled={option.id === "video" && canvas.hasReachedVideoMax}
              onPress={() => {
                hasPicked.current = true;
                addFrame(editor, option);
              }}
            />
          ))}
        </div>
      </div>
    </PickerSheet>
  );
});

interface ShortcutCellProps {
  option: ShortcutOption;
  /**
   * True only for the video option, once the canvas has reached its video maximum; the other cells
   * stay usable.
   */
  disabled: boolean;
  onPress: () => void;
}

function ShortcutCell({ option, disabled, onPress }: ShortcutCellProps) {
  // Renamed to a capital letter, since JSX would take a lower-case name for an HTML element.
  const { id, accessibilityLabel, icon: Icon, text, subtext } = option;
  return (
    <div className={styles.cell}>
      <ButtonBase
        testId={`:${id}-shortcut-button`}
        instrument={`click:${id}-shortcut-button`}
        aria-label={accessibilityLabel}
        disabled={disabled}
        className={styles.button}
        onClick={onPress}
      >
        <Icon size="1em" className={styles.icon} />
        <span className={styles.text}>{text}</span>
      </ButtonBase>
      <span className={styles.subtext}>{subtext}</span>
    </div>
  );
}

/**
 * Without a survey address in the build settings only the tag itself is left. The id is encoded
 * because it becomes part of a query string.
 */
function Feedback({ personId }: { personId?: string | null }) {
  const { framesSurveyUrl } = buildSettings;
  return (
    <BetaTag>
      {framesSurveyUrl && (
        <>
          Have feedback?{" "}
          <Link target="_blank" href={`${framesSurveyUrl}?personID=${encodeURIComponent(personId ?? "")}`}>
            Fill out this short survey
          </Link>
        </>
      )}
    </BetaTag>
  );
}

/** A frame that offers several tools does without the video where the page has one. */
function addFrame({ canvas }: EditorStore, option: ShortcutOption): void {
  const scene = canvas.scene!;
  // A frame that offers video takes up the one place just as a video does, even before a student
  // has recorded anything.
  const isVideoTaken = hasVideo(canvas) || scene.editing.findVideoShortcut() !== undefined;
  // With the place taken, student choice keeps its other tools, ["camera"] stays whole and
  // ["video"] becomes empty.
  const toolTypes = toolTypesOf(option).filter((toolType) => toolType !== "video" || !isVideoTaken);
  // A frame without a tool would have nothing to open, so none is added.
  if (!toolTypes.length) return;
  // Counts what is left after the filter. A frame for a single other tool has lost nothing and
  // needs no notice; one with several left has just lost its video.
  if (isVideoTaken && toolTypes.length > 1) {
    canvas.showNotice("Video actions will be disabled for this frame. You can only have one video per page.");
  }
  scene.adding.addShape(makeShortcutFromOption(option, toolTypes, canvas.shapeStylePreset.getColor()));
  canvas.takePen("hand");
}
