import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../../service/people/demo";
import { startTestConsole } from "../../../console/test_console";
import { loadi18nNamespaces } from "../../../strings";

const { kivora, alerts, answers } = await startTestConsole();
const { openAccount } = await import("../../../core/account/open_account");
const { draftOf } = await import("../../drafts/draft");
const { AttachmentBar, useAttachedItem } = await import("./attachment_bar");
const { observer } = await import("mobx-react-lite");
const { createRoot } = await import("react-dom/client");

beforeAll(() => loadi18nNamespaces());

test("a new attachment that didn't come can be asked for again, and is told of once", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  const itemId = kivora.service.db.column(
    "SELECT item_id FROM message WHERE item_id IS NOT NULL",
  )[0] as string;
  const draft = draftOf("conv.1");
  draft.write({ itemId });
  const Composer = observer(() => <AttachmentBar draft={draft} item={useAttachedItem(draft)} />);
  const page = document.body.appendChild(document.createElement("main"));
  const line = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  answers.push("cancel");
  createRoot(page).render(<Composer />);
  const button = () => [...page.querySelectorAll("button")].find((one) => one.textContent === "Try Again");
  await expect.poll(button).toBeDefined();
  // Presses elsewhere ask again, too.
  const asked = line.mock.calls.length;
  page.click();
  await expect.poll(() => line.mock.calls.length).toBeGreaterThan(asked);
  expect(alerts).toHaveLength(1);
  line.mockRestore();
  button()!.click();
  await expect.poll(() => page.querySelector("img")).not.toBeNull();
});
