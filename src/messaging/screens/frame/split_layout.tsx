import { useRef, useState, type PointerEvent, type ReactNode } from "react";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import styles from "./split_layout.module.css";

interface ConversationsSplitLayoutProps {
  conversation: ReactNode;
  conversationsList: ReactNode;
  isConversationSelected: boolean;
}

/** List and conversation stand side by side; on phones one of them fills the screen. */
export function ConversationsSplitLayout({
  conversation,
  conversationsList,
  isConversationSelected,
}: ConversationsSplitLayoutProps) {
  const isWidescreen = useIsWidescreen();
  const [listWidth, setListWidth] = useState(1 / 3);
  const panes = useRef<HTMLDivElement>(null);

  /** The list keeps between a fifth and two thirds of the page. */
  const drag = ({ currentTarget, pointerId, clientX }: PointerEvent) => {
    if (!currentTarget.hasPointerCapture(pointerId)) return;
    const { left, right, width } = panes.current!.getBoundingClientRect();
    const isMirrored = getComputedStyle(currentTarget).direction === "rtl";
    const fraction = (isMirrored ? right - clientX : clientX - left) / width;
    if (fraction > 0.2 && fraction < 0.65) setListWidth(fraction);
  };

  // A turned tablet may get the other layout: what somebody reads or writes stays where it is in the tree.
  return (
    <div ref={panes} className={styles.panes}>
      {(isWidescreen || !isConversationSelected) && (
        <div className={styles.list} style={{ width: isWidescreen ? `${listWidth * 100}%` : "100%" }}>
          {conversationsList}
          {isWidescreen && (
            <div
              className={styles.edge}
              onPointerDown={(event) => event.currentTarget.setPointerCapture(event.pointerId)}
              onPointerMove={drag}
            />
          )}
        </div>
      )}
      {(isWidescreen || isConversationSelected) && <div className={styles.conversation}>{conversation}</div>}
    </div>
  );
}
