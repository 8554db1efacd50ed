/*
 * Pins the transition rules as whole tables over the five states, so that a rule that changes for
 * one pair shows up as one differing entry.
 */
import { expect, test } from "vitest";
import { RecordingState } from "./recording_state";

const { OFF, STARTING, RECORDING, PAUSED, STOPPING } = RecordingState;
const states = [OFF, STARTING, RECORDING, PAUSED, STOPPING];

test("each state tells how it differs from the one before", () => {
  const changes = states.map((current) => states.map((previous) => current.compareToPrevious(previous)));
  // Each row is a current state and each column a previous one, in the order of `states`: the
  // third row, fourth column is RECORDING after PAUSED, hence "RESUME".
  expect(changes).toEqual([
    ["NONE", "NONE", "NONE", "NONE", "NONE"],
    ["START", "NONE", "NONE", "NONE", "NONE"],
    ["NONE", "NONE", "NONE", "RESUME", "NONE"],
    ["NONE", "NONE", "PAUSE", "NONE", "NONE"],
    ["STOP", "STOP", "STOP", "STOP", "NONE"],
  ]);
});

test("only what is off can start, and what is only starting can be stopped", () => {
  expect(states.map((state) => state.start())).toEqual([STARTING, STARTING, RECORDING, PAUSED, STOPPING]);
  expect(states.map((state) => state.stop())).toEqual([OFF, STOPPING, STOPPING, STOPPING, STOPPING]);
});

test("nobody makes a sixth state", () => {
  // `private` binds only the type checker, so the cast is what lets the call reach the check at
  // run time.
  const Constructor = RecordingState as unknown as new (status: string) => RecordingState;
  expect(() => new Constructor("OFF")).toThrow("RecordingState is an enum");
});
