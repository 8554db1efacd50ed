import { StyleSheet } from "../../design/layout/style_sheet";
import { Colors } from "../../design/theme/colors";
import styles from "./recording_blink.module.css";

/** The class of what blinks while a recording rests. */
export const recordingBlinkClass = styles.blink;

/** The grounds of buttons that record, by what they do and how they are touched. */
export const recordingButtonStyles = StyleSheet.create({
  default: { backgroundColor: Colors.white },
  defaultPaused: { backgroundColor: Colors.lightRed },
  defaultRecording: { backgroundColor: Colors.red },
  hoverPaused: { backgroundColor: Colors.red },
  hoverRecording: { backgroundColor: Colors.darkRed },
  activeRecording: { backgroundColor: Colors.darkRed },
  hoverDone: { backgroundColor: Colors.secondaryDark },
  activeDone: { backgroundColor: Colors.secondaryDark },
  disabled: { backgroundColor: Colors.lightGray, boxShadow: "none" },
});
