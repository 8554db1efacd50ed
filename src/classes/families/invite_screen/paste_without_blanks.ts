/**
 * Mails and tables give blanks along with an address, and with them it is none. It arrives as if they had not been copied, also
 * when it is dropped: so it can be undone, and the cursor stands behind it. React tells nothing of this event.
 */
export function pasteWithoutBlanks(input: HTMLInputElement | null): void {
  input?.addEventListener("beforeinput", (event) => {
    const { inputType, data } = event;
    const text = data?.trim();
    if (!["insertFromPaste", "insertFromDrop"].includes(inputType) || text === data) return;
    event.preventDefault();
    // In Chrome it would be undone together with what is typed before and after it.
    const beginStep = () => input.setSelectionRange(input.selectionStart, input.selectionEnd);
    beginStep();
    document.execCommand("insertText", false, text);
    beginStep();
  });
}
