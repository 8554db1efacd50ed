/** What has become of something that a page has sent. "never" holds for good: should it still arrive, it is refused. */
export type Fate = { fate: "done"; answer: unknown } | { fate: "at work" | "never" };
