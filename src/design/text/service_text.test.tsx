// @vitest-environment jsdom
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { serviceText } from "./service_text";

test("markup of the service shapes words, and does nothing else", () => {
  // The refused link keeps its word but loses its anchor, the image has no words to keep, and the
  // bare less-than sign comes out escaped.
  const text = 'Ask <b>Priya</b>.<br><a href="javascript:x()">No</a> <img src=x onerror=x()> <i>1 < 2</i>';
  expect(renderToStaticMarkup(serviceText(text))).toBe(
    'Ask <b dir="auto">Priya</b>.<br/>No  <i>1 &lt; 2</i>',
  );
});
