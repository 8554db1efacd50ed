// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { AudioPlayer } from "./audio_player";

// React warns about state changes made through act unless this global is set.
vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

// Runs through two failures in a row, since the second player has to recover just like the first.
test("a voice that didn't load gets a new player each time, which waits for a press", async () => {
  const page = document.body.appendChild(document.createElement("div"));
  await act(async () => createRoot(page).render(<AudioPlayer audio="/voice.mp3" preload="metadata" />));
  const fail = (source: Element) => act(async () => source.dispatchEvent(new Event("error")));
  // The failure that ends the first pass brings the player with "none" which the second pass
  // expects.
  for (const preload of ["metadata", "none"]) {
    // Looked up anew in each pass, because a failure replaces the element instead of changing it.
    const player = page.querySelector("audio")!;
    expect(player.preload).toBe(preload);
    const [first, second, last] = player.children;
    await fail(first!);
    await fail(second!);
    expect(player.isConnected).toBe(true);
    await fail(last!);
    expect(player.isConnected).toBe(false);
  }
});
