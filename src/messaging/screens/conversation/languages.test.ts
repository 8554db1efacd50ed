/*
 * Checks when a translation is offered for a language, a confidence and a device language: 0.8 is
 * still refused, 0.9 is enough.
 */
import { expect, test } from "vitest";
import { shouldOfferTranslation } from "./languages";

test.each([
  ["es", 0.9, "en-GB", true],
  ["es", 0.8, "en-GB", false],
  ["pt", 0.95, "pt-BR", false],
  ["tlh", 1, "en-US", false],
  // Nobody can tell which it is.
  ["und", 0, "en-US", true],
])("%s, as sure as %d, for a reader of %s: %s", (language, confidence, own, isOffered) => {
  expect(shouldOfferTranslation(language, confidence, own)).toBe(isOffered);
});
