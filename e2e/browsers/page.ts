import { writeFile } from "node:fs/promises";
import { DriverError, type Command, type Driver } from "./driver";
import { findVisible } from "./find_visible";

/** Nobody waits so long, but on a machine that has much else to do. */
const PATIENCE_MS = 60_000;
/** What ends by itself: the page was still drawing, or something moved. */
const PASSING =
  /stale element|no such element|not interactable|click intercepted|detached|no such window|no such frame|script timeout/;

export const WINDOW = { width: 1280, height: 900 };

const ENTER = "\uE007";
const ESCAPE = "\uE00C";

type Point = readonly [x: number, y: number];

/** A browser hands out names for the elements of its page. */
type ElementName = Record<string, string>;

/** A browser window, used as a person does: by what they see. */
export class BrowserPage {
  constructor(
    private readonly driver: Driver,
    private readonly url: string,
  ) {}

  async open(path: string): Promise<void> {
    await this.driver.send("Navigate", { url: new URL(path, this.url).href });
  }

  /** Somebody closes the browser, and comes back later. */
  async restart(path: string): Promise<void> {
    await this.driver.restart();
    await this.driver.send("SetWindowRect", WINDOW);
    await this.open(path);
  }

  async goBack(): Promise<void> {
    await this.driver.send("Back");
  }

  /** From now on what the first frame of the page shows counts as the page. */
  async enterFrame(): Promise<void> {
    await this.until("a frame", async () => {
      await this.driver.send("SwitchToFrame", { id: 0 });
      return true;
    });
  }

  /** Runs in the page. */
  run<Result, Arguments extends unknown[]>(
    work: (...values: Arguments) => Result,
    ...args: Arguments
  ): Promise<Awaited<Result>> {
    return this.driver.send("ExecuteScript", {
      // The tests' compiler names functions by a helper that pages don't have.
      script: `const __name = (value) => value; return (${String(work)})(...arguments);`,
      args,
    }) as Promise<Awaited<Result>>;
  }

  /**
   * Waits for it: a test id, which begins with a colon, or the words that it shows or is called by. The last one of
   * several lies on top.
   */
  async see(what: string): Promise<void> {
    await this.#find(what);
  }

  async seeNo(what: string): Promise<void> {
    await this.until(`"${what}" to go`, async () => !(await this.shows(what)));
  }

  async shows(what: string): Promise<boolean> {
    return (await this.run(findVisible, what)) !== null;
  }

  async press(what: string): Promise<void> {
    await this.#use(what, "ElementClick");
  }

  /** Types into a field as keys do; "\n" is Enter. */
  async type(field: string, text: string): Promise<void> {
    await this.#use(field, "ElementSendKeys", { text: text.replaceAll("\n", ENTER) });
  }

  /** Presses what asks for a file, and takes this one. */
  async choose(what: string, { name, type, content }: { name: string; type: string; content: Uint8Array }) {
    await this.run(() => {
      HTMLInputElement.prototype.click = function () {
        Object.assign(window, { chooser: this });
      };
    });
    await this.press(what);
    const take = (file: string, fileName: string, mimeType: string) => {
      const { chooser } = window as unknown as { chooser?: HTMLInputElement };
      if (!chooser) return false;
      const chosen = new DataTransfer();
      const bytes = Uint8Array.from(atob(file), (letter) => letter.charCodeAt(0));
      chosen.items.add(new File([bytes], fileName, { type: mimeType }));
      chooser.files = chosen.files;
      chooser.dispatchEvent(new Event("change"));
      return true;
    };
    const file = Buffer.from(content).toString("base64");
    await this.until("a file chooser", () => this.run(take, file, name, type));
  }

  /** Draws through these points, which are measured from the middle of the window. */
  async draw(...points: Point[]): Promise<void> {
    const [width, height] = await this.run(() => [innerWidth, innerHeight]);
    const moves = points.map(([x, y], index) => ({
      type: "pointerMove",
      duration: index && 100,
      origin: "viewport",
      x: Math.round(width! / 2 + x),
      y: Math.round(height! / 2 + y),
    }));
    const [first, ...others] = moves;
    await this.#act("pointer", [
      first,
      { type: "pointerDown", button: 0 },
      ...others,
      { type: "pointerUp", button: 0 },
    ]);
  }

  /** Presses it without a look at where the keys go. */
  async pressEscape(): Promise<void> {
    await this.#act("key", [
      { type: "keyDown", value: ESCAPE },
      { type: "keyUp", value: ESCAPE },
    ]);
  }

  async #act(type: "key" | "pointer", actions: unknown[]): Promise<void> {
    await this.driver.send("PerformActions", { actions: [{ type, id: type, actions }] });
    await this.driver.send("ReleaseActions");
  }

  async until(what: string, isSo: () => Promise<unknown>): Promise<void> {
    const end = Date.now() + PATIENCE_MS;
    for (let reason = ""; Date.now() < end;) {
      try {
        if (await isSo()) return;
      } catch (error) {
        if (!(error instanceof DriverError && PASSING.test(error.reason))) throw error;
        reason = ` (${error.message})`;
      }
      await new Promise((resolve) => setTimeout(resolve, 100));
      if (Date.now() >= end)
        throw new Error(`Waited in vain for ${what}${reason}. ${await this.#describe()}`);
    }
  }

  async #describe(): Promise<string> {
    const [address, text] = await this.run(() => [location.href, document.body?.innerText.slice(0, 2000)]);
    return `${address} shows:\n${text}`;
  }

  async #find(what: string): Promise<ElementName> {
    let found: ElementName | null = null;
    await this.until(`"${what}"`, async () => {
      return (found = (await this.run(findVisible, what)) as unknown as ElementName | null);
    });
    return found!;
  }

  async #use(what: string, command: Command, parameters?: object): Promise<void> {
    await this.until(`"${what}" to answer`, async () => {
      const [id] = Object.values(await this.#find(what));
      await this.driver.send(command, { id, ...parameters });
      return true;
    });
  }

  async takePicture(file: string): Promise<void> {
    const picture = await this.driver.send("TakeScreenshot", { full: false });
    await writeFile(file, picture as string, "base64");
  }
}
