// Plays Google's identity script on one's own machine: the same functions, with pop-ups of the local service.
(() => {
  const ACCOUNTS = "/outside/google/accounts";
  /** Cancelled prompts after which Google stays silent for a while. */
  const MOST_CANCELS = 3;
  // Kept in sessionStorage, so the count survives a reload but belongs to one tab.
  const CANCELS = "outside:google:cancels";
  // Replaced as a whole by initialize. The button reads it at the click, so a later initialize
  // also holds for a button that is already drawn.
  let settings = {};

  /** Resolves with what was chosen in the window, or rejects with the reason that there is nothing. */
  function askInPopup(query) {
    const popup = window.open(`${ACCOUNTS}?${new URLSearchParams(query)}`, "google", "width=480,height=640");
    // Browsers return null for a blocked pop-up, and then there is no window to wait for.
    if (!popup) return Promise.reject({ type: "popup_failed_to_open" });
    return new Promise((resolve, reject) => {
      // What was chosen may arrive a moment after the window has gone.
      const giveUp = () => setTimeout(() => end(reject, { type: "popup_closed" }), 500);
      // A closed window is noticed within about 300 ms and given up 500 ms later. Further timers
      // may start in between, but a promise that is settled ignores them.
      const watch = setInterval(() => popup.closed && giveUp(), 300);
      // Other windows and frames post messages as well, so only those from this pop-up count.
      const listen = ({ source, data }) => source === popup && end(resolve, data);
      function end(settle, value) {
        clearInterval(watch);
        removeEventListener("message", listen);
        settle(value);
      }
      addEventListener("message", listen);
    });
  }

  const id = {
    initialize: (options) => (settings = options),
    renderButton(parent, { text = "signin_with", width = "400" } = {}) {
      const button = document.createElement("button");
      button.type = "button";
      const mark = Object.assign(document.createElement("img"), { src: "/images/icons/google.svg", alt: "" });
      button.append(mark, text === "signup_with" ? "Sign up with Google" : "Sign in with Google");
      // A width that is no number, or zero, falls back to 400: "320" gives 320px, "wide" gives
      // 400px.
      button.style.cssText =
        "display:flex;align-items:center;justify-content:center;gap:8px;height:44px;border:1px solid #d8dde3;" +
        "border-radius:6px;background:#fff;color:#1f1f1f;font-weight:700;cursor:pointer;" +
        `width:${Number(width) || 400}px;max-width:100%`;
      // The error handler is the second argument of then, so it hears of a failed pop-up but not
      // of an error thrown by the callback itself.
      button.onclick = () =>
        askInPopup({ client_id: settings.client_id }).then(settings.callback, (error) =>
          settings.error_callback?.(error),
        );
      // Replaces what was there, so drawing twice leaves one button.
      parent.replaceChildren(button);
    },
    prompt(listen = () => {}) {
      // With nothing stored this is Number(null), which is 0.
      const cancels = Number(sessionStorage.getItem(CANCELS));
      // Tells the listener of one step. The changes come last and override the answers above them,
      // so a caller names only what is true of this step.
      const moment = (changes) =>
        listen({
          isDisplayMoment: () => false,
          isDisplayed: () => false,
          isNotDisplayed: () => false,
          getNotDisplayedReason: () => undefined,
          isSkippedMoment: () => false,
          isDismissedMoment: () => false,
          getDismissedReason: () => undefined,
          ...changes,
        });
      // With 0, 1 or 2 cancels the frame still appears; from 3 on the listener hears that it was
      // suppressed, and no frame is made.
      if (cancels >= MOST_CANCELS) {
        return moment({
          isDisplayMoment: () => true,
          isNotDisplayed: () => true,
          getNotDisplayedReason: () => "suppressed_by_user",
        });
      }
      const frame = document.createElement("iframe");
      frame.title = "Sign in with Google";
      frame.src = `${ACCOUNTS}?${new URLSearchParams({ client_id: settings.client_id, embedded: "1" })}`;
      frame.style.cssText =
        "position:fixed;top:16px;right:16px;width:380px;height:460px;z-index:2147483647;border:0;border-radius:8px;" +
        "background:#fff;box-shadow:0 4px 24px rgb(0 0 0 / 30%)";
      document.body.append(frame);
      moment({ isDisplayMoment: () => true, isDisplayed: () => true });
      // Named so that it can remove itself. It ignores messages from elsewhere and takes one
      // answer from its own frame.
      addEventListener("message", function answer({ source, data }) {
        if (source !== frame.contentWindow) return;
        removeEventListener("message", answer);
        frame.remove();
        // An answer without a credential counts as a cancel. A successful sign-in clears the
        // count, so only cancels in a row add up.
        if (data.credential) {
          sessionStorage.removeItem(CANCELS);
          settings.callback(data);
        } else {
          sessionStorage.setItem(CANCELS, cancels + 1);
          moment({ isDismissedMoment: () => true, getDismissedReason: () => "cancel_called" });
        }
      });
    },
    cancel() {},
    disableAutoSelect() {},
    revoke: (_hint, done) => done?.({ successful: true }),
  };

  const oauth2 = {
    initTokenClient: ({ client_id, scope, callback, error_callback }) => ({
      requestAccessToken: () =>
        askInPopup({ client_id, scope }).then(
          (token) => {
            // Like the real one, it tells the API client at once.
            window.gapi?.client.setToken(token);
            callback(token);
          },
          (error) => error_callback?.(error),
        ),
    }),
    // Compares whole names: a token for "drive.file" doesn't grant "drive". A token without a
    // scope grants none of those asked for.
    hasGrantedAllScopes: (token, ...scopes) =>
      scopes.every((scope) => token.scope?.split(" ").includes(scope)),
    revoke: (_token, done) => done?.({ successful: true }),
  };

  // Keeps what is already there, such as the picker, as the Drive script does in turn. Either may
  // therefore run first.
  window.google = { ...window.google, accounts: { id, oauth2 } };
})();
