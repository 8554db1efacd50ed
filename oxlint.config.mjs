/** Folders of the page whose features build on each other, from below: each uses those of its own line and above. */
const FEATURES = [
  ["media", "canvas", "creative_tools"],
  ["accounts", "classes"],
  ["journal"],
  ["activities", "messaging"],
  ["lms", "progress", "schools", "blog"],
  ["staff"],
];
const ALL_FEATURES = FEATURES.flat();

/** Folders of the service, from below: each uses those of its own line and above. */
const SERVICE = [
  ["http", "database", "files"],
  // Who people are, and what they may do and see.
  ["people", "core", "graphql", "access"],
  [
    "journal",
    "activities",
    "messaging",
    "canvas",
    "accounts",
    "classes",
    "lms",
    "notifications",
    "blog",
    "progress",
    "schools",
  ],
  ["staff", "outside"],
];
/** Page and service share the records that they exchange, and what both do alike: `core/records` and `core/shared`. */
const PAGE_ALONE =
  "src/(app|design|console|strings|canvas|journal|web_host|core/(account|assets|network|storage|store|utils))/";

const any = (folders) => `(${folders.join("|")})`;

/** Imports that begin like this are refused in these folders. */
const refuse = (files, path, message) => ({
  files,
  rules: {
    "no-restricted-imports": ["error", { patterns: [{ regex: `^(\\.\\./)+(${path})`, message }] }],
  },
});

const ofPage = (folders, path, message) =>
  refuse(
    folders.map((folder) => `src/${folder}/**`),
    path,
    message,
  );

export default {
  plugins: ["typescript", "react", "import", "jsx-a11y", "vitest"],
  categories: { correctness: "error" },
  rules: {
    "typescript/unbound-method": "off",
    "import/default": "off",
    "import/no-cycle": "error",
    "react/react-in-jsx-scope": "off",
    // What hooks answer may be a store, which is there to be written to.
    "react/immutability": "off",
    "jsx-a11y/no-autofocus": "off",
    "no-empty-pattern": "off",
  },
  ignorePatterns: ["dist", "/data", "node_modules"],
  overrides: [
    ofPage(
      ["core", "strings"],
      `${any(["app", "design", "console", ...ALL_FEATURES])}/`,
      "The core knows neither design nor features.",
    ),
    ofPage(["design"], `${any(["app", "console", ...ALL_FEATURES])}/`, "The design system knows no feature."),
    ofPage(
      ["console"],
      `${any(["app", "design/kit", ...ALL_FEATURES])}(/|$)`,
      "What the console needs of features stands in features.ts.",
    ),
    ...FEATURES.map((folders, line) => {
      const [known, later] = [FEATURES.slice(0, line + 1).flat(), FEATURES.slice(line + 1).flat()];
      const never = ["app", ...(line ? ["design/kit"] : []), ...later];
      return ofPage(
        folders,
        `${any(never)}(/|$)|${any(known)}/`,
        "Use features of this line and those above it in oxlint.config.mjs, through their index.ts; the tools' kit stays with the tools.",
      );
    }),
    refuse(
      ["service/**"],
      PAGE_ALONE,
      "The service shares only src/core/records and src/core/shared with the page.",
    ),
    ...SERVICE.slice(0, -1).map((folders, line) =>
      refuse(
        folders.map((folder) => `service/${folder}/**`),
        `${any(SERVICE.slice(line + 1).flat())}/|${PAGE_ALONE}`,
        "This lies higher: oxlint.config.mjs has the order of the folders.",
      ),
    ),
    // A test may ask others what came of it.
    refuse(
      ["service/**/*.test.ts"],
      PAGE_ALONE,
      "The service's tests know nothing that only the page knows.",
    ),
  ],
};
