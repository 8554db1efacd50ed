/*
 * Draws the caption button over the canvas and runs the addCaption action when it is pressed.
 * Whether the page has a caption is worked out while the observer renders, and the result goes
 * into the function that TouchTracker calls with the state of the touch. The status message is
 * shown beside the button, and cleared in the store once it has faded out.
 */
import { observer } from "mobx-react-lite";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { TouchTracker } from "../../design/kit/touch_tracker";
import { toolButtonStateStyles, toolButtonStyles } from "../../canvas";
import { FadingStatusMessage } from "../../design/kit/fading_status_message";
import { runAction } from "../actions/editor_action";
import { useEditor } from "../editor_context";
import { addCaption } from "../tools/add_caption";
import styles from "./caption_button.module.css";
import { hasCaption } from "./caption_data";

/** In the corner of the page. A ring around it tells that the page has a caption. */
export const CaptionButton = observer(function CaptionButton() {
  const editor = useEditor();
  // Reading captionStatusMessage here makes the button render again when the message is set or
  // cleared.
  const { pages, canvas, captionStatusMessage } = editor;
  // Read here: what the tracker draws doesn't follow changes.
  const isCaptioned = hasCaption(pages.currentCaption!);
  return (
    <div className={styles.corner}>
      <TouchTracker
        hitSlopLeft={1000}
        hitSlopBottom={1000}
        hitSlopTop={30}
        hitSlopRight={30}
        dimensions={canvas.contentDimensions}
      >
        {(isTouched, isTouchTarget) => {
          // A touch that is going on but isn't the button's own moves it aside and disables it.
          // With isTouched and isTouchTarget both true the result is false, so the button's own
          // press still goes through.
          const isAside = isTouched && !isTouchTarget;
          return (
            <div className={styles.place} data-aside={isAside}>
              <ToolImageButton
                testID={addCaption.testID}
                accessibilityLabel={addCaption.label}
                imageSrc={addCaption.icon}
                imageProps={{ style: toolButtonStyles.secondaryButtonIcon }}
                style={[toolButtonStyles.secondaryButton, isCaptioned && toolButtonStyles.hasCaptionButton]}
                hoverStyle={toolButtonStateStyles.hover}
                activeStyle={toolButtonStateStyles.active}
                hitSlop={{ top: 8, right: 8, bottom: 8, left: 8 }}
                isDisabled={isAside}
                onPress={() => void runAction(editor, addCaption)}
              />
              {captionStatusMessage && (
                <FadingStatusMessage
                  statusMessage={captionStatusMessage}
                  onFadeOutStatusMessage={() => (editor.captionStatusMessage = undefined)}
                  style={{ position: "absolute", left: 0, bottom: 53, zIndex: 3 }}
                />
              )}
            </div>
          );
        }}
      </TouchTracker>
    </div>
  );
});
