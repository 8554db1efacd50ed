// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { Deferred } from "../../core/utils/deferred";
import CollectionPicker from "./collection_picker";

// React expects this flag where act is used, and warns without it.
vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

test("whoever begins to name a new collection before the others have come goes on", async () => {
  // Held back, so that the test decides when the collections arrive.
  const reply = new Deferred<Response>();
  vi.stubGlobal("fetch", () => reply.promise);
  const page = document.body.appendChild(document.createElement("main"));
  const picker = <CollectionPicker dialog={{} as never} promptId="prompt.bean" />;
  await act(async () => createRoot(page).render(picker));
  // Clicked while the request is still pending, which is the moment in question.
  await act(async () => page.querySelector<HTMLElement>('button[aria-label="New collection"]')!.click());
  const objects = [{ prompt_collection_id: "prompt_collection.1", name: "Weather" }];
  reply.resolve(Response.json({ status: "OK", response: { prompt_collections: { objects } } }));
  await act(() => vi.waitFor(() => expect(page.textContent).toContain("Weather")));
  // The list has come by now, and the field for the name must still be there.
  expect(page.querySelector('input[aria-label="New collection"]')).not.toBeNull();
});
