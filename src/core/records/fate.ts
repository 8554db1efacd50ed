/**
 * What has become of something that a page has sent. "never" holds for good: should it still arrive, it is refused. Who goes on
 * sending hears "not yet".
 */
export type Fate = { fate: "done"; answer: unknown } | { fate: "at work" | "not yet" | "never" };
