// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import "./one_sound";

beforeEach(() => document.body.replaceChildren());

function addPlaying(state: Partial<HTMLMediaElement> = {}) {
  const player = document.createElement("video");
  const pause = vi.fn<() => void>();
  for (const [name, value] of Object.entries({ paused: false, pause, ...state })) {
    // An own property hides the getter that the element inherits, and `paused` stays false even
    // after `pause` is called, since that is only a mock.
    Object.defineProperty(player, name, { value });
  }
  document.body.append(player);
  return { player, pause };
}

test.for<[string, what: Partial<HTMLMediaElement>, earlier: Partial<HTMLMediaElement>, isPaused: boolean]>([
  ["what begins pauses what was heard", {}, {}, true],
  ["a film without sound pauses nothing", { muted: true }, {}, false],
  ["nor is it paused", {}, { muted: true }, false],
  ["nor one that was turned down", {}, { volume: 0 }, false],
  ["a paused one may be turned on", { paused: true }, {}, false],
])("%s", ([, what, earlier, isPaused]) => {
  const other = addPlaying(earlier);
  const { player, pause } = addPlaying(what);
  for (const type of ["play", "volumechange"]) {
    // This event doesn't bubble. The listeners on the document get it because they are registered
    // for the capture phase, and only for elements that are in the document.
    player.dispatchEvent(new Event(type));
    // Several files may share a document, and each listens to it.
    expect(other.pause.mock.calls.length > 0).toBe(isPaused);
    // Without this, the call from "play" would still count when "volumechange" is checked.
    other.pause.mockClear();
  }
  expect(pause).not.toHaveBeenCalled();
});
