// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { AudioPlayer } from "./audio_player";

vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

test("a voice that didn't load is asked for again once there is a line", async () => {
  const load = vi.spyOn(HTMLMediaElement.prototype, "load").mockReturnValue();
  const page = document.body.appendChild(document.createElement("div"));
  await act(async () => createRoot(page).render(<AudioPlayer audio="/voice.mp3" />));
  const sources = [...page.querySelectorAll("source")];
  for (const times of [1, 2]) {
    for (const source of sources) {
      window.dispatchEvent(new Event("online"));
      expect(load).toHaveBeenCalledTimes(times - 1);
      source.dispatchEvent(new Event("error"));
    }
    window.dispatchEvent(new Event("online"));
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(times));
  }
});
