/* eslint-disable no-alert -- staff are quick with them, and nobody answers them by accident */

/**
 * The browser's own dialogs, on pages for Kivora's staff. All others use those of the design. Browser tests dismiss them
 * unless they answer.
 */

/** What was typed; nothing for an empty answer. */
export function promptFor(question: string): string | undefined {
  return window.prompt(question)?.trim() || undefined;
}

export function confirmThat(question: string): boolean {
  return window.confirm(question);
}

export function alertThat(text: string): void {
  window.alert(text);
}
