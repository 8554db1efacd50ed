/*
 * Checks what the attachment bar does when its post fails to load: silence for somebody who has
 * left, and one alert with a way to try again for somebody who stays. Both tests use the same
 * draft and the same entry of itemStore, so the second begins with the failure that the first
 * leaves behind.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../../service/people/demo";
import { startTestConsole } from "../../../console/test_console";
import { loadi18nNamespaces } from "../../../strings";

const { kivora, alerts, answers } = await startTestConsole();
/**
 * Imported dynamically because static imports would be evaluated before startTestConsole has run.
 */
const { openAccount } = await import("../../../core/account/open_account");
const { draftOf } = await import("../../drafts/draft");
const { itemStore } = await import("../../attachments/item_store");
const { AttachmentBar, useAttachedItem } = await import("./attachment_bar");
const { observer } = await import("mobx-react-lite");
const { createRoot } = await import("react-dom/client");

beforeAll(async () => {
  await loadi18nNamespaces();
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  // Takes an item that a message in the test service really has, so that the last retry can
  // succeed.
  const [itemId] = kivora.service.db.column<string>("SELECT item_id FROM message WHERE item_id IS NOT NULL");
  draftOf("conv.1").write({ itemId });
});

const Composer = observer(() => {
  const draft = draftOf("conv.1");
  return <AttachmentBar draft={draft} item={useAttachedItem(draft)} />;
});

test("whoever has left hears nothing of an attachment that didn't come", async () => {
  // The promise hands its reject function out, which keeps the request open until the test chooses
  // to fail it.
  let lose!: (error: Error) => void;
  const line = vi.spyOn(globalThis, "fetch").mockReturnValue(new Promise((_, reject) => (lose = reject)));
  const attached = itemStore.of(draftOf("conv.1").itemId!).item;
  const root = createRoot(document.createElement("main"));
  root.render(<Composer />);
  // The request must be under way before the unmount, else there would be no late failure to keep
  // quiet about.
  await expect.poll(() => attached.isLoading).toBe(true);
  root.unmount();
  lose(new TypeError("Failed to fetch"));
  await expect.poll(() => attached.error).toBeDefined();
  expect(alerts).toHaveLength(0);
  line.mockRestore();
});

test("a new attachment that didn't come can be asked for again, and is told of once", async () => {
  const page = document.body.appendChild(document.createElement("main"));
  const line = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  answers.push("cancel");
  createRoot(page).render(<Composer />);
  const button = () => [...page.querySelectorAll("button")].find((one) => one.textContent === "Try Again");
  // The button may still be that of an earlier failure.
  await expect.poll(() => alerts).toHaveLength(1);
  await expect.poll(button).toBeDefined();
  // Presses elsewhere ask again, too.
  const asked = line.mock.calls.length;
  page.click();
  // Waits until the further request has really gone out; only then does the unchanged number of
  // alerts prove anything.
  await expect.poll(() => line.mock.calls.length).toBeGreaterThan(asked);
  expect(alerts).toHaveLength(1);
  // The real fetch must be back before the button is pressed, so that this attempt gets through
  // and the image appears.
  line.mockRestore();
  button()!.click();
  await expect.poll(() => page.querySelector("img")).not.toBeNull();
});
