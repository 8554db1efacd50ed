/*
 * Renders the composer for an edit whose post was taken off, and checks which buttons are enabled.
 * While text is left, the message can be saved but not cancelled; without text it is the other way
 * round.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { startTestConsole } from "../../../console/test_console";
import { loadi18nNamespaces } from "../../../strings";

// This and the stub below run before the dynamic imports; static ones would be hoisted above them.
await startTestConsole();
vi.stubGlobal("matchMedia", () => Object.assign(new EventTarget(), { matches: true }));
const { createRoot } = await import("react-dom/client");
const { draftOf } = await import("../../drafts/draft");
const { MessageComposer } = await import("./message_composer");

beforeAll(() => loadi18nNamespaces());

test("whoever has taken the edited post off a message can still leave it as it was", async () => {
  const draft = draftOf("conv.1", "msg.1");
  draft.write({ itemUpdated: true, text: "Our garden" });
  const page = document.body.appendChild(document.createElement("main"));
  const nothing = () => {};
  createRoot(page).render(
    <MessageComposer draft={draft} isEditing onSend={nothing} onCancel={nothing} onAttach={nothing} />,
  );
  const buttons = () => [...page.querySelectorAll("button:enabled")].map((button) => button.textContent);
  await expect.poll(buttons).toContain("Save");
  expect(buttons()).not.toContain("Cancel");
  // With neither post nor text the draft is empty, which disables Save and brings Cancel back.
  draft.write({ text: "" });
  await expect.poll(buttons).toContain("Cancel");
  expect(buttons()).not.toContain("Save");
});
