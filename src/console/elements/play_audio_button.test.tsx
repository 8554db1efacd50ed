// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { PlayAudioButton } from "./play_audio_button";

// Tells React that updates here run inside act, so it doesn't warn about them.
vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

test("a voice that didn't load can be asked for again", async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, "play").mockRejectedValue(new Error("Nothing to play"));
  const page = document.body.appendChild(document.createElement("div"));
  await act(async () => createRoot(page).render(<PlayAudioButton buttonText="Play" audioUrl="/voice.mp3" />));
  const fail = (source: Element) => act(async () => source.dispatchEvent(new Event("error")));
  // The third failure brings the button back, so the second round has one to press again, and play
  // has by then been called as often as the round's number.
  for (const presses of [1, 2]) {
    await act(async () => page.querySelector("button")!.click());
    expect(play).toHaveBeenCalledTimes(presses);
    const [first, second, last] = page.querySelectorAll("source");
    await fail(first!);
    await fail(second!);
    // Two failed sources still leave one to try, so the player must stay until the last has failed
    // too.
    expect(page.querySelector("audio")).not.toBeNull();
    await fail(last!);
    expect(page.textContent).toBe("Play");
  }
});
