import type { Page } from "playwright-core";
import { storedPost } from "./journal_page";
import { expect, test, type Kivora } from "./kivora";
import { findAccount, signIn, waitForSignInPage, whoIsSignedIn } from "./sign_in";

/** Stands in for the phone app: keeps values, and hands over what it was opened for. */
function providePhoneApp(): void {
  // Runs inside the page, where nothing from this module exists, so all it needs is defined within
  // it. The keys are the actions that the site may ask for.
  const answers: Record<string, (parameters: Record<string, string>) => unknown> = {
    fetchSupportedHandlers: () => ({
      initializer: ["fetchSupportedHandlers", "getAppConfig", "finishedLoadingApp"],
      localStorage: ["getItem", "setItem", "removeItem", "clear"],
      push: ["handleNativeEntry"],
    }),
    getAppConfig: () => ({ buildType: "release", build: "1", deviceLanguage: "en-GB" }),
    handleNativeEntry: () => JSON.parse(localStorage.getItem("entry") ?? "null"),
    // The prefix keeps the phone's values apart from what the site itself stores, and from
    // "entry". An unknown key gives the text "null", not null.
    getItem: ({ key }) => localStorage.getItem(`phone:${key}`) ?? "null",
    setItem: ({ key, value }) => localStorage.setItem(`phone:${key}`, value!),
    removeItem: ({ key }) => localStorage.removeItem(`phone:${key}`),
  };
  // Answers later, never during the call, as a bridge to another process would. The messageId
  // leads the answer back to its question. An action without an entry above, such as
  // finishedLoadingApp, is answered with undefined.
  const postMessage = ({ action, messageId, parameters }: { [name: string]: never }) =>
    setTimeout(() => window.nativeBridgeMessageHandler.respond(messageId, answers[action]?.(parameters)));
  const handler = { postMessage };
  Object.assign(window, {
    webkit: { messageHandlers: { initializer: handler, localStorage: handler, push: handler } },
  });
}

async function openPhoneApp(kivora: Kivora): Promise<Page> {
  // Starts on an empty page because an init script only works for pages loaded after it was added.
  const page = await kivora.open("about:blank", { userAgent: "Mozilla/5.0 KivoraIOSWebview" });
  await page.addInitScript(providePhoneApp);
  await page.goto("/");
  return page;
}

const startFor = async (page: Page, entry: unknown) => {
  // Storage belongs to an origin, so the page must already be on the site. The entry survives the
  // navigation and is read from there.
  await page.evaluate((text) => localStorage.setItem("entry", text), JSON.stringify(entry));
  await page.goto("/nativeEntryPoint");
};

test("a notification opens what it is about, as the person for whom it is", async ({ kivora }) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const family = findAccount(kivora, "family@kivora.test");
  const page = await openPhoneApp(kivora);
  await signIn(page, teacher);
  // Signed in last, so the family is the current account when the teacher's notification arrives.
  await signIn(page, family);

  const { item_id } = storedPost(kivora, "First we put the bean");
  const about = { action: `kivora://view_item?id=${item_id}`, person_id: teacher.id, role: "teacher" };
  await startFor(page, { pushNotification: about });
  await page.getByTestId(":modal-title-1up-view").waitFor();
  await page.goto("/");
  await expect.poll(() => whoIsSignedIn(page)).toBe(teacher.name);

  // Reaches a site that is already running, without a new start through the entry address.
  const broadcast = (entry: unknown) =>
    page.evaluate(
      (payload) => window.nativeBridgeMessageHandler.broadcast("pushNotification", payload),
      entry,
    );
  await broadcast({ type: "universalLink", universalLink: "https://kivora.test/a/activity.1" });
  await page.waitForURL("**/#/activity/student_link/activity.1");
});

test("a notification for an account that must sign in again leaves the current one alone", async ({
  kivora,
}) => {
  const teacher = findAccount(kivora, "teacher@kivora.test");
  const family = findAccount(kivora, "family@kivora.test");
  const page = await openPhoneApp(kivora);
  await signIn(page, family);
  await signIn(page, teacher);
  await page.goto("/#/logout");
  await waitForSignInPage(page);
  // After the logout just the family signs in again, so the teacher's account is known but has no
  // session.
  await signIn(page, family);

  await startFor(page, {
    pushNotification: { action: "kivora://view_item?id=item.1", person_id: teacher.id, role: "teacher" },
  });
  // The sign-in page carries along where to go afterwards, /item/item.1, and whose address to fill
  // in.
  await page.waitForURL(/#\/login\/%2Fitem%2Fitem\.1\?email=teacher%40kivora\.test/);
  await page.goto("/");
  await expect.poll(() => whoIsSignedIn(page)).toBe(family.name);
});

test("an entry that leads nowhere ends at the root", async ({ kivora }) => {
  const page = await openPhoneApp(kivora);
  await startFor(page, { universalLink: "https://kivora.test/a/activity.1" });
  // Nobody is signed in here, so the link can't be opened, and the root shows the sign-in page.
  await waitForSignInPage(page);
});
