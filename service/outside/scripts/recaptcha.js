// Plays Google's invisible reCAPTCHA on one's own machine. It believes that everybody is a person, unless the session
// storage holds "outside:recaptcha": "challenge" asks for a press first, "error" fails.
(() => {
  const widgets = [];

  async function execute(number = 0) {
    const { callback, "error-callback": fail } = widgets[number];
    const mode = sessionStorage.getItem("outside:recaptcha");
    try {
      if (mode === "error") throw new Error("Told to fail");
      if (mode === "challenge") await challenge();
      const reply = await fetch("/outside/recaptcha/token", { method: "POST" });
      if (!reply.ok) throw new Error(reply.statusText);
      callback(await reply.text());
    } catch {
      fail?.();
    }
  }

  /** A frame over the page, as the real one shows it. A press beside it hides it, and the check never ends. */
  function challenge() {
    const layer = document.createElement("div");
    const box = layer.appendChild(document.createElement("div"));
    const frame = box.appendChild(document.createElement("iframe"));
    const hidden = "visibility:hidden;position:absolute;top:-10000px;opacity:0";
    layer.style.cssText = hidden;
    frame.src = "/outside/recaptcha/api2/bframe";
    frame.title = "recaptcha challenge";
    frame.style.cssText = "width:320px;height:200px;border:1px solid #ccc;background:#fff";
    document.body.append(layer);
    return new Promise((solved) => {
      const show = () =>
        (layer.style.cssText =
          "visibility:visible;position:absolute;top:10px;left:10px;opacity:1;z-index:2000000000");
      frame.onload = () => setTimeout(show, 50);
      const hide = () => (layer.style.cssText = hidden);
      document.addEventListener("pointerdown", hide);
      addEventListener("message", function answer({ source }) {
        if (source !== frame.contentWindow) return;
        removeEventListener("message", answer);
        document.removeEventListener("pointerdown", hide);
        hide();
        solved();
      });
    });
  }

  const recaptcha = {
    ready: (done) => setTimeout(() => done()),
    render: (_element, options) => widgets.push(options) - 1,
    execute,
    reset() {},
    getResponse: () => "",
  };
  window.grecaptcha = recaptcha;
  const { onload } = Object.fromEntries(new URL(document.currentScript.src).searchParams);
  if (onload) setTimeout(() => window[onload]?.());
})();
