/**
 * Who writes Japanese, Chinese or Korean puts each word together, and accepts it with Enter or gives it up with Escape.
 * Those keys mean the word alone: no field, dialog or shortcut hears of them.
 */
function keepToWord(event: KeyboardEvent): void {
  // Safari has ended the word by then, and tells it only by this code.
  if (event.isComposing || event.keyCode === 229) event.stopImmediatePropagation();
}

window.addEventListener("keydown", keepToWord, { capture: true });
