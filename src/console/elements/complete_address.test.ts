/*
 * Pairs typed text with what completeAddress keeps of it: a missing scheme is added, outer blanks
 * go, plain words stay, and script or data schemes leave an empty text.
 */
import { expect, test } from "vitest";
import { completeAddress } from "./complete_address";

// "localhost:3000" could itself be read as having the scheme "localhost:"; it is kept because the
// completed form is tried first.
test.each([
  ["willowbrook.example", "http://willowbrook.example"],
  [" www.willowbrook.example/garden?bean=1 ", "http://www.willowbrook.example/garden?bean=1"],
  ["localhost:3000", "http://localhost:3000"],
  ["https://willowbrook.example", "https://willowbrook.example"],
  ["willow brook.example", "willow brook.example"],
  ["bean", "bean"],
  ["", ""],
  ["javascript:alert(1)", ""],
  ["java\tscript:alert(1)//a.bc", ""],
  ["data:text/html,<script>", ""],
])("%j is kept as %j", (typed, kept) => expect(completeAddress(typed)).toBe(kept));
