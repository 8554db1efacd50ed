// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { asyncLock } from "./async_lock";
import { renew } from "./renew";
import { FeatureFlagsContainer, toCamelCaseKeys, useContainerFeatureFlag } from "./containers";

test("locked calls run one at a time, whatever becomes of the one before", async () => {
  const log: string[] = [];
  // The log takes both ends of a call, so an overlap would show as "b begins" before "a ends".
  const run = asyncLock(async (name: string, milliseconds: number) => {
    log.push(`${name} begins`);
    await new Promise((done) => setTimeout(done, milliseconds));
    log.push(`${name} ends`);
    if (name === "a") throw new Error("No");
    return name;
  });
  // `allSettled` waits for both, where `all` would reject with "a" before "b" has ended.
  const results = await Promise.allSettled([run("a", 10), run("b", 1)]);
  expect(results).toMatchObject([{ status: "rejected" }, { value: "b" }]);
  expect(log).toEqual(["a begins", "a ends", "b begins", "b ends"]);
});

test("flags of the editor stay as they were when it opened", async () => {
  // React warns about `act` unless this global says that the environment supports it.
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  // Asks by the service's spelling: the container stores the flag as `maxPages`, and the hook
  // converts its key in the same way.
  const Flag = () => String(useContainerFeatureFlag("max-pages"));
  const element = document.createElement("div");
  const root = createRoot(element);
  const draw = (pages: number) =>
    act(async () =>
      root.render(
        <FeatureFlagsContainer featureFlags={{ "max-pages": pages }}>
          <Flag />
        </FeatureFlagsContainer>,
      ),
    );
  await draw(1);
  // The same root keeps the container mounted, and its effect has no dependencies that could run
  // it again, so the 2 never reaches the shared value.
  await draw(2);
  expect(element.textContent).toBe("1");
  expect(toCamelCaseKeys({ add_page_access_status: { can_edit: 1 } })).toEqual({
    addPageAccessStatus: { canEdit: 1 },
  });
});

test("what a reply leaves out is gone, and what screens have noted stays", () => {
  const folder = { name: "Maths", picture: "sum.png", isOpen: true };
  // `isOpen` isn't among the names that the reply speaks for, so it stays; `picture` is, and goes.
  renew<Partial<typeof folder>>(folder, { name: "Numbers" }, ["name", "picture"]);
  expect(folder).toEqual({ name: "Numbers", isOpen: true });
  renew<Partial<typeof folder>>(folder, { name: "Sums" });
  expect(folder).toEqual({ name: "Sums" });
});
