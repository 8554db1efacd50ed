/*
 * Writes the current time of the surrounding player as minutes and seconds, followed on request by
 * its whole length.
 */
import { observer } from "mobx-react-lite";
import { formatDate } from "../../strings/dates";
import { useMediaPlayer } from "./media_player";

interface MediaTimeIndicatorProps {
  className?: string;
  showTotalTime?: boolean;
}

/**
 * A length still unknown (NaN) or endless counts as 0; 75 seconds go in as 75000 milliseconds.
 */
const clockText = (seconds: number) => formatDate((Number.isFinite(seconds) ? seconds : 0) * 1000, "m:ss");

export const MediaTimeIndicator = observer(function MediaTimeIndicator(props: MediaTimeIndicatorProps) {
  const { time, duration } = useMediaPlayer();
  return (
    <span className={props.className} style={{ userSelect: "none", fontVariantNumeric: "tabular-nums" }}>
      {clockText(time)}
      {props.showTotalTime && ` / ${clockText(duration)}`}
    </span>
  );
});
