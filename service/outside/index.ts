/*
 * Mounts local pages and scripts that take the place of the other services Kivora talks to. At
 * start-up addRoutes puts the body limit in place, lets the sibling modules add their routes to
 * the same app, and then serves the browser scripts and a few small pages itself. What these pages
 * show comes from the shared service: the outbox lists the mails held there, and the television
 * page registers its code through it.
 */
import { readFileSync } from "node:fs";
import { html } from "hono/html";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import { newOutsideCode } from "../accounts/outside_codes";
import { newRecaptchaToken } from "../accounts/recaptcha";
import { limitBody } from "../http/limit_body";
import { randomText, READABLE } from "../secrets";
import type { Subsystem } from "../subsystem";
import { addGoogleCourses } from "./google_courses";
import { addGoogleDrive } from "./google_drive";
import { addHelpPages } from "./help_pages";
import { addLmsPlatform } from "./lms_platform";
import { outsidePage, withLinks } from "./pages";
import { addSignInPages } from "./sign_in_pages";

const { google, recaptcha } = LOCAL_OUTSIDE_SERVICES;
/**
 * Maps the path at which a page asks for a script to the file in scripts/ that answers it. The
 * keys become routes as they stand.
 */
const SCRIPTS = {
  [google.identityScript]: "google_client.js",
  [google.apiScript]: "google_api.js",
  [google.driveScript]: "google_drive.js",
  [recaptcha.script]: "recaptcha.js",
};

const TELEVISION_CODE_LIVES = 900;
/** Bytes of a form: what is chosen on these pages, or a message that names it. */
const LONGEST_FORM = 100_000;

/** Everything that Kivora needs of others, played by small pages of its own: mail, sign-in providers, a television. */
export const outside: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes({ app }, service) {
    // Hono runs handlers in the order they were added, so this has to stay ahead of the routes
    // whose bodies it limits.
    app.use("/outside/*", limitBody(LONGEST_FORM));
    addSignInPages(app, service);
    addGoogleDrive(app, service);
    addGoogleCourses(app);
    addHelpPages(app);
    addLmsPlatform(app, service);

    for (const [path, file] of Object.entries(SCRIPTS)) {
      // Read once while the routes are added, so an edited script shows after a restart, and a
      // missing file stops the start instead of a later request.
      const script = readFileSync(new URL(`scripts/${file}`, import.meta.url), "utf8");
      app.get(path, (context) =>
        context.body(script, 200, { "content-type": "text/javascript; charset=utf-8" }),
      );
    }
    app.post("/outside/recaptcha/token", (context) => context.text(newRecaptchaToken(service)));
    app.get("/outside/recaptcha/api2/bframe", (context) =>
      context.html(
        html`<p>This plays a reCAPTCHA.</p>
          <button onclick="parent.postMessage('solved', '*')">I am a person</button>`,
      ),
    );

    app.get("/outbox", (context) => {
      const mails = service.outbox.mails.map(
        ({ to, subject, text, link, below, date }) =>
          html`<section class="paper">
            <small>${date.toLocaleTimeString("en")} to ${to}</small><br /><strong>${subject}</strong>
            <pre>${withLinks(text)}</pre>
            ${link && withLinks(link)} ${below && html`<pre>${withLinks(below)}</pre>`}
          </section>`,
      );
      return context.html(
        outsidePage(
          "Outbox",
          "On your own machine Kivora sends no mail. It would have sent these since its start.",
          html`${mails.length ? mails : "No mail yet."}`,
        ),
      );
    });

    // A reload draws another code. The text on the screen is the very one that was registered,
    // because both use the same variable.
    app.get("/outside/television", (context) => {
      const code = randomText(6, READABLE);
      newOutsideCode(service, "television", null, { code, lives: TELEVISION_CODE_LIVES });
      return context.html(
        outsidePage(
          "Kivora on your television",
          "This plays a television.",
          html`<p>Enter this code at ${service.pageOrigin}/#/link_account_code</p>
            <p style="font-size: 48px">${code}</p>`,
        ),
      );
    });

    // Windows that a sign-in opened end here: the learning platform's page closes them.
    app.get("/is_ok", (context) => context.text("OK"));
  },
};
