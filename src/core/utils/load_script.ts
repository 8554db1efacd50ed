/** For the scripts that outside services insist on serving themselves. */
export function loadScript(address: string): Promise<void> {
  return new Promise((done, fail) => {
    const script = document.createElement("script");
    script.async = true;
    script.addEventListener("load", () => done());
    script.addEventListener("error", fail);
    script.src = address;
    document.head.append(script);
  });
}
