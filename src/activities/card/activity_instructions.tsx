/*
 * Shows an activity's written instructions, a play button for its recorded ones, both, or nothing
 * at all.
 */
import { PlayAudioButton } from "../../console/elements/play_audio_button";
import type { Activity } from "../../core/records/activity";
import { ShortcutsText } from "../../design/text/shortcuts_text";

/** What students are asked to do, in words, by voice or both. */
export function ActivityInstructions({ activity }: { activity: Activity }) {
  // The parts don't depend on each other: an empty text or a missing audio address leaves out just
  // its own part.
  const { text, audio_instructions_url, audio_instructions_duration } = activity;
  return (
    <>
      {text && (
        <div dir="auto">
          <ShortcutsText textToConvert={text} bindLinks />
        </div>
      )}
      {audio_instructions_url && (
        <PlayAudioButton
          buttonText="Play Instructions"
          audioUrl={audio_instructions_url}
          instructionsTime={audio_instructions_duration}
        />
      )}
    </>
  );
}
