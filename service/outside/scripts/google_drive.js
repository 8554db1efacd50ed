// Plays Google Drive on one's own machine: the picker in a frame, and the files behind it.
(() => {
  const DRIVE = "/outside/google/drive";

  async function fetchFile({ fileId }) {
    const headers = { authorization: `Bearer ${window.gapi.client.getToken()?.access_token}` };
    const response = await fetch(`${DRIVE}/files/${fileId}`, { headers });
    if (!response.ok) throw { status: response.status, result: await response.json() };
    const bytes = new Uint8Array(await response.arrayBuffer());
    // Gives one character for each byte, with codes from 0 to 255, so text beyond ASCII still has
    // to be decoded: "é" in UTF-8 arrives as two characters.
    return { status: 200, body: Array.from(bytes, (byte) => String.fromCharCode(byte)).join("") };
  }
  // Needs window.gapi.client, so the API script has to run first. It also loads this script when
  // the picker is asked for.
  window.gapi.client.drive = { files: { get: fetchFile, export: fetchFile } };

  function showPicker({ query, callback }) {
    const frame = document.createElement("iframe");
    frame.title = "Google Drive";
    frame.src = `${DRIVE}/picker?${new URLSearchParams(query)}`;
    frame.style.cssText =
      "position:fixed;inset:0;margin:auto;width:min(100%,1051px);height:min(100%,650px);z-index:2147483647;border:0;" +
      "border-radius:8px;background:#fff;box-shadow:0 0 0 100vmax rgb(0 0 0 / 50%)";
    document.body.append(frame);
    // Takes one answer from its own frame, then removes the frame and itself before the callback
    // runs.
    addEventListener("message", function answer({ source, data }) {
      if (source !== frame.contentWindow) return;
      removeEventListener("message", answer);
      frame.remove();
      callback(data);
    });
    // Sent as soon as the frame is added, so the callback hears "loaded" before any choice.
    callback({ action: "loaded" });
  }

  /** Answers itself to every call that only changes how the real picker looks. */
  const chain = (own) => new Proxy(own, { get: (target, name, self) => target[name] ?? (() => self) });

  class PickerBuilder {
    constructor() {
      // What the setters collect for one builder. The query becomes that of the frame's address.
      const picker = { query: {}, callback() {} };
      // Wraps a change so that it returns the builder and calls can be chained. The name builder
      // is used only once a setter is called, when it has its value.
      const set = (change) => (value) => (change(value), builder);
      const builder = chain({
        setDeveloperKey: set((key) => (picker.query.key = key)),
        setSelectableMimeTypes: set((types) => (picker.query.types = types)),
        setCallback: set((callback) => (picker.callback = callback)),
        build: () => ({ setVisible: () => showPicker(picker) }),
      });
      // An object returned from a constructor takes the place of the new instance, so callers hold
      // the chain itself.
      return builder;
    }
  }
  class DocsView {
    constructor() {
      return chain({});
    }
  }
  // ViewId and Feature are empty, so their members read as undefined, which the chained calls
  // accept without using.
  window.google = { ...window.google, picker: { PickerBuilder, DocsView, ViewId: {}, Feature: {} } };
})();
