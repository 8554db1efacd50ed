import type { Context } from "hono";
import type { Api } from "../http/api";

/** The addresses in reports and shared links, which people paste into mails: they lead to the page, whoever opens them. */
export function addReportLinks({ app }: Api): void {
  // Families come by way of the sign-in, which lets pass whoever is signed in: the browsers of phones take strangers with
  // an activity's link for students, and offer them the students' app.
  app.get("/a/:id", ({ req, redirect }) => {
    const activity = `/activity/student_link/${encodeURIComponent(req.param("id"))}`;
    return redirect(`/#/login/${encodeURIComponent(activity)}`);
  });
  // The phone app takes it and ends the sign-in there. A browser that gets here has no app to open: back on the page with
  // the link, people would only press it again.
  app.get("/class_app_redirect/auth/classlink", ({ redirect }) => redirect("/#/classlink_download_kivora"));
  app.get("/app_redirect/*", leadIn);
  app.get("/class_app_redirect/*", leadIn);
}

/** What follows is a place of the page. The phone app opens such addresses by itself. */
function leadIn({ req, redirect }: Context): Response {
  const { pathname, search } = new URL(req.url);
  return redirect(`/#${pathname.replace(/^\/[^/]*/, "")}${search}`);
}
