// Plays Google's API client on one's own machine, as far as a sign-in, an access token, Drive and courses need it.
(() => {
  // Null until setToken is called. Requests for courses read it when they are sent, and the Drive
  // script gets it through getToken.
  let token = null;
  const askCourses = async (path, query = {}) => {
    const headers = { authorization: `Bearer ${token?.access_token}` };
    const response = await fetch(`/outside/google/courses/${path}?${new URLSearchParams(query)}`, {
      headers,
    });
    const result = await response.json();
    // Rejects with a plain object rather than an Error, so callers look at status and result. The
    // body is read first because failures carry one too.
    if (!response.ok) throw { status: response.status, result };
    return { status: 200, result };
  };
  window.gapi = {
    load(names, options) {
      const done = typeof options === "function" ? options : options?.callback;
      // Only the picker needs a further script. Otherwise the callback waits for a timer, so that
      // it runs after load has returned.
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
      rozoruviv: {
        courses: {
          list: (query) => askCourses("list", query),
          get: ({ id }) => askCourses(id),
          students: { list: ({ courseId, ...query }) => askCourses(`${courseId}/students`, query) },
        },
      },
    },
  };
  // currentScript is set only while the script first runs, so it can't be read later in the timer.
  // The named function is looked up when the timer fires.
  const { onload } = Object.fromEntries(new URL(document.currentScript.src).searchParams);
  if (onload) setTimeout(() => window[onload]?.());
})();
