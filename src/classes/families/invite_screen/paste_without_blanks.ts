/**
 * Mails and tables give blanks along with an address, and with them it is none. It arrives as if they had not been copied: so it
 * can be undone, and the cursor stands behind it. React tells nothing of this event.
 */
export function pasteWithoutBlanks(input: HTMLInputElement | null): void {
  input?.addEventListener("beforeinput", (event) => {
    const { inputType, data } = event;
    const text = data?.trim();
    // Of what is written while something is dropped, Firefox tells nobody.
    if (inputType !== "insertFromPaste" || text === undefined || text === data) return;
    event.preventDefault();
    // In Chrome it would be undone together with what is typed before and after it.
    const beginStep = () => input.setSelectionRange(input.selectionStart, input.selectionEnd);
    beginStep();
    document.execCommand("insertText", false, text);
    beginStep();
  });
}
