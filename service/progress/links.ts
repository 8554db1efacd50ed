import type { Context } from "hono";
import type { Api } from "../http/api";

/** The short addresses in reports, which people paste into mails: they lead to the page, whoever opens them. */
export function addReportLinks({ app }: Api): void {
  app.get("/a/:id", leadTo("/activity/student_link"));
  app.get("/app_redirect/item/:id", leadTo("/item"));
}

const leadTo = (place: string) => (context: Context) =>
  context.redirect(`/#${place}/${encodeURIComponent(context.req.param("id") ?? "")}`);
