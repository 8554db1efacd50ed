// @vitest-environment jsdom
import { autorun } from "mobx";
import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import { I18NProvider, t, useText } from "./index";

let failures = 1;

// The first import fails and a later one gets the real module: the check sees 1, then 0.
vi.mock("./en/schools", async (importOriginal) => {
  if (failures-- > 0) throw new Error("offline");
  return importOriginal();
});

afterEach(() => vi.unstubAllEnvs());

function SendButton() {
  const text = useText("messaging");
  return <button>{text("messaging:send")}</button>;
}

test("a text whose table is still on its way appears when it comes, even after a failure", async () => {
  vi.stubEnv("MODE", "production");
  const drawn: string[] = [];
  const stop = autorun(() => drawn.push(t("messaging:send")));
  const page = document.createElement("main");
  createRoot(page).render(
    <I18NProvider fallback="One moment">
      <SendButton />
    </I18NProvider>,
  );
  // `messaging` is not among the first tables, so `useText` suspends the button and the provider's
  // fallback stands in.
  await expect.poll(() => page.textContent).toBe("One moment");
  await expect.poll(() => page.textContent).toBe("Send");
  // The observer ran once without the table and once with it; the failure between them drew
  // nothing.
  expect(drawn).toEqual(["", "Send"]);
  stop();
});
