/*
 * Checks where a long list is cut and how the rest is counted.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test, vi } from "vitest";
import { tell } from "../../design/dialogs/ask";
import { tellList } from "./tell_list";

// With `tell` replaced no dialog opens, and the message it was given can be rendered below.
vi.mock("../../design/dialogs/ask", () => ({ tell: vi.fn<typeof tell>() }));

test.each([
  [60, 50, "Person 50 and 10 more"],
  [50, 50, "Person 50"],
])("of %i entries %i show, and the last reads %s", (count, shown, last) => {
  const entries = Array.from({ length: count }, (_, place) => `Person ${place + 1}`);
  void tellList({ title: "Done", message: "", entries });
  const list = renderToStaticMarkup(<>{vi.mocked(tell).mock.lastCall![0].message as string}</>);
  // Splitting yields one piece more than there are items: 51 for 50.
  expect(list.split("<li>")).toHaveLength(shown + 1);
  expect(list).toContain(`<li>${last}</li></ul>`);
});
