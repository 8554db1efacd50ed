/** The help chat brings its own button. */
const CHATBOT_BUTTON_ID = "ada-button-frame";

export function setChatbotButtonVisible(isVisible: boolean): void {
  const button = document.getElementById(CHATBOT_BUTTON_ID);
  if (button) button.style.display = isVisible ? "" : "none";
}

export function isChatbotButtonVisible(): boolean {
  const button = document.getElementById(CHATBOT_BUTTON_ID);
  return button !== null && button.style.display !== "none";
}
