/*
 * Plays the sign-in pages of three outside services on our own server. For Clever and ClassLink a
 * GET checks the application and shows the accounts as buttons, and a POST to the same address
 * sends the browser back to the page with a code for the chosen account. Google's page answers
 * with another page instead, which carries a token or an error. Nothing is kept between GET and
 * POST: the forms post to the address they were opened with, so its query brings the same
 * parameters again.
 */
import { randomBytes } from "node:crypto";
import type { Context, Hono } from "hono";
import { html } from "hono/html";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import { makeIdToken } from "../accounts/google_tokens";
import { OUTSIDE_ACCOUNTS, type OutsideAccount, type Provider } from "../accounts/outside_accounts";
import { newOutsideCode } from "../accounts/outside_codes";
import type { Service } from "../service";
import { answerPage, outsidePage } from "./pages";

const { clever, classlink } = LOCAL_OUTSIDE_SERVICES;
const CLIENTS = {
  clever: {
    name: "Clever",
    path: clever.authorizeUrl,
    signOutPath: clever.signOutUrl,
    ids: [clever.clientId],
  },
  classlink: {
    name: "ClassLink",
    path: classlink.authorizeUrl,
    signOutPath: classlink.signOutUrl,
    ids: [classlink.clientId, classlink.testClientId],
  },
};

/** The sign-in pages of Clever and ClassLink, and Google's choice of accounts. */
export function addSignInPages(app: Hono, service: Service): void {
  for (const provider of ["clever", "classlink"] as const) {
    const { name, path, signOutPath, ids } = CLIENTS[provider];
    app.get(path, (context) => {
      const { client_id = "", redirect_uri = "", response_type } = context.req.query();
      // ClassLink has two ids and either will do, but only together with the response type "code",
      // as a code is all that the POST below can give.
      const isKnown = ids.some((id) => id === client_id) && response_type === "code";
      if (!isKnown || !isOurs(service, redirect_uri))
        return context.text(`${name} doesn't know this application.`, 400);
      return context.html(
        outsidePage(
          `Sign in with ${name}`,
          playedNote(name),
          accountButtons(OUTSIDE_ACCOUNTS[provider], context),
        ),
      );
    });
    app.post(path, async (context) => {
      const { redirect_uri = "", state } = context.req.query();
      const account = await chosenAccount(context, provider);
      // The address comes from this request's own query, so it is tested again, and before new
      // URL, which throws on what it can't parse.
      if (!account || !isOurs(service, redirect_uri))
        return context.text("Please go back and choose again.", 400);
      // Before a "#" in the address, where the page finds it.
      const target = new URL(redirect_uri);
      // Other parameters of the address stay, while a "code" that it already has is replaced.
      target.searchParams.set("code", newOutsideCode(service, provider, account.id));
      // Goes back unchanged, so that whoever began the sign-in can match the answer to it.
      if (state) target.searchParams.set("state", state);
      return context.redirect(target.href);
    });
    app.get(signOutPath, (context) =>
      context.html(outsidePage(`You have signed out of ${name}`, playedNote(name), html``)),
    );
  }

  // Clever returns to a path; the page's own addresses stand behind the "#".
  app.get("/auth/clever", (context) => context.redirect(`/${new URL(context.req.url).search}#/auth/clever`));

  app.get("/outside/google/accounts", (context) => {
    const scope = context.req.query("scope");
    // Cancel has a form of its own, as the required email field would otherwise keep the browser
    // from sending it. Forms without an action post to the address of the page, query included.
    return context.html(
      outsidePage(
        "Choose an account",
        playedNote("Google"),
        html`${accountButtons(OUTSIDE_ACCOUNTS.google, context, scope?.split(" "))}
          <form method="post">
            <input class="paper" name="email" type="email" placeholder="Another email address" required />
            <button>Use this address</button>
          </form>
          <form method="post">
            <p><button name="cancel" value="1">Cancel</button></p>
          </form>`,
      ),
    );
  });
  app.post("/outside/google/accounts", async (context) => {
    const { scope, client_id = "" } = context.req.query();
    // With "all", a field sent several times becomes an array: two ticked scopes are an array, one
    // is a string, none is undefined.
    const form = await context.req.parseBody({ all: true });
    // A pressed account comes first; a typed address counts only without one.
    const account = (await chosenAccount(context, "google")) ?? strangerAt(form.email);
    if (form.cancel || !account)
      return context.html(answerPage(service.pageOrigin, { error: "access_denied" }));
    // Without a scope the page has asked who somebody is and gets an ID token; with one it gets an
    // access token for what was left ticked. Ticked "a" and "b" become "a b", and nothing ticked
    // becomes an empty text.
    return context.html(
      answerPage(
        service.pageOrigin,
        scope === undefined
          ? { credential: makeIdToken(service, account, client_id), select_by: "btn" }
          : {
              access_token: randomBytes(20).toString("hex"),
              token_type: "Bearer",
              expires_in: 3600,
              scope: [form.scope ?? []]
                .flat()
                .filter((allowed) => typeof allowed === "string")
                .join(" "),
            },
      ),
    );
  });
}

/** A sign-in leads back to this Kivora and nowhere else. */
function isOurs({ pageOrigin }: Service, address: string): boolean {
  // Compares scheme, host and port as a whole, so an address that merely begins like ours doesn't
  // pass.
  return URL.canParse(address) && new URL(address).origin === pageOrigin;
}

const playedNote = (name: string) =>
  `This is not ${name}: your own Kivora plays it, so that you can try the sign-in.`;

/**
 * The boxes stand in the same form as the accounts, so pressing an account sends the ticked scopes
 * along. A box shows only what follows the last "/", but sends the whole scope.
 */
function accountButtons(accounts: OutsideAccount[], context: Context, scopes: string[] = []) {
  return html`<form method="post" action="${context.req.url}">
    ${accounts.map(
      ({ id, firstName, lastName, email, what }) =>
        html`<button class="paper" name="account" value="${id}">
          <strong>${firstName} ${lastName}</strong><br /><small>${email}, ${what}</small>
        </button>`,
    )}
    ${
      scopes.length > 0 &&
      html`<fieldset class="paper">
        <legend>What Kivora may use</legend>
        ${scopes.map(
          (scope) =>
            html`<label
                ><input type="checkbox" name="scope" value="${scope}" checked />
                ${scope.split("/").at(-1)}</label
              ><br />`,
        )}
      </fieldset>`
    }
  </form>`;
}

async function chosenAccount(context: Context, provider: Provider): Promise<OutsideAccount | undefined> {
  const { account } = await context.req.parseBody({ all: true });
  // A repeated field is an array here, which equals no id, so nobody is found.
  return OUTSIDE_ACCOUNTS[provider].find(({ id }) => id === account);
}

/**
 * Makes up an account for an address that isn't in the list. Its id is in small letters, so that
 * the same address typed with capitals leads to the same account, while the email stays as typed.
 */
function strangerAt(email: unknown): OutsideAccount | undefined {
  if (typeof email !== "string" || !email.includes("@")) return undefined;
  const name = email.split("@")[0]!;
  return { id: `google-${email.toLowerCase()}`, email, firstName: name, lastName: "", what: "" };
}
