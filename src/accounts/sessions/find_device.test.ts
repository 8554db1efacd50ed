/*
 * Feeds findDevice shortened browser names and checks the kind, system and model it reads from
 * them.
 */
import { expect, test } from "vitest";
import { findDevice } from "./find_device";

const CHROME = "AppleWebKit/537.36 (KHTML, like Gecko) Chrome/131.0.0.0";

test.each([
  ["(iPad; CPU OS 16_2 like Mac OS X) Version/16.2 Mobile/15E148 Safari/604.1", "tablet", "apple", "iPad"],
  ["(iPhone; CPU iPhone OS 17_1 like Mac OS X) Mobile/15E148", "phone", "apple", "iPhone"],
  ["(Macintosh; Intel Mac OS X 10_15_7) Version/17.1 Safari/605.1.15", "desktop", "apple", "Macintosh"],
  [`(Linux; Android 9; SM-T510 Build/PPR1) ${CHROME} Safari/537.36`, "tablet", "android", "SM-T510"],
  [`(Linux; Android 8.1; en-us; Pixel 2) ${CHROME} Mobile Safari/537.36`, "phone", "android", "Pixel 2"],
  [`(Linux; Android 10; K) ${CHROME} Mobile Safari/537.36`, "phone", "android", ""],
  [`(X11; CrOS x86_64 14541.0.0) ${CHROME} Safari/537.36`, "desktop", undefined, ""],
  ["", "desktop", undefined, ""],
])("%s", (userAgent, kind, system, model) => {
  // The rows leave out the common start, which is added here. toEqual passes over undefined
  // properties, so the Chrome OS row matches although findDevice returns no system there.
  expect(findDevice(`Mozilla/5.0 ${userAgent}`)).toEqual({ kind, system, model });
});
