import type { Context } from "hono";
import type { Api } from "../http/api";

/** The addresses in reports and shared links, which people paste into mails: they lead to the page, whoever opens them. */
export function addReportLinks({ app }: Api): void {
  app.get("/a/:id", (context) =>
    context.redirect(`/#/activity/student_link/${encodeURIComponent(context.req.param("id"))}`),
  );
  app.get("/app_redirect/*", leadIn);
  app.get("/class_app_redirect/*", leadIn);
}

/** What follows is a place of the page. The phone app opens such addresses by itself. */
function leadIn({ req, redirect }: Context): Response {
  const { pathname, search } = new URL(req.url);
  return redirect(`/#${pathname.replace(/^\/[^/]*/, "")}${search}`);
}
