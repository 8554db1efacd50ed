// Plays Google's API client on one's own machine, as far as a sign-in, an access token and Drive need it.
(() => {
  let token = null;
  window.gapi = {
    load(names, options) {
      const done = typeof options === "function" ? options : options?.callback;
      if (!names.includes("picker")) return void setTimeout(() => done?.());
      const script = document.createElement("script");
      script.src = "/outside/google/drive.js";
      script.onload = () => done?.();
      document.head.append(script);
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
