// @vitest-environment jsdom
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { useLongPress } from "./use_long_press";

/**
 * Takes the hook's handlers as they are, like a message in the list.
 */
function Message({ onHold }: { onHold: () => void }) {
  return <p {...useLongPress(onHold)}>See you at the pond.</p>;
}

test("lifting the finger doesn't choose from the menu that has opened under it", async () => {
  // Message and button are siblings, so touching the button starts no hold on the message.
  const page = document.body.appendChild(document.createElement("main"));
  const entry = document.body.appendChild(document.createElement("button"));
  const [hold, choose] = [vi.fn<() => void>(), vi.fn<() => void>()];
  entry.addEventListener("click", choose);
  createRoot(page).render(<Message onHold={hold} />);
  await expect.poll(() => page.firstChild).not.toBeNull();
  // A plain event lacks `pointerType`, and the hook ignores all but "touch". It has to bubble to
  // reach React's listener at the root.
  const touch = (name: string, target: Node) =>
    target.dispatchEvent(Object.assign(new Event(name, { bubbles: true }), { pointerType: "touch" }));

  touch("pointerdown", page.firstChild!);
  // Waits in real time until the hold of 500 ms is over.
  await expect.poll(() => hold.mock.calls.length).toBe(1);
  touch("pointerup", page.firstChild!);
  // Follows the lifted finger at once, well within the 400 ms in which clicks are swallowed.
  entry.click();
  expect(choose).not.toHaveBeenCalled();

  // A new touch ends the swallowing early, so this click counts although the 400 ms aren't over.
  touch("pointerdown", entry);
  touch("pointerup", entry);
  entry.click();
  expect(choose).toHaveBeenCalledOnce();
});
