// Plays Google's API client on one's own machine, as far as a sign-in and an access token need it.
(() => {
  let token = null;
  window.gapi = {
    load(_names, options) {
      const done = typeof options === "function" ? options : options?.callback;
      setTimeout(() => done?.());
    },
    client: {
      setApiKey() {},
      init: async () => {},
      load: async () => {},
      getToken: () => token,
      setToken: (value) => (token = value),
    },
  };
  const { onload } = Object.fromEntries(new URL(document.currentScript.src).searchParams);
  if (onload) setTimeout(() => window[onload]?.());
})();
