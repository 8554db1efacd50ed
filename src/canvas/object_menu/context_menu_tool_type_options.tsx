/*
 * Draws one checkbox for each tool it is given and keeps no selection of its own. The ticks come
 * from currentSelectedToolTypes, and a change goes out through onSelectAction as the bare action,
 * without saying whether it was ticked or unticked. The owner has to work that out and pass a new
 * list back.
 */
import { useContext } from "react";
import { Checkbox } from "../../design/core/checkbox";
import { joinClasses } from "../../design/core/join_classes";
import { SizeClassContext } from "../../design/layout/size_class";
import type { StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import type { ToolType } from "../frames/tool_types";
import { getScrollHeight } from "./context_menu_options";
import { isSmallSize } from "./menu_drop";
import styles from "./object_context_menu.module.css";
import type { ToolTypeItem } from "./object_menus";

interface ContextMenuToolTypeOptionsProps {
  availableToolTypes: readonly ToolTypeItem[];
  currentSelectedToolTypes: readonly ToolType[];
  onSelectAction: (action: ToolType) => void;
  /** The page can't take another video. */
  hasReachedVideoMax?: boolean;
  /**
   * Caps the height at what getScrollHeight gives for the size class. Without it the group grows
   * with its rows.
   */
  isScrollable?: boolean;
  /**
   * Merged last, so it can override the scrolling height.
   */
  style?: StyleProp;
}

/** The tools that a response frame offers. */
export function ContextMenuToolTypeOptions(props: ContextMenuToolTypeOptionsProps) {
  const { size } = useContext(SizeClassContext);
  const { isScrollable, currentSelectedToolTypes, onSelectAction } = props;
  return (
    <View
      accessibilityRole="group"
      accessibilityLabel="Tools"
      className={joinClasses(styles.menu, isScrollable && styles.scrolling)}
      style={[
        isScrollable && { maxHeight: getScrollHeight(isSmallSize(size)), overflowY: "scroll" },
        props.style,
      ]}
    >
      {props.availableToolTypes.map(({ action, testId, text, accessibilityLabel }) => {
        // Only the video row can be refused, and then it is disabled even while ticked. The caller
        // therefore passes false for a frame that already offers video, or its tick could not be
        // removed.
        const isRefused = action === "video" && props.hasReachedVideoMax;
        return (
          <div key={action} className={styles.toolType}>
            <Checkbox
              testId={testId}
              aria-label={accessibilityLabel}
              label={text}
              checked={currentSelectedToolTypes.includes(action)}
              disabled={isRefused}
              onChange={() => onSelectAction(action)}
            />
            {isRefused && <div className={styles.hint}>One per page allowed</div>}
          </div>
        );
      })}
    </View>
  );
}
