/*
 * Builds the printable page from which students sign in to a class by scanning. The class comes
 * from the request, its QR code is looked up for the teacher who asks, and only the picture's
 * address goes into the sheet.
 */
import { html } from "hono/html";
import { printSheets } from "../http/print_sheets";
import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { codeImageUrl, shownCode } from "../people/class_codes";
import { runningClass } from "../people/requested_class";

/** A sheet for the classroom's wall: the browser opens and prints it. */
export function classPoster(request: ApiRequest<PersonSession>) {
  const { service, session, context } = request;
  const { class_id, class_name } = runningClass(request);
  const picture = codeImageUrl(service, shownCode(service, "qr", class_id, session.personId));
  // The template escapes the values put into it, so a class name containing < or & prints as text.
  const sheet = html`<h1>${class_name}</h1>
    <div class="code large"><img src="${picture}" alt="The class’s QR code" /></div>
    <ol>
      <li>Open the Kivora Learner app or <strong>${service.pageOrigin}</strong></li>
      <li>Choose <strong>I’m a Student</strong></li>
      <li>Scan this code</li>
    </ol>`;
  return context.html(printSheets(`${class_name}: sign in to Kivora`, [sheet]));
}
