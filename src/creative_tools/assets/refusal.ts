/** A file that the page can't take, and how people hear of it. */
export class Refusal extends Error {
  constructor(readonly tell: () => unknown) {
    super("The page can't take this file.");
  }
}
