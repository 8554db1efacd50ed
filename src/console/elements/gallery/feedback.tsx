/*
 * Shows the elements that report back to the user, each group within its own States block. The
 * component keeps a small state for each group, hands it down as props and lets callbacks change
 * it. Counters are written into output or text elements with test ids, so that a test can see
 * whether a callback came through. The groups share nothing but the component that draws them
 * again.
 */
import { useState } from "react";
import { States } from "../../../design/gallery/states";
import { JournalZipDialog } from "../../download_file/journal_zip_dialog";
import { AudioPlayer } from "../audio_player";
import { CountDown } from "../count_down";
import { PlayAudioButton } from "../play_audio_button";
import { PullToRefresh } from "../pull_to_refresh";
import { TextButton } from "../text_button";

/** A second of it. */
const SILENCE = `data:audio/wav;base64,UklGRmMfAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YT8fAACA${"gICA".repeat(2666)}`;

export function Feedback() {
  // The initializer runs once, at mounting. A date computed in the body would move on with each
  // new drawing, and a press on any button here would set the countdowns back to 65 seconds.
  const [expiration] = useState(() => new Date(Date.now() + 65_000));
  // Goes to the play button as `shouldNotPlay`. The text button below names what a press will do,
  // not how things stand: while this is true it reads "Allow sounds".
  const [isSilent, setSilent] = useState(false);
  // Counts calls of the button's `onClick`, not sounds heard: the handler doesn't look at
  // `isSilent`.
  const [plays, setPlays] = useState(0);
  const [refreshes, setRefreshes] = useState(0);
  // The dialog is mounted only while this is true. `onExit` takes it away, so the next opening
  // begins with a fresh one.
  const [isDownloading, setDownloading] = useState(false);
  return (
    <>
      <States of="CountDown">
        <CountDown expiration={expiration} />
        <CountDown expiration={expiration} translationKey="loginCode:expiresIn" />
        <CountDown expiration={new Date(0)} />
      </States>
      <States of="PlayAudioButton, AudioPlayer">
        <PlayAudioButton
          buttonText="Play Instructions"
          audioUrl={SILENCE}
          instructionsTime={65}
          shouldNotPlay={isSilent}
          onClick={() => setPlays(plays + 1)}
        />
        <output data-testid="plays">{plays}</output>
        <TextButton color="secondary" size="small" onClick={() => setSilent(!isSilent)}>
          {isSilent ? "Allow sounds" : "Silence"}
        </TextButton>
        <AudioPlayer audio={SILENCE} />
      </States>
      <States of="PullToRefresh">
        <div style={{ width: 300, height: 200, overflow: "auto", background: "#fff" }}>
          <PullToRefresh onRefresh={() => setRefreshes(refreshes + 1)} resetTime={1}>
            <p data-testid="refreshes" style={{ padding: 12 }}>{`Refreshed ${refreshes} times`}</p>
            <TextButton color="white">A post</TextButton>
          </PullToRefresh>
        </div>
      </States>
      <States of="JournalZipDialog">
        <TextButton color="secondary" onClick={() => setDownloading(true)}>
          Download a journal
        </TextButton>
        {isDownloading && (
          <JournalZipDialog
            taskParams={{ class_id: "class.1", org_id: "org.1", classOrStudentName: "Room 12" }}
            onExit={() => setDownloading(false)}
          />
        )}
      </States>
    </>
  );
}
