import { html } from "hono/html";
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { classCode, codeImageUrl } from "../school/class_codes";
import { classRow } from "../school/presenters";
import { managesClass } from "../school/rights";

/** A sheet for the classroom's wall: the browser opens and prints it. */
export function classPoster({ service, db, parameters, session, context }: ApiRequest<PersonSession>) {
  const classId = parameters.text("class_id");
  allow(managesClass(db, session.personId, classId));
  const { class_name } = classRow(db, classId)!;
  const picture = codeImageUrl(service, classCode(service, "qr", classId));
  return context.html(
    html`<!doctype html>
      <html lang="en">
        <head>
          <meta charset="utf-8" />
          <title>${class_name}: sign in to Kivora</title>
          <style>
            body {
              font: 24px/1.5 sans-serif;
              text-align: center;
              margin: 2em;
            }
            img {
              width: 60%;
              max-width: 480px;
            }
          </style>
        </head>
        <body>
          <h1>${class_name}</h1>
          <p>Open Kivora, choose <strong>I’m a Student</strong> and scan this code.</p>
          <img src="${picture}" alt="The class’s QR code" />
        </body>
      </html>`,
  );
}
