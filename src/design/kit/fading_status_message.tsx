/*
 * Shows a text by a chain of timers: a wait of `FADE_MS`, the visible class for the duration, then
 * another `FADE_MS` before the parent is told. A duration of 2000 thus ends after 2500. Only a new
 * text restarts the chain.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { joinClasses } from "../core/join_classes";
import type { StyleProp } from "../layout/style_sheet";
import { View } from "../layout/view";
import styles from "./fading_status_message.module.css";

export interface StatusMessage {
  text: string;
  /** Milliseconds. */
  duration: number;
}

interface FadingStatusMessageProps {
  statusMessage: StatusMessage;
  /** It can't be seen any more. */
  onFadeOutStatusMessage?: () => void;
  style?: StyleProp;
}

const FADE_MS = 250;

/** A few words that come and go by themselves. */
export function FadingStatusMessage(props: FadingStatusMessageProps) {
  const { text, duration } = props.statusMessage;
  const [isVisible, setVisible] = useState(false);
  const end = useEffectEvent(() => props.onFadeOutStatusMessage?.());
  // Read when the text appears, so a changed duration alone doesn't restart the effect.
  const durationNow = useEffectEvent(() => duration);

  useEffect(() => {
    // Holds whichever timer is pending, so one cleanup stops the chain at any stage.
    let timer = setTimeout(() => {
      setVisible(true);
      timer = setTimeout(() => {
        setVisible(false);
        timer = setTimeout(end, FADE_MS);
      }, durationNow());
    }, FADE_MS);
    return () => clearTimeout(timer);
  }, [text]);

  return (
    <View
      accessibilityRole="alert"
      className={joinClasses(styles.status, isVisible && styles.visible)}
      style={props.style}
    >
      <span className={styles.text}>{text}</span>
    </View>
  );
}
