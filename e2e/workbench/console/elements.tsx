import "../../../src/console/elements/gallery/gallery";

/** They know nothing of each other, and each test leaves nothing open. */
globalThis.beginAnew = () => {};
