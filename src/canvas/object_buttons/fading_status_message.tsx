/*
 * Shows a status text for a while and then tells its parent that it has gone. One effect runs a
 * chain of three timers, and the visible flag they set only switches a class. A new text starts
 * the chain again; a new render by itself doesn't.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { joinClasses } from "../../design/core/join_classes";
import type { StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { Text } from "../../design/kit/text";
import type { StatusMessage } from "../scene/context_menu_mode";
import styles from "./object_buttons.module.css";

interface FadingStatusMessageProps {
  statusMessage: StatusMessage;
  /** It can't be seen any more. */
  onFadeOutStatusMessage?: () => void;
  style?: StyleProp;
  textStyle?: StyleProp;
}

const FADE_MS = 250;

/** A few words that come and go by themselves. */
export function FadingStatusMessage(props: FadingStatusMessageProps) {
  const { text, duration } = props.statusMessage;
  const [isVisible, setVisible] = useState(false);
  const end = useEffectEvent(() => props.onFadeOutStatusMessage?.());
  const durationNow = useEffectEvent(() => duration);

  useEffect(() => {
    // With a duration of 2000 the text appears at 250, starts to fade at 2250 and is reported gone
    // at 2500. Each step stores its timer in this one variable, so the cleanup cancels whichever
    // is pending.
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
      <Text className={styles.statusText} style={props.textStyle}>
        {text}
      </Text>
    </View>
  );
}
