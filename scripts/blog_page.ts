import type { Plugin } from "vite";

const toBlog = (html: string) => html.replace("/src/main.tsx", "/src/blog_main.tsx");

/** The page of the class blogs is that of the app with another script: in development the address decides. */
export const blogInDevelopment: Plugin = {
  name: "blog page in development",
  apply: "serve",
  transformIndexHtml: {
    order: "pre",
    handler: (html, { originalUrl }) => (/^\/blog\/[^/?]/.test(originalUrl ?? "") ? toBlog(html) : html),
  },
};

/** A build has them both, side by side. */
export const blogPage: Plugin = {
  name: "blog page",
  apply: "build",
  transformIndexHtml: { order: "pre", handler: toBlog },
  generateBundle: {
    order: "post",
    handler(_options, bundle) {
      const page = bundle["index.html"];
      if (page?.type !== "asset") throw new Error("The page of the blogs is missing.");
      this.emitFile({ type: "asset", fileName: "blog.html", source: page.source });
      delete bundle["index.html"];
    },
  },
};
